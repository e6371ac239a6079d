#include "play/hud/in_game_hud.h"

#include "core/once.h"
#include "core/state/cars.h"
#include "core/state/city_level.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/assets.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "play/hud/ui_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/level/game_play_manager.h"
#include "services/firebase_events_manager.h"
#include "vehicle/cameras/cinematic_camera.h"
#include "vehicle/drive/level_sound.h"

using namespace KRVGameConstants;

SCENE_FIELDS(InGameHUD, allPages, levelNumber, OkButton, OkButtonImage, ProgressBarImage)
SCENE_NEEDS(InGameHUD, levelNumber, OkButton, OkButtonImage, ProgressBarImage)
SCENE_OPERATIONS(InGameHUD, NextPage, OpenLevelSelect)

namespace
{

// A step of a new player, told once for each installation.
void CountFirst(const char* key, const char* step, const char* event, const char* parameter, void (*tell)(std::string))
{
    if (!Once(key)) return;
    AnalyticsEvent("ftue").With(step, "tap").Send();
    AnalyticsEvent(event).With(parameter, parameter).Send();
    tell("career");
}

}

void InGameHUD::OnStart()
{
    ShowPage();
    LevelReady(false);
    if (const auto level = GamePlayManager::Instance()) level->WhenCarIsThere(this, [this] { LevelReady(true); });
    const int number = CurrentLevelNumber();
    levelNumber->SetText(GlobalLocalisation::FormatText("Loading.LevelNumber.Text", {number}));
    levelNumber->Owner().Parent()->SetActive(ThisDrive().isLesson);
    level_sound::muteEffects(true);
    CountIntro("shown");
    if (gameMode == GameMode::Campus && number == 1)
        CountFirst("FTUE_start_level_1", "start_level_1", "ftue_start_level_1", "shown",
                   KRVFirebaseEventsManager::FTUEStartLevel1);
}

void InGameHUD::OnDestroy()
{
    resources::UnloadUnused();
    Newest::OnDestroy();
}

void InGameHUD::LevelReady(bool isReady)
{
    OkButtonImage->SetActive(isReady);
    ProgressBarImage->SetActive(!isReady);
    OkButton->SetInteractable(isReady);
}

void InGameHUD::ShowPage()
{
    for (size_t i = 0; i < allPages.size(); ++i) allPages[i]->SetActive(i == pageCounter);
}

void InGameHUD::NextPage()
{
    ++pageCounter;
    ShowPage();
    if (pageCounter == allPages.size()) BeginLevel();
}

void InGameHUD::BeginLevel()
{
    level_sound::muteEffects(false);
    levelStartTime = time::Now();
    ThisDrive().Introduced(*GamePlayManager::Instance());
    if (const auto film = CarCameraSystem_Cenimatic::Instance()) film->Play();
    CountFirst("FTUE_tap_level_info", "tap_level_info", "ftue_tap_level_info", "tap",
               KRVFirebaseEventsManager::FTUETapLevel1);
    CountIntro("tap");
    CountStart();
    Destroy(&Owner());
}

// A race has been paid for: it asks first.
void InGameHUD::OpenLevelSelect()
{
    const auto hud = UIManager::Instance();
    if (currentRaceModeData && hud) return hud->Pause();
    neighbours.OpenMenuTab(chapterMode);
}

void InGameHUD::CountIntro(const char* action) const
{
    KRVFirebaseEventsManager::LevelEvent("display_level_intro_screen")
        .With("source", levelFromSource)
        .With("action", action)
        .Send();
}

void InGameHUD::CountStart() const
{
    const auto record = CarDynamicData::Find(CurrentCar);
    AnalyticsEvent event("start_level");
    event.With("content_name", ChapterPlayed())
        .With("content_type", text::ToLower(EnumName(gameMode.Get())))
        .With("opening_coin_balance", ScoreManager::GetCoinBalance())
        .With("opening_bp_balance", ScoreManager::GetBluePrintsBalance())
        .With("opening_key_balance", ScoreManager::GetKeysBalance())
        .With("opening_xp_balance", static_cast<float>(totalXPCount) + previousXPFloat);
    if (isTestDriving && GamePlayManager::Instance()->LoanedVehicleName.empty())
        event.With("type", "test_drive").With("test_drive_source", testDriveSource);
    event.With("item_name", CurrentCar.Get())
        .With("item_no", record ? record->CarNumbInGarage : 0)
        .With("item_category", std::string(EnumName(record ? record->CarCategory : VehicleCategory::Economy)))
        .WithAny("decal_no", AppliedDecalNumber)
        .WithAny("neonlight_no", AppliedNeonNumber)
        .WithAny("rim_no", AppliedRimNumber)
        .WithAny("spoiler_no", AppliedSpoilerNumber);
    ThisDrive().Describe(event);
    event.With("color_no", AppliedColorNumber)
        .With("session_count", SessionCounter.Get())
        .With("controls", text::ToLower(EnumName(CurrentControlType.Get())))
        .With("source", levelFromSource)
        .Send();
}
