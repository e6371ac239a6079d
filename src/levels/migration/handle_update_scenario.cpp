#include "levels/migration/handle_update_scenario.h"

#include "content/asset_bundle_download_manager.h"
#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/net/untrusted_json.h"
#include "engine/storage/files.h"
#include "engine/storage/save_state.h"
#include "framework/game/game_manager.h"
#include "framework/items/player.h"
#include "framework/items/world.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"

#include <nlohmann/json.hpp>

SCENE_FIELDS(HandleUpdateScenario)

using namespace KRVGameConstants;

namespace
{

constexpr int FreeDriveWorld = 2;
constexpr int StarsOfACrate = 10;
constexpr int LevelsOfTheOldCareer = 200;

Stored<int> firstDownloadDone{"download_complete", 0};

void SkipTutorial() { KnowsControls = 1; }
void SkipFirstDownload() { firstDownloadDone = 1; }
void UnlockChapters() { levels::CheckForChapterUnlock(); }

void UnlockColorsOfOwnedCars()
{
    for (const std::string& car : CarDynamicData::Ids())
        if (IsCarUnlocked(car)) UnlockCarColors(car);
}

// The bar of the VIP crate went on beyond its end.
void CutStarsToOneCrate()
{
    Player* player = SelectedOf<Player>();
    Counter* stars = player ? player->GetCounter("Stars") : nullptr;
    if (!stars) return;
    PreviousStarCount_old = stars->IntAmount();
    if (stars->IntAmount() >= StarsOfACrate)
    {
        stars->Set(StarsOfACrate);
        player->UpdatePreferences();
        VIP_rewardsCount = VIP_rewardsCount + 1;
    }
    PreviousStarCount = stars->IntAmount();
}

void SetFreeDriveUnlocked(bool unlocked)
{
    const auto* worlds = ManagerOf<World>();
    if (World* world = worlds ? worlds->GetItem(FreeDriveWorld) : nullptr)
    {
        world->IsUnlocked = unlocked;
        world->UpdatePreferences();
    }
    IsChapterUnlocked(ChapterMode::FreeDrive) = unlocked;
}

// It was kept under the name of its game mode.
void KeepFreeDriveAsAChapter()
{
    if (Stored<bool>{KeyOf(KEY_ISCHAPTERUNLOCKED, GameMode::Open_World), false}) SetFreeDriveUnlocked(true);
}
void LockFreeDrive() { SetFreeDriveUnlocked(false); }
void EndWaitForFreeDrive() { OpenWorldVariables::IsTimerActive = false; }

}

void old_career::CountRaces()
{
    const auto* old = resources::Load<TextAsset>("Career_level_data_old_update");
    Career_old_data = old ? old->text : "";
    const Json levels = net::ParseUntrustedJson(Career_old_data).value_or(Json::object());
    for (int i = 1; i <= levels::LastUnlocked(ChapterMode::Career); ++i)
    {
        const auto level = levels.find(std::to_string(i));
        if (level == levels.end()) continue;
        switch (EnumHelper::ToEnum(level->value("Type", ""), GameMode::Challenge))
        {
        case GameMode::Campus:
        case GameMode::Extreme:
        case GameMode::Night:
        case GameMode::Bonus: break;
        default: ++TotalMultiplayers_in_UnlockedLevels;
        }
    }
}

namespace
{

// Races left the career for a chapter of their own.
void TakeRacesOutOfTheCareer()
{
    old_career::CountRaces();
    LevelDataManager::Instance()->CalculateLevelProgress();
    if (LastPlayedLevelNo >= LevelsOfTheOldCareer) LastPlayedLevelNo = LevelNumbers(ChapterMode::Career).Max;
}

void StartTheStarBarAgain()
{
    PreviousStarCount = 0;
    if (VIP_rewardsCount <= 0) VIP_rewardsCount = VIP_rewardsCount + 1;
}

void AskAgainForARating()
{
    RateUsDone = false;
    Reset_RateUsFlags();
}

// What each version changed for the saves of older ones.
struct Step
{
    const char* version; // "UpdatedTo" with it is 1 once the step is done
    std::vector<void (*)()> changes{};
    float onlyBelow = 0; // for saves that a version below this one wrote; 0: for all
};
const std::vector<Step> Steps{
    {"1_2", {UnlockColorsOfOwnedCars}, 1.4f},
    {"1_4"},
    {"1_5", {}, 1.5f},
    {"1_6"},
    {"1_7", {UnlockChapters}},
    {"1_8", {CutStarsToOneCrate, UnlockChapters}},
    {"2_0", {UnlockChapters}},
    {"2_1",
     {KeepFreeDriveAsAChapter, SkipTutorial, [] { LevelDataManager::Instance()->LockAllLevels(); }, UnlockChapters}},
    {"2_2", {SkipTutorial, LockFreeDrive}},
    {"2_3", {SkipTutorial, TakeRacesOutOfTheCareer}},
    {"2_4", {SkipTutorial}},
    {"2_6", {SkipTutorial}},
    {"2_7", {SkipTutorial, SkipFirstDownload}},
    {"2_8"},
    {"3_3", {SkipTutorial, SkipFirstDownload, StartTheStarBarAgain, AskAgainForARating}},
    {"3_4", {SkipTutorial, SkipFirstDownload, EndWaitForFreeDrive, StartTheStarBarAgain, Reset_RateUsFlags}},
};

// Downloads of much older versions lay openly in the data folder.
void DeleteOldCars()
{
    AssetBundleDownloadManager::DeleteAssetBundleCache();
    std::vector<std::string> names = CarDynamicData::Ids();
    names.insert(names.end(), {"car_common", "Android.bytes"});
    for (const std::string& name : names)
    {
        std::error_code problem;
        if (const auto file = files::Inside(files::DataFolder(), name);
            file && file->parent_path() == files::DataFolder() && std::filesystem::is_regular_file(*file, problem))
            std::filesystem::remove(*file, problem);
        if (problem && problem != std::errc::no_such_file_or_directory)
            log::Warning("the old car {} stays: {}", name, problem.message());
    }
    DownloadedCarCount = 0;
}

// Whatever the version was: all downloaded cars come anew, and until then the player drives the one that every player has.
void RenewCars()
{
    DeleteOldCars();
    CurrentCar = DefaultCar;
    dynamicVersionDynamicCars = 0;
    isCarsDynamicDataLoaded = false;
    CarDynamicData::Instance()->LoadGarageData();
}

// What goes wrong in one change doesn't stop the others.
void Try(void (*change)())
{
    try
    {
        change();
    }
    catch (const std::exception& problem)
    {
        log::Error("an older save could not be brought up to date in all: {}", problem.what());
    }
}

}

void HandleUpdateScenario::OnStart()
{
    const preferences::Together update; // a game that is closed on the way does all of it again
    const float from = oldAppVersion;
    // The steps take levels away. A damaged save may have lost the notes of those that it has done: that none is there does
    // not prove its age.
    const bool mayBeOld = !isNewUser && !preferences::Has(preferences::WereBroken);
    bool isOlder = false;
    // A later step that is done means that those before it are.
    const auto isDone = [](const Step& step) {
        return preferences::GetInt(std::string("UpdatedTo") + step.version) == 1;
    };
    for (auto step = std::find_if(Steps.rbegin(), Steps.rend(), isDone).base(); step != Steps.end(); ++step)
    {
        if (step->onlyBelow > 0 && (isNewUser || from >= step->onlyBelow)) continue;
        preferences::SetInt(std::string("UpdatedTo") + step->version, 1);
        if (!mayBeOld) continue;
        isOlder = true;
        for (auto change : step->changes) Try(change);
    }
    if (!isOlder) return;
    Try(RenewCars);
    oldAppVersion = ApplicationVersion();
}
