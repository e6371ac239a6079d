#include "races/race_displays.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "framework/localisation/format_text.h"
#include "framework/localisation/localise_components.h"
#include "races/ai_player.h"
#include "races/race_mode.h"
#include "races/race_outcome.h"

using namespace KRVGameConstants;

SCENE_FIELDS(SetAiFlag)
SCENE_FIELDS(ShowRaceModeInfo, TextFormat)
SCENE_FIELDS(BeltInRace, key)
SCENE_FIELDS(EnableDisableBasedUponMultiplayerStatus, WinObjects, LoseObjects)

void SetAiFlag::OnStart()
{
    if (auto* image = Get<Image>(); image && currentAIPlayer) image->sprite = currentAIPlayer->Flag;
}

void ShowRaceModeInfo::OnEnable()
{
    if (auto* text = Get<Text>(); text && currentRaceModeData)
        text->SetText(TextFormat.FormatValue({currentRaceModeData->ModeName(), currentRaceModeData->PrizeValue()}));
}

void BeltInRace::OnCreate()
{
    auto* label = Get<LocaliseText>();
    if (!label || gameMode != GameMode::Challenge) return;
    label->Key = key;
    label->OnPreLocalise.Add(this, [](LocaliseText* text) {
        text->PreLocaliseValue = framework::FormatText(text->PreLocaliseValue, {ScorePercent(SeatBeltPoints)});
    });
}

void EnableDisableBasedUponMultiplayerStatus::OnEnable()
{
    for (const auto& object : WinObjects) object->SetActive(driveResult.Level_win_lose);
    for (const auto& object : LoseObjects) object->SetActive(!driveResult.Level_win_lose);
}
