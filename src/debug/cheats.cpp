#include "debug/cheats.h"

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "framework/game/game_manager.h"
#include "framework/items/world.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/offers/car_upsell_manager.h"
#include "platform/system_dialogs.h"
#include "play/hud/ui_manager.h"
#include "play/results/car_upsell_popup.h"

SCENE_FIELDS(CheatButton, coinstoGive)
SCENE_OPERATIONS(CheatButton, CheatMode, UnlockAllCarsandLevels, GiveCoins, WIN)
SCENE_FIELDS(UnlockAll)
SCENE_OPERATIONS(ShowCarUpsellCheat, ShowCarUpsellPopupIfPossible)

using namespace KRVGameConstants;

void CheatModeButtonBase::OnCreate()
{
    if (!engine::app::IsDevelopmentEditor()) Destroy(&Owner());
}

void CheatModeButtonBase::Answer(const std::string& finding)
{
    log::SetLowest(log::Level::Info);
    log::Info("{}", finding);
    if (const auto game = GameManager::Instance()) log::SetLowest(game->DebugLevel);
}

void CheatButton::CheatMode()
{
    if (!CheatModeEnabled && !engine::app::IsDevelopmentEditor()) return;
    if (CheatModeON || ++CheatCounter <= CheatHitCount) return;
    CheatModeON = true;
    platform::SystemDialogs().ShowToast("Cheat Mode On");
    UnlockAllCarsandLevels();
    GiveCoins();
}

// The free drive stays as it is, so that its own way in can be tried.
void CheatButton::UnlockAllCarsandLevels()
{
    const preferences::Together all;
    if (const auto game = GameManager::Instance(); game && game->Worlds)
        if (World* career = game->Worlds->GetItem(1))
        {
            career->IsUnlocked = true;
            career->UpdatePreferences();
            for (const auto& level : career->Levels->Items)
            {
                level->IsUnlocked = true;
                level->UpdatePreferences();
            }
        }
    for (int i = 0; i <= static_cast<int>(CAMPUSDIFFICULTY::EXPERT); ++i)
        IsDifficultyUnlocked(static_cast<CAMPUSDIFFICULTY>(i)) = true;
    if (const auto cars = CarDynamicData::Instance()) cars->UnlockAllCars();
}

void CheatButton::GiveCoins() { ScoreManager::UpdateCoinBalance(coinstoGive); }

void CheatButton::WIN()
{
    if (const auto hud = UIManager::Instance()) hud->WinLevel(); // a race too
}

void UnlockAll::OnStart() { CreateObject("Cheat").Add<CheatButton>().UnlockAllCarsandLevels(); }

void ShowCarUpsellCheat::ShowCarUpsellPopupIfPossible()
{
    CarUpsellManager::CountWin();
    CarUpsellPopupUIHandler::ShowIfPossible(this, {});
}
