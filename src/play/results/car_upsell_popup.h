// Three cars at once, each for a price that the player can pay. The bought one is shown.
#pragma once

#include "engine/ui/text.h"
#include "framework/dialogs/dialog_instance.h"
#include "garage/offers/car_upsell_manager.h"
#include "vehicle/looks/car_picture.h"

class UpsellHandler : public Component // a card
{
    COMPONENT(UpsellHandler)

public:
    Ref<CarPicture> carImage;
    Ref<Text> title, carSpeedText, healthNumberText, priceText, slashPriceText;
    Ref<Object> slashPriceParentGO; // where it is cheaper than usual

    void Init(const CarUpsellDataToShow& offer);
};

class CarUpsellPopupUIHandler : public Component
{
    COMPONENT(CarUpsellPopupUIHandler)

public:
    static constexpr const char* ResourcePath = "CarUpsell/Popup/CarUpsellCanvas";
    // Where it is time for one; `closed` comes when the player stays on the screen below.
    static void ShowIfPossible(Tracked* screen, std::function<void()> closed);
    static void ShowIfPossible(Tracked* screen, std::function<void()> closed, int coins); // for that many

    std::vector<Ref<UpsellHandler>> upsellHandlers;
    Ref<Text> CurrentBalanceText, ownCar; // the second to compare with
    std::string source = "levelend";      // for statistics
    Ref<Object> cards, reveal;
    Ref<CarPicture> car; // that was bought
    Ref<Text> carTitle;

    // A scene may have a stage for the bought car: true where it takes over.
    static inline bool (*RevealsElsewhere)(CarUpsellPopupUIHandler& popup, const std::string& car) =
        [](CarUpsellPopupUIHandler&, const std::string&) { return false; };

    void BuyButtonPressed(int card); // from 0
    void Drive();

private:
    void Init(std::vector<CarUpsellDataToShow> selected);
    void ActivateSet(const DynamicCarProperties& bought);

    std::vector<CarUpsellDataToShow> offers;
    std::string taken;
};
