#include "ui/rewards/prize_reveal.h"

#include "engine/animation/animator.h"
#include "engine/core/field_types.h"
#include "engine/input/input.h"
#include "framework/localisation/global_localisation.h"
#include "garage/car_turn.h"
#include "garage/catalogue/packaged_car.h"
#include "play/results/rewards_drive_manager.h"
#include "services/ad_helper.h"
#include "ui/navigation/back_button.h"

SCENE_FIELDS(PrizeReveal, purse, icon, amount, prizePanel, carPanel, carPicture, heading, use, offers, closed, doubled)
SCENE_NEEDS(PrizeReveal, purse, icon, amount, prizePanel, carPanel, carPicture, heading, use, offers)
SCENE_OPERATIONS(PrizeReveal, Collect, Hurry, DriveButton, Close)

// Escape hurries it, and later presses its button; the screen below has to wait.
void PrizeReveal::OnFrame()
{
    BackButtonFunction::BeginRest();
    if (input::WasBackPressed()) Hurry();
}

void PrizeReveal::Open(bool isCar)
{
    Owner().SetActive(false); // its animation begins anew
    prizePanel->SetActive(!isCar);
    carPanel->SetActive(isCar);
    Get<Animator>()->speed = 1;
    Owner().SetActive(true);
}

void PrizeReveal::Offer(std::string_view name) const
{
    for (Object* offer : offers->Children()) offer->SetActive(offer->name == name);
}

void PrizeReveal::Show(const Amount& prize, const std::string& title)
{
    shown = prize;
    isDoubled = false;
    heading->SetText(title);
    const Currency& currency = *CurrencyOf(prize.currency);
    icon->sprite = resources::Load<Sprite>(std::string(currency.icon));
    use->SetText(GlobalLocalisation::GetTextOrKey(fmt::format("Buys.{}", EnumName(prize.currency))));
    shownCar.clear();
    Offer(currency.counter);
    Open(false);
    purse->Await(prize);
    amount->RollTo(prize.count);
}

void PrizeReveal::ShowCar(const std::string& car, const char* way)
{
    shownCar = car;
    heading->SetText(GlobalLocalisation::GetTextOrKey(car));
    Offer("Car");
    Open(true);
    if (PackagedCar(car))
        carPicture->Show(car);
    else // it is still to be downloaded
        carPicture->Get<Image>()->sprite = resources::Load<Sprite>("CarsImage/" + car + "_Image");
    carShown(car, way);
}

void PrizeReveal::DriveButton()
{
    carAnswered(shownCar, true);
    car_turn::Choose(shownCar);
    RewardsDriveManager::NextLevel();
}

void PrizeReveal::WatchVideoToDouble(const Doubling& offer)
{
    KRVAdHelper::AskForRewardedVideo(
        this, {.placement = offer.placement, .rewardedAndClosed = [this, offer] { PayAgain(offer); }});
}

void PrizeReveal::PayAgain(const Doubling& offer)
{
    if (std::exchange(isDoubled, true)) return;
    PayOut(shown);
    Offer("Doubled");
    purse->Await(shown);
    Collect();
    amount->RollTo(shown.count * 2);
    paidAgain(shown, offer);
    doubled();
}

void PrizeReveal::Collect()
{
    if (shownCar.empty()) purse->Collect(shown.currency, icon->Owner());
}

void PrizeReveal::Hurry() { Get<Animator>()->speed = 4; }

void PrizeReveal::Close()
{
    if (!shownCar.empty()) carAnswered(shownCar, false);
    Owner().SetActive(false);
    closed();
}
