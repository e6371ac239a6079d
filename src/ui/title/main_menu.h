// The main menu's own component: the rooms below it see that it is open.
#pragma once

#include "core/open_screens.h"

class MainMenu : public Component
{
    COMPONENT(MainMenu)
    void OnCreate() override { OpenScreens::Add(GameScreen::MainMenu, *this); }
};
