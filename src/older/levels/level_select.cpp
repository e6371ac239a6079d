/*
 * Turns the buttons of a level select into drives. A level's name becomes a chapter and a number
 * in it, and a free drive mode becomes a remembered choice; a routine then waits a moment before
 * older_drives begins the drive. Without internet a popup comes up instead, except for the first
 * levels of a chapter. Fog and snow lead to level selects of their own.
 */
#include "older/levels/level_select.h"

#include "core/services/date_master.h"
#include "core/state/game_constants.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/net/http.h"
#include "older/levels/daily_reward.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(LevelSelect, levelEnd, ownFreeDrive, LightText, noInternetPopup, LightButton, fogLockedPopUp,
             fogUnlockedPopUp, fogCongratsPopUp, snowLockedPopUp, snowUnlockedPopUp, snowCongratsPopUp)
SCENE_OPERATIONS(LevelSelect, StartLevel, LightOnOff, OpenFreeDrive, StartFreeDrive_Day, StartFreeDrive_Dusk,
                 StartFreeDrive_Night, FogUnlocked, FogLaterLocked, FogLater, FogCongratsLater, FogCongratsTryNow,
                 FogOpenStore, SnowUnlocked, SnowLaterLocked, SnowLater, SnowCongratsLater, SnowCongratsTryNow,
                 SnowOpenStore, OpenFog, OpenSnow, BackButton, BackFromSeasons, BackToFreeMode, GarageBtn, SettingsBtn)

using namespace KRVGameConstants;

void LevelSelect::OnCreate()
{
    older_drives::levelSelect = Owner().Scene()->name;
    if (OlderHub.empty()) OlderHub = BackButton.scene; // an author has begun here
    // The day, dusk and night operations all run the same StartFreeDrive, so on a screen with its
    // own mode this number decides which drive begins.
    if (ownFreeDrive > 0) FreeDriveRestartNumber = ownFreeDrive;
    Show(LightButton, false);
}

void LevelSelect::OnStart()
{
    LevelMenu::OnStart();
    const auto date = DateMaster::Instance();
    log::Info("current Date {}", date ? date->returnDays() : 1);
    if (DailyReward::currentDay < DailyReward::Days) scenes::Add("DailyReward");
}

// ---- Lessons and races

void LevelSelect::StartLevel(const std::string& levelNo)
{
    // For "Level_7" this is 6, the place of the 7. Without a digit the search gives npos, which
    // min turns into the length, so atoi reads an empty string and gives 0.
    const size_t digits = std::min(levelNo.find_first_of("0123456789"), levelNo.size());
    const int number = std::atoi(levelNo.c_str() + digits);
    for (const ChapterMode chapter : {ChapterMode::Career, ChapterMode::Challenge})
    {
        const auto [first, last] = LevelNumbers(chapter);
        if (number < first || number > last) continue;
        // If a chapter ran from 41 to 60, level 43 would be its 3. The levels free of the internet
        // check are therefore counted anew in each chapter.
        const int levelNoRelative = number - first + 1;
        if (levelNoRelative > Grace_plays && !net::IsOnline()) return Show(noInternetPopup, true);
        ShowLoading();
        StartRoutine(StartSoon(levelNoRelative, chapter));
        return;
    }
    log::Warning("there is no level \"{}\"", levelNo);
}

Routine LevelSelect::StartSoon(int levelNoRelative, ChapterMode chapter)
{
    co_await Seconds(Moment);
    older_drives::Begin(levelEnd, levelNoRelative, chapter);
}

// ---- Free drive

void LevelSelect::OpenFreeDrive(int DriveMode)
{
    if (!net::IsOnline()) return Show(noInternetPopup, true);
    // Set before the switch, so modes 4 and 5 are remembered too, though they only load another
    // scene. StartFreeDrive reads the number after its wait.
    FreeDriveRestartNumber = GameConstants::themeNumber = DriveMode;
    switch (DriveMode)
    {
    case 1:
    case 2:
    case 3: ShowLoading(); return void(StartRoutine(StartFreeDrive()));
    case 4: return FogCongratsTryNow();
    case 5: return SnowCongratsTryNow();
    default: return;
    }
}

Routine LevelSelect::StartFreeDrive()
{
    co_await Seconds(Moment);
    older_drives::BeginFreeDrive(levelEnd, FreeDriveRestartNumber);
}

void LevelSelect::LightOnOff()
{
    if (!LightText) return;
    const std::string light = LightText->text;
    // A label with any other text is left alone.
    if (light == "Day" || light == "Dusk") LightText->SetText(light == "Day" ? "Dusk" : "Day");
}

void LevelSelect::SnowOpenStore()
{
    // FogOpenStore adds the store scene directly; this way also hands in an event that names the
    // level select as the source.
    AnalyticsEvent("open_store").With("source", "level_select").SendWithNext();
    OpenStore();
}
