#include "ui/garage/show_vehicle_popup.h"

#include "core/state/cars.h"
#include "engine/core/field_types.h"
#include "engine/ui/interface.h"
#include "framework/dialogs/dialog_manager.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/catalogue/packaged_car.h"
#include "vehicle/looks/car_picture.h"

SCENE_FIELDS(ShowVehiclePopUp, car, news, onVehicleGot)
SCENE_OPERATIONS(ShowVehiclePopUp, Show)

using namespace KRVGameConstants;

// What the player owns needs no offer, and he borrows one car at a time.
void ShowVehiclePopUp::OnEnable()
{
    if (IsCarUnlocked(car) || car_turn::IsOn(CarTurn::Tried)) Owner().SetActive(false);
}

void ShowVehiclePopUp::Show(const std::string& carName)
{
    offered = CarDynamicData::Find(carName);
    if (!offered) return;
    const auto label = [](const char* key, int coins) {
        const std::string price = fmt::format("{} <sprite=UI/Icons/Coin>", coins);
        return LocalisableText::CreateNonLocalised(GlobalLocalisation::FormatText(key, {price}));
    };
    const DialogInstance* dialog = DialogManager::Show(
        "VehiclePopUp", {.Title = GlobalLocalisation::GetTextOrKey(carName),
                         .Sprite = resources::Load<Sprite>("CarsImage/" + carName + "_Image"),
                         .DoneCallback = {this, &ShowVehiclePopUp::DoneCallback},
                         .Buttons = DialogButtonsType::Text,
                         .ButtonText = {LocalisableText::CreateLocalised("GarageWelcome.Later"),
                                        label("VehiclePopUp.Button.Buy", offered->CoinValue),
                                        label("VehiclePopUp.Button.Loan", offered->LoanCoinValue)}});
    auto* turntable = dialog ? dialog->Owner().GetInChildren<CarPicture>() : nullptr;
    if (!turntable || !PackagedCar(carName)) return; // its picture does
    ui::UpdateLayout();                              // it has a size now
    turntable->Show(carName);
}

void ShowVehiclePopUp::DoneCallback(DialogInstance& dialog)
{
    enum Answer { Later, Buy, Borrow };
    if (dialog.DialogResultCustom == Buy)
        AskToBuy(*offered, PriceOf(*offered, PriceOptions::COINS), this, [this] {
            if (!BuyCar(*offered, PriceOptions::COINS, "level_select")) return;
            car_turn::Choose(offered->CarName);
            Got(GlobalLocalisation::GetTextOrKey("Offer.Yours"));
        });
    if (dialog.DialogResultCustom == Borrow && BorrowCar(*offered))
        Got(GlobalLocalisation::FormatText("Garage.TestDriveInfo",
                                           {GlobalLocalisation::GetTextOrKey(offered->CarName)}));
}

void ShowVehiclePopUp::Got(const std::string& what)
{
    if (news) news->SetText(what);
    Owner().SetActive(false);
    onVehicleGot();
}
