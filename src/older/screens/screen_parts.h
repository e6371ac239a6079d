// Small parts of menus and of the driving display.
#pragma once

#include "core/state/modes.h"
#include "engine/ui/group.h"
#include "framework/buttons/on_button_click.h"
#include "framework/utilities/enable_disable_game_object.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "vehicle/controls/setting_toggles.h"

class ManualGearToggle : public SettingToggle
{
    COMPONENT(ManualGearToggle)
    Stored<bool>& Setting() const override { return KRVGameConstants::IsManualTransmission; }
    const char* Name() const override { return "manual"; }
};

// For scene data: the tutorial is over a moment later.
class DistableMinimapFTUE : public Component
{
    COMPONENT(DistableMinimapFTUE)

public:
    void DisableFTUE() { CallLater("Finish", 3); }
    void Finish() { minimap_onBoarding = 1; }
};

class EnableOnStarWon : public Component
{
    COMPONENT(EnableOnStarWon)

public:
    Ref<Object> star1, star2, star3; // shown for so many stars of the level just won

private:
    void OnEnable() override;
};

// Met once the chapter is open.
class EnableOnChapterUnlocked : public EnableDisableGameObject
{
    COMPONENT(EnableOnChapterUnlocked)

public:
    ChapterMode _gameModeToCheck = ChapterMode::FreeDrive;

private:
    bool IsConditionMet() override;
};

// Makes the sound sources beside it as loud as the player wants the engine of a car.
class ControlEngineVolume : public Component
{
    COMPONENT(ControlEngineVolume)

private:
    void OnCreate() override;
};

// On a button that leads to the tab.
class OnButtonClickMoreGames : public OnButtonClick
{
    COMPONENT(OnButtonClickMoreGames)

private:
    void OnClick() override;
};

// A badge "new", until the player has looked.
class NewIconBlip : public Component
{
    COMPONENT(NewIconBlip)

public:
    std::string Key;                  // stored once the badge is gone
    int tapcounter = 1, tapCount = 1; // what is stored; older scenes set the second too

    void UpdateBlip();

private:
    void OnEnable() override;
};

class OnButtonClickLoadSceneAdditive : public OnButtonClick
{
    COMPONENT(OnButtonClickLoadSceneAdditive)

public:
    std::string SceneName;

private:
    void OnClick() override;
};

// For the first look at a screen after the installation.
class EnableDisableObjectsFTUE : public Component
{
    COMPONENT(EnableDisableObjectsFTUE)

public:
    std::string FTUEKey;
    std::vector<Ref<Object>> ObjectsToEnable, ObjectsToDisable;

private:
    void OnEnable() override;
};

// Shows its object for a moment.
class TickmarkScript : public Component
{
    COMPONENT(TickmarkScript)

public:
    void showTickMark();
    void Hide() { Owner().SetActive(false); }
};
