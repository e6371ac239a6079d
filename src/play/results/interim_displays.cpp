#include "play/results/interim_displays.h"

#include "core/state/drive_result.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "play/kinds/race.h"

SCENE_FIELDS(EarnedOnTheWay, amount, bluePrints, carParts)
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
    paid = drive.paidOnTheWay;
    const int prizes = drive.ExtraEarnings + drive.MultiPlayerEarnedCoins + Race::CupWon();
    earned = now + paid - drive.purseBefore.value_or(now) - prizes;
    Write();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &EarnedOnTheWay::Write);
    for (const auto& [text, found] : {std::pair(bluePrints, drive.BluePrintsEarned), {carParts, drive.carParts}})
    {
        if (!text) continue;
        text->SetText(fmt::format("+{}", found));
        text->Owner().Parent()->SetActive(found > 0);
    }
}

void EarnedOnTheWay::Write()
{
    std::string lines;
    for (const auto& [key, coins] : {std::pair("Result.OnTheWay", earned), std::pair("Result.Paid", paid)})
        if (coins > 0) lines += (lines.empty() ? "" : "\n") + GlobalLocalisation::FormatText(key, {coins});
    Owner().SetActive(!lines.empty());
    amount->SetText(lines);
}
