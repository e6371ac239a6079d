#include "races/race_displays.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/ui/sprite_renderer.h"
#include "framework/game/game_manager.h"
#include "races/ai_player.h"
#include "races/race_mode.h"
#include "services/firebase_events_manager.h"

using namespace KRVGameConstants;

SCENE_FIELDS(SetAiFlag)
SCENE_FIELDS(ShowRaceModeInfo, TextFormat)
SCENE_FIELDS(RaceRules)
SCENE_FIELDS(RaceSigns)
SCENE_FIELDS(RaceExitEvents)
SCENE_OPERATIONS(RaceExitEvents, YesButton, NoButton)
SCENE_FIELDS(EnableDisableBasedUponMultiplayerStatus, WinObjects, LoseObjects)

void SetAiFlag::OnStart()
{
    if (!currentAIPlayer || !currentAIPlayer->Flag) return Owner().SetActive(false); // a white box else
    if (auto* image = Get<Image>()) image->sprite = currentAIPlayer->Flag;
    if (auto* renderer = Get<SpriteRenderer>()) renderer->sprite = currentAIPlayer->Flag;
}

void ShowRaceModeInfo::OnEnable()
{
    if (auto* text = Get<Text>(); text && currentRaceModeData)
        text->SetText(TextFormat.FormatValue({currentRaceModeData->ModeName(), currentRaceModeData->PrizeValue()}));
}

std::string RaceRules::Of(const Level& race)
{
    std::string names;
    for (const LocalisableText& name : race.signNames) names += (names.empty() ? "" : " · ") + name.GetValue();
    return names;
}

void RaceRules::OnCreate()
{
    const auto* race = drive::IsRace() ? SelectedOf<Level>() : nullptr;
    Owner().SetActive(race);
    if (race) Get<Text>()->SetText(Of(*race));
}

void RaceSigns::Show(const Level& race)
{
    for (Object* sign : Owner().Children())
        sign->SetActive(std::ranges::count(race.signNames, sign->name, &LocalisableText::Data) > 0);
}

namespace
{
AnalyticsEvent AskedToLeaveRace() { return KRVFirebaseEventsManager::LevelEvent("display_exit_race_popup"); }
}

void RaceExitEvents::OnStart() { AskedToLeaveRace().With("action", "shown").Send(); }
void RaceExitEvents::YesButton() const { AskedToLeaveRace().With("action", "tap").With("button_name", "yes").Send(); }
void RaceExitEvents::NoButton() const { AskedToLeaveRace().With("action", "tap").With("button_name", "no").Send(); }

void EnableDisableBasedUponMultiplayerStatus::OnEnable()
{
    for (const auto& object : WinObjects) object->SetActive(driveResult.Level_win_lose);
    for (const auto& object : LoseObjects) object->SetActive(!driveResult.Level_win_lose);
}
