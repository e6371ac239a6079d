#include "play/results/car_upsell_popup.h"

#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "framework/dialogs/dialog_manager.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "play/results/rewards_drive_manager.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"

using namespace KRVGameConstants;

SCENE_FIELDS(UpsellHandler, carImage, title, carSpeedText, healthNumberText, priceText, slashPriceText,
             slashPriceParentGO)
SCENE_FIELDS(CarUpsellPopupUIHandler, upsellHandlers, CurrentBalanceText, ownCar, source, cards, reveal, car, carTitle)
SCENE_OPERATIONS(CarUpsellPopupUIHandler, BuyButtonPressed, Drive)

void UpsellHandler::Init(const CarUpsellDataToShow& offer)
{
    carImage->Show(offer.car->CarName);
    title->SetText(GlobalLocalisation::GetTextOrKey(offer.car->CarName));
    carSpeedText->SetText(offer.car->Speed);
    healthNumberText->SetText(offer.car->Health);
    priceText->SetText(fmt::format("{} <sprite=UI/Icons/Coin>", offer.carPurchasePrice));
    slashPriceText->SetText(offer.originalPrice);
    slashPriceParentGO->SetActive(offer.carPurchasePrice < offer.originalPrice);
}

// ------------------------------------------------------------------------------------------------------------------

void CarUpsellPopupUIHandler::ShowIfPossible(Tracked* screen, std::function<void()> closed)
{
    ShowIfPossible(screen, std::move(closed), ScoreManager::GetCoinBalance());
}

void CarUpsellPopupUIHandler::ShowIfPossible(Tracked* screen, std::function<void()> closed, int coins)
{
    auto selected = CarUpsellManager::SelectCars(coins);
    if (selected.empty()) return;
    DialogInstance* dialog = DialogManager::Create(*resources::Load<Object>(ResourcePath));
    if (!dialog) return;
    dialog->Show({.DoneCallback = {screen, [closed = std::move(closed)](DialogInstance&) {
                                       KRVFirebaseEventsManager::DisplayLevelEnd("close");
                                       if (closed) closed();
                                   }}});
    dialog->Get<CarUpsellPopupUIHandler>()->Init(std::move(selected));
}

void CarUpsellPopupUIHandler::Init(std::vector<CarUpsellDataToShow> selected)
{
    offers = std::move(selected);
    for (size_t i = 0; i < upsellHandlers.size(); ++i) upsellHandlers[i]->Init(offers.at(i));
    CurrentBalanceText->SetText(ScoreManager::GetCoinBalance());
    ownCar->SetText(OwnCarFacts());
    KRVAdHelper::ToggleBanner(false);
    KRVFirebaseEventsManager::DisplayLevelEnd("shown");
}

void CarUpsellPopupUIHandler::BuyButtonPressed(int card)
{
    const CarUpsellDataToShow& offer = offers.at(card);
    const Amount price{PriceOptions::COINS, offer.carPurchasePrice};
    AskToBuy(*offer.car, price, this, [this, price, wanted = offer.car] {
        if (!BuyCar(*wanted, price, source)) return;
        ActivateSet(*wanted);
        CarUpsellManager::BeginAnew();
    });
}

void CarUpsellPopupUIHandler::ActivateSet(const DynamicCarProperties& bought)
{
    taken = bought.CarName;
    if (RevealsElsewhere(*this, taken)) return;
    cards->SetActive(false);
    reveal->SetActive(true);
    car->Show(taken);
    carTitle->SetText(GlobalLocalisation::GetTextOrKey(taken));
}

void CarUpsellPopupUIHandler::Drive()
{
    car_turn::Choose(taken);
    RewardsDriveManager::NextLevel();
}
