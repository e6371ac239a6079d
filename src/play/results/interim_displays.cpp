#include "play/results/interim_displays.h"

#include "core/state/drive_result.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"

SCENE_FIELDS(EarnedOnTheWay, amount)
SCENE_NEEDS(EarnedOnTheWay, amount)
SCENE_FIELDS(InterimLanguageHandler, ImageEnglish, TextLocalised)
SCENE_NEEDS(InterimLanguageHandler, ImageEnglish, TextLocalised)

void InterimLanguageHandler::OnStart()
{
    const bool isEnglish = GlobalLocalisation::Language() == "English";
    ImageEnglish->SetActive(isEnglish);
    TextLocalised->SetActive(!isEnglish);
}

void EarnedOnTheWay::OnCreate()
{
    const int now = ScoreManager::GetCoinBalance();
    const int earned = now - purseBefore.value_or(now) - KRVGameConstants::driveResult.ExtraEarnings;
    Owner().SetActive(purseBefore && earned > 0);
    amount->SetText(GlobalLocalisation::FormatText("Result.OnTheWay", {earned}).value_or(""));
}
