#include "garage/offers/car_offer.h"

#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/not_enough.h"
#include "engine/core/text.h"
#include "garage/car_turn.h"
#include "garage/offers/car_upsell_system.h"
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"

using namespace KRVGameConstants;
using namespace CarUpsellSystem;
using namespace KRVFirebaseEventsManager;

namespace
{
Stored<int> VideosLeft(const DynamicCarProperties& car) { return {car.CarName + "_NoAdsWatched", car.AdsValue}; }
Stored<int> TestDriveVideosLeft(const DynamicCarProperties& car)
{
    return {car.CarName + "_NoTestDriveAdsWatched", car.TestDriveAdsValue};
}
std::string Category(const DynamicCarProperties& car) { return text::ToLower(EnumName(car.CarCategory)); }
}

CarOffer::CarOffer(Place place) : place(std::move(place)), car(NextOffer()) {}

CarOffer::Panel CarOffer::GetPanel() const
{
    if (IsCarUnlocked(car->CarName) || CarUpsellState == CarUpsellStatus::NONE) return Panel::Unlocked;
    return CarUpsellState == CarUpsellStatus::TEST_DRIVE ? Panel::TestDrive : Panel::Locked;
}

bool CarOffer::IsForVideos() const { return CarUpsellState == CarUpsellStatus::VIDEO; }
bool CarOffer::IsTestDriveEarned() const { return IsCarTestDriveUnlocked(car->CarName); }
int CarOffer::VideosToTry() const { return TestDriveVideosLeft(*car); }
int CarOffer::VideosToOwn() const { return VideosLeft(*car); }

// ---- Videos

struct CarOffer::Deed
{
    const char *itemType, *event;
    std::string video;
    int videos;
};

void CarOffer::CountVideoOf(const Deed& deed, int watched, bool isLast) const
{
    AnalyticsEvent(deed.event)
        .With("car_name", car->CarName)
        .With("car_no", CarUpsellOrderCounter + 1)
        .With("car_category", Category(*car))
        .With("video_count", watched)
        .With("content_name", ChapterPlayed())
        .With("level", LastPlayedLevelNo.Get())
        .With("source", place.source)
        .Send();
    Item item{.source = place.source,
              .itemType = deed.itemType,
              .itemName = car->CarName,
              .unlockType = deed.video,
              .itemNo = car->CarNumbInGarage,
              .itemCategory = Category(*car),
              .count = watched,
              .action = "video"};
    UnlockItemAttemptEvent(item);
    if (!isLast) return;
    UnlockItemEvent(item);
    GetVideoWatchedEvent();
}

void CarOffer::CountTestDriveVideo()
{
    const preferences::Together both;
    const int watched = car->TestDriveAdsValue - VideosToTry() + 1;
    const bool isCounted = counted::Video(TestDriveVideosLeft(*car), [this] {
        IsCarTestDriveUnlocked(car->CarName) = true;
        TestDriveVideosLeft(*car).Reset();
    });
    if (!isCounted) return;
    CountVideoOf({"test_drive", "watch_test_drive_video", place.testDriveVideo, car->TestDriveAdsValue}, watched,
                 IsTestDriveEarned());
    if (car->UnlockByAds) CountVideo();
}

void CarOffer::CountVideo()
{
    const int watched = car->AdsValue - VideosToOwn() + 1;
    if (!counted::Video(VideosLeft(*car), [this] { Own("videos", car->AdsValue, ""); })) return;
    CountVideoOf({"car", "attempt_to_unlock_car_by_video", RewardedAdPlacements::Car_Video_Levelend, car->AdsValue},
                 watched, VideosToOwn() == 0);
}

// ---- Owning it

void CarOffer::Own(const char* currency, int price, const std::string& origin)
{
    UnlockCar(car->CarName);
    car_turn::Choose(car->CarName);
    CarUnlockEvent(car->CarName, place.source, currency, price, Category(*car), origin);
}

void CarOffer::Buy()
{
    isInterestShownInCarUpsell = true;
    Count("tap");
    const int price = car->CoinValue;
    if (!car->UnlockByCoin || price <= 0 || IsCarUnlocked(car->CarName)) return;
    if (!CanSpend({PriceOptions::COINS, price}))
        return ShowNotEnoughCurrencyPopUp(
            PriceOptions::COINS,
            {.type = "car", .itemName = car->CarName, .itemCategory = Category(*car), .itemNo = car->CarNumbInGarage});
    const preferences::Together purchase;
    const std::string origin = *Spend({PriceOptions::COINS, price}, SpentOn::Cars);
    Own("coins", price, origin);
    SpendVirtualCurrency({.itemName = "cars_" + car->CarName,
                          .currencyName = "coins",
                          .currencyValue = price,
                          .currencySourceType = origin});
    UnlockItemEvent({.source = place.source,
                     .itemType = "car",
                     .itemName = car->CarName,
                     .unlockType = "car_coins",
                     .itemNo = car->CarNumbInGarage,
                     .itemCategory = Category(*car),
                     .count = price,
                     .currency = "coins",
                     .currencySpent = origin,
                     .action = "coins"});
}

// ---- Driving it

void CarOffer::Try()
{
    const preferences::Together start;
    IsCarTestDriveUnlocked(car->CarName) = IsTestDriveDone = comingToGarageFromEnd = false;
    isInterestShownInCarUpsell = true; // he should hear its price next
    testDriveSource = place.source;
    car_turn::Begin(CarTurn::Tried, car->CarName);
}

void CarOffer::Drive() const { car_turn::Choose(car->CarName); }

void CarOffer::Count(const char* action) const
{
    AnalyticsEvent event = LevelEvent("display_upsell_levelend");
    event.With("item_name", text::ToLower(car->CarName))
        .With("item_no", CarUpsellOrderCounter + 1)
        .With("item_category", Category(*car));
    switch (GetPanel())
    {
    case Panel::TestDrive: event.With("item_type", "test_drive").With("test_video", VideosToTry()); break;
    case Panel::Locked: event.WithAny("coins", car->UnlockByCoin ? car->CoinValue : 0); break;
    case Panel::Unlocked: event.With("item_type", "car").With("drive", "shown"); break;
    }
    event.With("action", action).Send();
}
