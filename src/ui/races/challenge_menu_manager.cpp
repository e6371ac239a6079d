#include "ui/races/challenge_menu_manager.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "framework/game/game_manager.h"
#include "levels/level_data_manager.h"
#include "races/challenge_data.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;

SCENE_FIELDS(ChallengeMenuManager, CharacterImage, teamoneHappy, teamtwoHappy, LevelsRequiredPanel, LevelRulesPanel,
             Levelsrequiredtext, HeadertextLocked, HeaderTextUnlocked, RewardAmount, LevelName, Signs, lockedText,
             lockedTextFirstLevel, unlockedText)
SCENE_NEEDS(ChallengeMenuManager, CharacterImage, LevelsRequiredPanel, LevelRulesPanel, Levelsrequiredtext,
            HeadertextLocked, HeaderTextUnlocked, RewardAmount, LevelName)
SCENE_OPERATIONS(ChallengeMenuManager, ChallengePopup, StartLevel, CloseChallengeMenu, WatchVideoToUnlockChallege,
                 WatchAdForRetry)
SCENE_FIELDS(ChallengeBlip)

void ChallengeMenuManager::OnStart()
{
    CallLater("ChallengePopup", 0);
    GameManager::SafeAddListener<LocalisationChangedMessage>(
        this, &ChallengeMenuManager::SetLocalisedTexts); // the settings open above the menu
}

void ChallengeMenuManager::ChallengePopup()
{
    CharacterImage->sprite = SelectedInstructorGroup == 0 ? teamoneHappy : teamtwoHappy;
    const auto ladder = ChallengeData::Instance();
    ladder->IsChallengeAvailable(); // the career may have gone on without a win
    levelNumbertoLoad = ladder->NextRace();
    LevelsRequiredPanel->SetActive(levelNumbertoLoad == 0);
    LevelRulesPanel->SetActive(levelNumbertoLoad != 0);
    if (levelNumbertoLoad != 0) return OfferRace();
    SetLocalisedTexts();
    shown(0);
}

void ChallengeMenuManager::OfferRace()
{
    Level* level = ::SelectLevel(ChapterMode::Challenge, levelNumbertoLoad);
    if (!level) return;
    level->IsUnlocked = true;
    level->UpdatePreferences();
    preferences::Save();
    if (Signs) Signs->Show(*level);
    SetLocalisedTexts();
    shown(levelNumbertoLoad);
}

void ChallengeMenuManager::SetLocalisedTexts()
{
    if (levelNumbertoLoad != 0)
    {
        HeaderTextUnlocked->SetText(unlockedText.GetValue());
        RewardAmount->SetText(ChallengeData::PrizeText(levelNumbertoLoad));
        if (const Level* level = SelectedOf<Level>()) LevelName->SetText(level->Name());
        return;
    }
    const ChallengeDataLevels& next = *ChallengeData::Instance()->NextRow();
    const bool isFirst = next.ChallengeLevel == 1;
    HeadertextLocked->SetText((isFirst ? lockedTextFirstLevel : lockedText).GetValue());
    const char* description = isFirst ? "Challenge.firstlevel.Text" : "Challenge.Nextlevel.Text";
    Levelsrequiredtext->SetText(GlobalLocalisation::FormatText(description, {next.CareerLevel}));
}

void ChallengeMenuManager::StartLevel()
{
    levelFromSource = "home";
    chosen(levelNumbertoLoad);
    levels::Load(levelNumbertoLoad, ChapterMode::Challenge);
}

void ChallengeMenuManager::CloseChallengeMenu() { scenes::Unload("Challenge_Menu"); }

void ChallengeMenuManager::AskForVideo(std::function<void()> rewarded)
{
    KRVAdHelper::AskForRewardedVideo(
        this, {.placement = RewardedAdPlacements::Chapter_Video_Multiplayer_Home, .rewarded = std::move(rewarded)});
}

void ChallengeMenuManager::WatchVideoToUnlockChallege()
{
    wantsVideo();
    AskForVideo([this] { UnlockNextChallenge(); });
}

void ChallengeMenuManager::UnlockNextChallenge()
{
    const bool isOpen = ChallengeData::Instance()->UnlockByVideo();
    ChallengePopup();
    if (isOpen) openedByVideo(levelNumbertoLoad);
}

void ChallengeMenuManager::WatchAdForRetry()
{
    AskForVideo([this] { RestartLevel(); });
}

void ChallengeMenuManager::RestartLevel() const
{
    levelFromSource = driveResult.Level_win_lose ? "replay_win" : "replay_lose";
    KRVFirebaseEventsManager::WatchRewardedVideoEvent(
        {.source = "home", .videoType = "challenge_retry", .video_count = 1});
    levels::Restart();
}

void ChallengeBlip::OnFrame()
{
    const auto ladder = ChallengeData::Instance();
    const bool isNew = ladder && !ladder->challengeLevelsList.empty() && !ChallengeMenuManager::Instance();
    if (auto* image = Get<Image>(); image && image->IsEnabled() != isNew) image->SetEnabled(isNew);
}
