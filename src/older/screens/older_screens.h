// Screens of older versions of the game: what still names one of them finds today's in its place.
#pragma once

#include "content/load_dynamic_data.h"
#include "core/state/modes.h"
#include "framework/item_display/show_game_item.h"

// The only thing in the scene "LevelSelect" and its neighbours.
class OlderScreen : public Component
{
    COMPONENT(OlderScreen)

public:
    MENUSTATE menu = MENUSTATE::Campus_Menu;

private:
    void OnStart() override;
};

class ShowLevelInfoMod : public framework::ShowLevelInfo
{
    COMPONENT(ShowLevelInfoMod)

public:
    std::string textToTrim;
};

// Writes into its Text which level of its chapter is selected, from 1.
class ShowSelectedLevelNumberForSelectedWorld : public Component
{
    COMPONENT(ShowSelectedLevelNumberForSelectedWorld)

private:
    void OnStart() override { Show(); }
    void OnEnable() override { Show(); }
    void Show();
};

// Takes the cars and the numbers of the levels that ship with the game.
class LoadDefaultDynamicData : public Component
{
    COMPONENT(LoadDefaultDynamicData)

private:
    void OnStart() override;
};
