#include "garage/car_deal.h"

#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/remote_values.h"
#include "economy/not_enough.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/localisation/global_localisation.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/offers/car_upsell_system.h"
#include "services/video_countdown.h"

using namespace KRVGameConstants;

namespace
{
using Car = DynamicCarProperties;

constexpr struct
{
    PriceOptions currency;
    bool Car::*isOpen;
    int Car::*price;
} CarPrices[]{{PriceOptions::VIDEO, &Car::UnlockByAds, &Car::AdsValue},
              {PriceOptions::KEYS, &Car::UnlockByKeys, &Car::KeysValue},
              {PriceOptions::COINS, &Car::UnlockByCoin, &Car::CoinValue},
              {PriceOptions::BLUEPRINTS, &Car::UnlockByBluePrints, &Car::BluePrintsValue}};

bool IsFree(const Car& car)
{
    return !car.UnlockByXP && !car.UnlockBySpecificBluePrints && !car.IsTestDrive &&
           std::ranges::none_of(CarPrices, [&](const auto& way) { return car.*way.isOpen; });
}

}

CarDeal::CarDeal(const Car& car) : isOwn(IsCarUnlocked(car.CarName) || IsFree(car)), car(car)
{
    if (isOwn) return;
    if (isTestDriveVisibleInGarage == 1 && car.IsTestDrive)
    {
        const auto cars = CarDynamicData::Instance();
        offersTestDriveVideo = !IsCarTestDriveUnlocked(car.CarName);
        isTestDriveReady = !offersTestDriveVideo && cars && cars->GetTestDriveBalance(car.CarName) > 0;
    }
    offersVideo = car.UnlockByAds && !isTestDriveReady && !offersTestDriveVideo;
    needsExperience = car.UnlockByXP;
    needsOwnBluePrints = car.UnlockBySpecificBluePrints;
}

bool CarDeal::Sells(PriceOptions currency) const
{
    return !isOwn && currency != PriceOptions::VIDEO && PriceOf(car, currency).count > 0;
}

std::string OwnCarFacts()
{
    const auto car = CarDynamicData::Find(car_turn::OwnCar());
    return car ? GlobalLocalisation::FormatText("Offer.Own", {car->Speed, car->Health}) : "";
}

bool MayDrive(const std::string& name)
{
    const auto car = CarDynamicData::Find(name);
    if (!car) return false;
    const CarDeal deal(*car);
    return deal.isOwn || deal.isTestDriveReady;
}

Amount PriceOf(const Car& car, PriceOptions currency)
{
    const auto* way = std::ranges::find(CarPrices, currency, [](const auto& one) { return one.currency; });
    return {currency, car.*way->isOpen ? car.*way->price : 0};
}

void AskToBuy(const Car& car, const Amount& price, Tracked* asker, std::function<void()> buy, const char* question)
{
    if (!CanSpend(price)) return buy();
    const std::string sum = fmt::format("{}\u00a0<sprite={}>", price.count, CurrencyOf(price.currency)->icon);
    const auto answered = [buy = std::move(buy)](framework::DialogInstance& dialog) {
        if (dialog.DialogResult == framework::DialogResultType::Yes) buy();
    };
    framework::DialogManager::Show("", {.Title = GlobalLocalisation::GetTextOrKey(car.CarName),
                                        .Text = GlobalLocalisation::FormatText(question, {sum}),
                                        .DoneCallback = {asker, answered},
                                        .Buttons = framework::DialogButtonsType::YesNo});
}

bool BuyCar(const Car& car, PriceOptions currency, const std::string& source)
{
    return BuyCar(car, PriceOf(car, currency), source);
}

bool BuyCar(const Car& car, const Amount& price, const std::string& source)
{
    if (IsCarUnlocked(car.CarName) || price.count <= 0) return false;
    if (!CanSpend(price))
    {
        ShowNotEnoughCurrencyPopUp(price, {.type = "car",
                                           .itemName = car.CarName,
                                           .itemCategory = car.CategoryWord(),
                                           .itemNo = car.CarNumbInGarage});
        return false;
    }
    std::string origin;
    {
        const preferences::Together purchase;
        origin = Spend(price, SpentOn::Cars).value_or("");
        UnlockCar(car.CarName);
        if (price.currency == PriceOptions::COINS) drive::Bought(price.count);
    }
    carBought({car, price, origin, source});
    return true;
}

// It is a test drive that is paid for, so that it waits in the garage if the game ends before the level.
bool BorrowCar(const Car& car)
{
    const Amount price{PriceOptions::COINS, car.LoanCoinValue};
    const auto cars = CarDynamicData::Instance();
    if (!cars || !car.IsTestDrive || price.count <= 0 || CarDeal(car).isOwn || car_turn::IsOn(CarTurn::Tried))
        return false;
    if (!CanSpend(price)) return ShowNotEnoughCurrencyPopUp(price, {.type = "car", .itemName = car.CarName}), false;
    const preferences::Together loan;
    Spend(price, SpentOn::Cars);
    cars->AddTestDrive(car.CarName);
    TryCar(car);
    return true;
}

void TryCar(const Car& car)
{
    const preferences::Together start;
    car_turn::Begin(CarTurn::Tried, car.CarName);
    IsTestDriveDone = false;
    CarUpsellSystem::ShowInterest(car.CarName);
}

// ---- Videos

void CountVideoToOwn(const Car& car, const std::string& source, const std::string& placement)
{
    if (IsCarUnlocked(car.CarName)) return;
    Stored<int> left = VideosToOwn(car);
    if (!counted::Video(left, [&] { UnlockCar(car.CarName); })) return;
    carVideoCounted({car, false, left, source, placement});
}

void CountVideoToTry(const Car& car, const std::string& source, const std::string& placement)
{
    const preferences::Together both;
    Stored<int> left = VideosToTry(car);
    if (!counted::Video(left, [&] { CarDynamicData::Instance()->AddTestDrive(car.CarName); })) return;
    carVideoCounted({car, true, left, source, placement});
    if (car.UnlockByAds) CountVideoToOwn(car, source, placement);
}
