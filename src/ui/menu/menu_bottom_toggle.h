// The tabs of the main menu. Each is a scene of its own that lies over the menu's, and is named as its state.
//
// Other screens lead to a tab through OpenMenuState, or by storing KRVGameConstants::MainMenuState before they load the menu.
#pragma once

#include "core/state/modes.h"
#include "engine/ui/segmented_control.h"
#include "framework/buttons/on_button_click.h"
#include "framework/game/newest.h"

class MenuBottomToggle : public Newest<MenuBottomToggle>
{
    COMPONENT(MenuBottomToggle)

public:
    Ref<SegmentedControl> MenuButtons; // a segment for each MENUSTATE from 0; those of screens to come are hidden

    void LoadMenu(int menu);  // -1: the stored one. What lies over it, or in its place, goes
    void Choose(int segment); // what a tap on it does

    void More_Games();
    void Shop_Menu();
    void Career() { OpenCareer("shown"); }
    void Play() { OpenCareer("play"); }
    void Challenge();
    void FreeDrive();
    void LoadLevelMenu();   // the levels of the chapter that was open last
    void UpdateLevelData(); // reads their numbers anew

    static inline Event<MENUSTATE> opened;         // its chapter is chosen
    static inline Event<const char*> careerTapped; // "shown" or "play", by the button
    static inline Event<> racesTapped, levelsOpened;

private:
    void OnCreate() override;
    void OnStart() override;
    void Open(MENUSTATE menu);
    void OpenCareer(const char* action);
    static void PlayIn(MENUSTATE tab);
    static void CloseOthers(MENUSTATE before, MENUSTATE now);
};

// On a button: goes to a tab of the main menu.
class OpenMenuState : public OnButtonClick
{
    COMPONENT(OpenMenuState)

public:
    MENUSTATE menu = MENUSTATE::Campus_Menu;

private:
    void OnClick() override;
};
