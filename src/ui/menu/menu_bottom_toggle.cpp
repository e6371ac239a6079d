#include "ui/menu/menu_bottom_toggle.h"

#include "content/load_dynamic_data.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "framework/game/game_manager.h"
#include "freedrive/pass/free_drive_gameplay_interval_manager.h"

SCENE_FIELDS(MenuBottomToggle, MenuButtons)
SCENE_OPERATIONS(MenuBottomToggle, LoadMenu, Choose, More_Games, Shop_Menu, Career, Play, Challenge, FreeDrive,
                 LoadLevelMenu, UpdateLevelData)
SCENE_FIELDS(OpenMenuState, menu)

using namespace KRVGameConstants;

namespace
{

// From a level: back to the tab of its chapter.
void OpenTabOf(ChapterMode chapter)
{
    MainMenuState = chapter == ChapterMode::FreeDrive   ? MENUSTATE::FreeDrive_Menu
                    : chapter == ChapterMode::Challenge ? MENUSTATE::Challenge_Menu
                                                        : MENUSTATE::Campus_Menu;
    scenes::Load(Main_Menu());
}
ANSWERS(OpenMenuTab, OpenTabOf)

}

void MenuBottomToggle::OnCreate()
{
    Newest::OnCreate();
    if (PreviousScene == SceneName::MAIN_SCENE) MainMenuState = MENUSTATE::Campus_Menu;
    if (MenuButtons) MenuButtons->SelectSilently(static_cast<int>(MainMenuState.Get()));
}

void MenuBottomToggle::OnStart()
{
    OpenWorlDIntervalStarted = false;
    LoadMenu(-1);
}

void MenuBottomToggle::Choose(int segment)
{
    switch (static_cast<MENUSTATE>(segment))
    {
    case MENUSTATE::MoreGames_Menu: return More_Games();
    case MENUSTATE::Shop_Menu: return Shop_Menu();
    case MENUSTATE::FreeDrive_Menu: return FreeDrive();
    case MENUSTATE::Challenge_Menu: return Challenge();
    default: return Career();
    }
}

void MenuBottomToggle::Open(MENUSTATE menu)
{
    MainMenuState = menu;
    LoadMenu(static_cast<int>(menu));
}

void MenuBottomToggle::More_Games() { Open(MENUSTATE::MoreGames_Menu); }
void MenuBottomToggle::Shop_Menu() { Open(MENUSTATE::Shop_Menu); }

void MenuBottomToggle::OpenCareer(const char* action)
{
    chapterMode = ChapterMode::Career;
    careerTapped(action);
    Open(MENUSTATE::Campus_Menu);
}

void MenuBottomToggle::Challenge()
{
    chapterMode = ChapterMode::Challenge;
    racesTapped();
    Open(MENUSTATE::Challenge_Menu);
}

void MenuBottomToggle::FreeDrive()
{
    chapterMode = ChapterMode::FreeDrive;
    Open(MENUSTATE::FreeDrive_Menu);
}

void MenuBottomToggle::LoadLevelMenu()
{
    const MENUSTATE last = MainMenuState;
    const bool hasLevels = last == MENUSTATE::FreeDrive_Menu || last == MENUSTATE::Challenge_Menu;
    LoadMenu(static_cast<int>(hasLevels ? last : MENUSTATE::Campus_Menu));
    levelsOpened();
}

void MenuBottomToggle::UpdateLevelData()
{
    isLevelDynamicDataLoaded = false;
    if (const auto levels = LoadDynamicData::Instance()) levels->LoadLevelData();
}

// But the store may lie over the free drive's tab, whose price it helps to pay, and the gifts over both.
void MenuBottomToggle::CloseOthers(MENUSTATE before, MENUSTATE now)
{
    const bool isOverFreeDrive = before == MENUSTATE::Shop_Menu && scenes::IsLoaded("FreeDrive_Menu");
    for (const Scene* open : scenes::All())
    {
        const auto tab = ParseEnum<MENUSTATE>(open->name);
        const bool stays = isOverFreeDrive && (tab == MENUSTATE::FreeDrive_Menu || tab == MENUSTATE::Shop_Menu);
        if (tab && tab != now && !stays) scenes::Unload(open->name);
    }
}

void MenuBottomToggle::LoadMenu(int menu)
{
    const MENUSTATE before = MainMenuState;
    const MENUSTATE now = menu < 0 ? before : static_cast<MENUSTATE>(menu);
    const std::string scene(EnumName(now));
    if (!scenes::Exists(scene)) return;
    CloseOthers(before, now);
    MainMenuState = now;
    if (MenuButtons && now != MENUSTATE::Rewards) MenuButtons->SelectSilently(static_cast<int>(now));
    if (scenes::IsLoaded(scene)) return;
    scenes::Add(scene);

    if (now == MENUSTATE::Rewards) // a gift lies over the tab that was open, which comes back
    {
        MainMenuState = before;
        rewardsystemClickedFrom = "home_screen";
    }
    PlayIn(now);
    if (const auto game = GameManager::Instance()) game->SelectWorld(static_cast<int>(chapterMode.Get()) + 1);
}

// What is chosen there next belongs to its chapter.
void MenuBottomToggle::PlayIn(MENUSTATE tab)
{
    switch (tab)
    {
    case MENUSTATE::FreeDrive_Menu:
        chapterMode = ChapterMode::FreeDrive;
        gameMode = GameMode::Open_World;
        break;
    case MENUSTATE::Challenge_Menu:
        chapterMode = ChapterMode::Challenge;
        gameMode = GameMode::Challenge;
        break;
    case MENUSTATE::Campus_Menu: chapterMode = ChapterMode::Career; break;
    default: break;
    }
    opened(tab);
}

void OpenMenuState::OnClick()
{
    MainMenuState = menu;
    scenes::Load(Main_Menu());
}
