#include "older/freedrive/mission_damage_screen.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/rides/free_drive_game_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "play/results/ways_on.h"
#include "services/firebase_helper.h"
#include "services/rewarded_ad_placements.h"
#include "vehicle/drive/level_sound.h"

using namespace KRVGameConstants;

SCENE_FIELDS(MissionDamageScreen, thisPanel, team_one_Sad, team_two_Sad)
SCENE_NEEDS(MissionDamageScreen, thisPanel)
SCENE_OPERATIONS(MissionDamageScreen, Show, Hide, AbortMission)

const char* MissionDamageScreen::Video() const { return RewardedAdPlacements::Revive_Video; }

void MissionDamageScreen::Open()
{
    if (reviveTitle) reviveTitle->SetText(text::ToUpper(reviveTitle->text, GlobalLocalisation::LanguageCode()));
    const bool isFirstTeam = SelectedInstructorGroup == 0;
    if (team_one_Sad) team_one_Sad->SetActive(isFirstTeam);
    if (team_two_Sad) team_two_Sad->SetActive(!isFirstTeam);
    thisPanel->SetActive(true);
    if (const auto map = MinimapUIHandler::Instance()) map->HideMap();
}

void MissionDamageScreen::Close()
{
    level_sound::muteEffects(false);
    thisPanel->SetActive(false);
    if (const auto map = MinimapUIHandler::Instance()) map->ShowMap(0);
}

void MissionDamageScreen::Skip()
{
    if (IsOpen() && !neighbours.IsMissionActive())
        AnalyticsEvent("abandon_level")
            .With("content_name", ChapterPlayed())
            .With("abandon_reason", "revive_screen_quit_button")
            .Send();
    ShowRevivePopup::Skip();
}

void MissionDamageScreen::AbortMission()
{
    results::CheckForInterstitial();
    const auto rides = FreeDriveGameManager::Instance();
    if (rides && neighbours.IsMissionActive()) rides->AbortMission();
    DriveOn();
}
