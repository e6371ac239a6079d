#include "garage/car_deal.h"

#include "core/services/date_master.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "economy/not_enough.h"
#include "engine/core/text.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/localisation/global_localisation.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/offers/car_upsell_system.h"
#include "services/video_countdown.h"

using namespace KRVGameConstants;
using namespace KRVFirebaseEventsManager;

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

Item ItemOf(const Car& car, const char* type, const std::string& source, const std::string& way, int count)
{
    return {.source = source,
            .itemType = type,
            .itemName = car.CarName,
            .unlockType = way,
            .itemNo = car.CarNumbInGarage,
            .itemCategory = std::string(EnumName(car.CarCategory)),
            .count = count};
}

// By the names under which videos for cars have been counted from the beginning.
void CountVideo(const char* event, const char* counter, const Item& item)
{
    const bool isToOwn = item.itemType == "car"; // those to try it count cars from 0
    LevelEvent(event)
        .With("car_name", item.itemName)
        .With("car_no", item.itemNo + isToOwn)
        .With(isToOwn ? "vehicle_category" : "car_category",
              isToOwn ? item.itemCategory : text::ToLower(item.itemCategory))
        .With(counter, item.count)
        .With("source", item.source == "catalogue" ? "garage" : item.source)
        .Send();
}

void CountVideo(Item& item, int left)
{
    const bool isForTest = item.itemType == "test_drive";
    CountVideo(isForTest ? "watch_test_drive_video" : "attempt_to_unlock_car_by_video", "video_count", item);
    item.action = "video";
    UnlockItemAttemptEvent(item);
    if (left > 0) return;
    if (isForTest) CountVideo("watch_test_drive_video_completed", "video_watch_cumulatiive", item);
    UnlockItemEvent(item);
    GetVideoWatchedEvent();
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
    const std::string category = car.CategoryWord();
    if (!CanSpend(price))
    {
        ShowNotEnoughCurrencyPopUp(
            price, {.type = "car", .itemName = car.CarName, .itemCategory = category, .itemNo = car.CarNumbInGarage});
        return false;
    }
    std::string origin;
    {
        const preferences::Together purchase;
        origin = Spend(price, SpentOn::Cars).value_or("");
        UnlockCar(car.CarName);
        if (price.currency == PriceOptions::COINS) drive::Bought(price.count);
    }
    const std::string currency(CurrencyOf(price.currency)->word);
    SpendVirtualCurrency({.itemName = "cars_" + car.CarName,
                          .currencyName = currency,
                          .currencyValue = price.count,
                          .currencySourceType = origin});
    CarUnlockEvent(car.CarName, source, currency, price.count, category, origin);
    Item item = ItemOf(car, "car", source, "car_" + currency, price.count);
    item.itemCategory = category;
    item.currency = currency;
    item.currencySpent = origin;
    UnlockItemEvent(item);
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
    Item item = ItemOf(car, "car", source, placement, car.AdsValue - left + 1);
    if (!counted::Video(left, [&] { UnlockCar(car.CarName); })) return;
    if (left == 0) CarUnlockEvent(car.CarName, source, "videos", car.AdsValue, car.CategoryWord());
    CountVideo(item, left);
}

void CountVideoToTry(const Car& car, const std::string& source, const std::string& placement)
{
    const preferences::Together both;
    Stored<int> left = VideosToTry(car);
    Item item = ItemOf(car, "test_drive", source, placement, car.TestDriveAdsValue - left + 1);
    if (!counted::Video(left, [&] { CarDynamicData::Instance()->AddTestDrive(car.CarName); })) return;
    CountVideo(item, left);
    if (car.UnlockByAds) CountVideoToOwn(car, source, placement);
}

AnalyticsEvent CarEvent(const char* event, const Car& car, const std::string& source)
{
    const auto date = DateMaster::Instance();
    AnalyticsEvent told = LevelEvent(event);
    told.With("car_name", car.CarName)
        .With("car_no", car.CarNumbInGarage + 1)
        .With("source", source)
        .With("session", SessionCounter.Get())
        .With("days_since_install", std::to_string(date ? date->returnDays() : 1))
        .With("gameplays", GamePlayCounter.Get())
        .With("car_category", std::string(EnumName(car.CarCategory)));
    return told;
}
