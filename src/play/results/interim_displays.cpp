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
    const KRVGameConstants::DriveResult& drive = KRVGameConstants::driveResult;
    const int now = ScoreManager::GetCoinBalance();
    const int earned = now - drive.purseBefore.value_or(now) - drive.ExtraEarnings;
    Owner().SetActive(earned > 0);
    amount->SetText(GlobalLocalisation::FormatText("Result.OnTheWay", {earned}).value_or(""));
}
