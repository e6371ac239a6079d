#include "debug/cheats.h"

#include "content/asset_bundle_download_manager.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/text.h"
#include "framework/game/game_manager.h"
#include "framework/items/world.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/offers/car_upsell_manager.h"
#include "levels/level_data_manager.h"
#include "platform/system_dialogs.h"
#include "play/hud/ui_manager.h"
#include "play/results/car_upsell_popup.h"

SCENE_FIELDS(CheatModeButtonBase)
SCENE_FIELDS(CheatButton, CheatCounter, coinstoGive)
SCENE_OPERATIONS(CheatButton, CheatMode, UnlockAllCarsandLevels, GiveCoins, WIN, DeleteAll)
SCENE_FIELDS(UnlockAll)
SCENE_FIELDS(ShowCarUpsellCheat)
SCENE_OPERATIONS(ShowCarUpsellCheat, ShowCarUpsellPopupIfPossible)
SCENE_FIELDS(ChangeUpsellImageCheat, upsellHandler, index, showText)
SCENE_OPERATIONS(ChangeUpsellImageCheat, LoadNextImage)
SCENE_FIELDS(CHEATDebugOn, toggle)
SCENE_OPERATIONS(CHEATDebugOn, ToggleValueChange)
SCENE_FIELDS(CHEATTestADsToggle, toggle)
SCENE_OPERATIONS(CHEATTestADsToggle, ToggleValueChange)
SCENE_FIELDS(ChangeCarCheat, b, CarName)
SCENE_OPERATIONS(ChangeCarCheat, ChangeCar)

using namespace KRVGameConstants;

void CheatModeButtonBase::OnCreate()
{
    if (!engine::app::IsDevelopmentEditor()) Destroy(&Owner());
}

void CheatModeButtonBase::Answer(const std::string& finding)
{
    log::SetLowest(log::Level::Info);
    log::Info("{}", finding);
    if (const auto game = GameManager::Instance()) MyDebug::SetDebugLevel(game->DebugLevel);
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

namespace
{
void OpenLevels(const LevelGameItemManager& levels)
{
    for (const auto& level : levels.Items)
    {
        level->IsUnlocked = true;
        level->UpdatePreferences();
    }
}
}

void CheatButton::UnlockAllCarsandLevels()
{
    const preferences::Together all;
    if (World* career = WorldOf(ChapterMode::Career))
    {
        career->IsUnlocked = true;
        career->UpdatePreferences();
        OpenLevels(*career->Levels);
    }
    if (World* freeDrive = WorldOf(ChapterMode::FreeDrive)) freeDrive->IsUnlocked = false; // for this run
    IsChapterUnlocked(ChapterMode::FreeDrive) = false;
    for (int i = 0; i <= static_cast<int>(CAMPUSDIFFICULTY::EXPERT); ++i)
        IsDifficultyUnlocked(static_cast<CAMPUSDIFFICULTY>(i)) = true;
    if (const auto cars = CarDynamicData::Instance()) cars->UnlockAllCars();
    preferences::Save();
}

void CheatButton::GiveCoins() { ScoreManager::UpdateCoinBalance(coinstoGive); }

void CheatButton::WIN()
{
    if (const auto hud = UIManager::Instance()) hud->WinLevel(); // a race too
}

void UnlockAll::OnStart()
{
    const preferences::Together all;
    if (const auto cars = CarDynamicData::Instance()) cars->UnlockAllCars();
    if (const auto game = GameManager::Instance(); game && game->Worlds)
        for (const auto& world : game->Worlds->Items) OpenLevels(*world->Levels);
    preferences::Save();
}

void ShowCarUpsellCheat::ShowCarUpsellPopupIfPossible()
{
    CarUpsellManager::CountWin();
    CarUpsellPopupUIHandler::ShowIfPossible(this, {});
}

// ---- The pictures of the cars on offer

void ChangeUpsellImageCheat::OnCreate()
{
    CheatModeButtonBase::OnCreate();
    Owner().SetActive(false);
}

void ChangeUpsellImageCheat::OnStart() { StartRoutine(ShowName()); }

Routine ChangeUpsellImageCheat::ShowName()
{
    co_await RealSeconds(0.5f); // the card has its car by then
    const auto* picture = upsellHandler ? upsellHandler->carImage.Get() : nullptr;
    if (const auto car = picture ? CarDynamicData::Find(picture->Wanted()) : nullptr) Say(car->CarName);
}

void ChangeUpsellImageCheat::Say(const std::string& text) const
{
    if (showText) showText->SetText(text);
}

void ChangeUpsellImageCheat::LoadNextImage()
{
    const auto cars = CarUpsellManager::CarNameListToShow();
    const std::string id = cars[static_cast<size_t>(index++) % cars.size()], small = text::ToLower(id);
    if (!CarDynamicData::Instance()) return Say("CarDynamicData.carDynamicData not found : " + small);
    const auto car = CarDynamicData::Find(id);
    if (!car) return Say("car not found check car name : " + small);
    const bool isHere = !car->isAssetBundle || AssetBundleDownloadManager::IsCarDownloaded(id);
    Say((!car->isAssetBundle ? "" : isHere ? "bundle " : "bundle not downloaded ") + car->CarName);
    if (upsellHandler) upsellHandler->carImage->Show(car->CarName);
}

void ChangeCarCheat::OnStart() { Owner().SetActive(false); }
