// One way back for the whole game: the Escape key and every back button on a screen ask the same question, and the screen
// that was enabled last answers it.
//
//     class GarageBack : public BackButtonFunction { COMPONENT(GarageBack) void GoBack() override; };
#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"
#include "framework/buttons/on_button_click.h"
#include "framework/game/singleton.h"

// Listens to the key, and remembers the way that the player came.
class KRVBackButtonHelper : public SingletonPersistant<KRVBackButtonHelper>
{
    COMPONENT(KRVBackButtonHelper)

public:
    static inline Event<> BackButtonPressed;

private:
    void GameSetup() override;
    void OnFrame() override;
    void Remember(Scene& scene);
};

// On a button: a tap is the same as the key.
class BackButton : public OnButtonClick
{
    COMPONENT(BackButton)

private:
    void OnClick() override { KRVBackButtonHelper::BackButtonPressed(); }
};

// What "back" means on a screen. Stands on an object that is active while the screen shows.
class BackButtonFunction : public Component
{
    COMPONENT(BackButtonFunction)

public:
    std::vector<Ref<Object>> PopupsToDisable; // the first one that shows goes before anything else
    std::string SceneName;                    // where it leads; empty: to the main menu
    float rest = engine::ui::Rest;            // seconds; before that the key was meant for what was there before it

    virtual void GoBack();
    static bool IsAnyOpen();
    static void BeginRest(); // of the newest one, which has appeared or come out from under a dialog
    static bool HasSettled();

protected:
    void OnEnable() override;
    void OnDisable() override;

    bool ClosePopup(); // true where one was open
    static void Report(const char* source);

private:
    static void LeaveResult();
    static void AnswerNewest();

    static inline std::vector<Ref<BackButtonFunction>> screens; // that are open, the newest last
    static inline double lastChange = 0;                        // of what lies on top, in real time
};

// A tab lies over the main menu; without one it goes back to the title.
class MenuBackButtonFunction : public BackButtonFunction
{
    COMPONENT(MenuBackButtonFunction)
    void GoBack() override;
};

class CampusLevelSelectBackButtonFunction : public BackButtonFunction
{
    COMPONENT(CampusLevelSelectBackButtonFunction)
    void OnEnable() override;
    void GoBack() override;
};

// The settings lie over another screen, or are the only one.
class SettingsBackButtonFunction : public BackButtonFunction
{
    COMPONENT(SettingsBackButtonFunction)
    void GoBack() override;
};

// The store opens over the menu, the garage and the results of a level.
class ShopBackButtonFunction : public BackButtonFunction
{
    COMPONENT(ShopBackButtonFunction)
    void GoBack() override;
};

// The gifts cover the tabs of the menu, and know from which screen the player has come.
class RewardBackButtonFunction : public BackButtonFunction
{
    COMPONENT(RewardBackButtonFunction)

public:
    void GoBack() override;
    void CloseRewardInterface();

private:
    void OnEnable() override;
    void OnDisable() override;
};
