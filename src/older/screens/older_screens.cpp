#include "older/screens/older_screens.h"

#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/ui/text.h"
#include "framework/game/game_manager.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"

SCENE_FIELDS(OlderScreen, menu)
SCENE_FIELDS(ShowLevelInfoMod, textToTrim)
SCENE_FIELDS(ShowSelectedLevelNumberForSelectedWorld)
SCENE_FIELDS(LoadDefaultDynamicData)

using namespace KRVGameConstants;

void OlderScreen::OnStart()
{
    OlderHub.clear();
    MainMenuState = menu;
    scenes::Load(Main_Menu());
}

void ShowSelectedLevelNumberForSelectedWorld::Show()
{
    const auto game = GameManager::Instance();
    const Level* level = game && game->Levels ? game->Levels->Selected() : nullptr;
    auto* text = Get<Text>();
    if (level && text) text->SetText(level->Number - FirstLevelOf(chapterMode) + 1);
}

void LoadDefaultDynamicData::OnStart()
{
    if (const auto cars = CarDynamicData::Instance()) cars->LoadValuesOffline();
    LoadDynamicData::LoadValuesOffline();
}
