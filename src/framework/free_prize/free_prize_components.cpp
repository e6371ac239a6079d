#include "framework/free_prize/free_prize_components.h"

#include "engine/ui/text.h"
#include "framework/free_prize/free_prize_manager.h"
#include "framework/game/game_manager.h"

namespace framework
{

SCENE_FIELDS(TimeToFreePrizeDisplay)
SCENE_FIELDS(OnButtonClickShowFreePrizeDialog)
SCENE_FIELDS(EnableIfPrizeAvailable, PrizeAvailableGameObject, PrizeCountdownGameObject, DelayGameObject)

void EnableIfPrizeAvailable::RunMethod()
{
    const FreePrizeManager* prize = FreePrizeManager::Instance();
    if (!prize) return;
    const bool isDue = prize->IsPrizeAvailable(), isCounting = prize->IsCountingDown();
    if (PrizeAvailableGameObject) PrizeAvailableGameObject->SetActive(isDue);
    if (PrizeCountdownGameObject) PrizeCountdownGameObject->SetActive(isCounting);
    if (DelayGameObject) DelayGameObject->SetActive(!isDue && !isCounting);
}

void TimeToFreePrizeDisplay::OnCreate()
{
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &TimeToFreePrizeDisplay::RunMethod);
    RunOnState::OnCreate();
}

void TimeToFreePrizeDisplay::RunMethod()
{
    const FreePrizeManager* prize = FreePrizeManager::Instance();
    auto* text = Get<Text>();
    if (!prize || !text) return;
    const std::chrono::hh_mm_ss left(std::max(prize->GetTimeToPrize(), std::chrono::seconds(0)));
    text->SetText(GlobalLocalisation::FormatText(
        "FreePrize.NewPrize", {left.hours().count(), left.minutes().count(), left.seconds().count()}));
}

void OnButtonClickShowFreePrizeDialog::OnClick()
{
    if (FreePrizeManager* prize = FreePrizeManager::Instance()) prize->ShowFreePrizeDialog();
}

}
