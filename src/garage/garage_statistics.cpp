// Statistics of how cars and their looks are paid for.

#include "garage/garage_statistics.h"

#include "core/open_screens.h"
#include "core/services/date_master.h"
#include "core/state/progress.h"
#include "engine/core/text.h"
#include "garage/car_deal.h"
#include "garage/customise/car_options.h"
#include "garage/offers/car_offer.h"
#include "garage/offers/car_upsell_system.h"
#include "services/statistics.h"

using namespace KRVGameConstants;
using namespace KRVFirebaseEventsManager;

namespace
{

using Car = DynamicCarProperties;

// ---- Cars

LISTENS(carBought, [](const CarSale& sale) {
    const Car& car = sale.car;
    const std::string currency(CurrencyOf(sale.price.currency)->word);
    SpendVirtualCurrency({.itemName = "cars_" + car.CarName,
                          .currencyName = currency,
                          .currencyValue = sale.price.count,
                          .currencySourceType = sale.origin});
    CarUnlockEvent(car.CarName, sale.source, currency, sale.price.count, car.CategoryWord(), sale.origin);
    UnlockItemEvent({.source = sale.source,
                     .itemType = "car",
                     .itemName = car.CarName,
                     .unlockType = "car_" + currency,
                     .itemNo = car.CarNumbInGarage,
                     .itemCategory = car.CategoryWord(),
                     .count = sale.price.count,
                     .currency = currency,
                     .currencySpent = sale.origin});
})

// By the names under which videos for cars have been counted from the beginning.
void TellVideo(const char* event, const char* counter, const CarVideo& video, int count)
{
    const Car& car = video.car;
    LevelEvent(event)
        .With("car_name", car.CarName)
        .With("car_no", car.CarNumbInGarage + !video.isToTry) // those to try it count cars from 0
        .With(video.isToTry ? "car_category" : "vehicle_category",
              video.isToTry ? car.CategoryWord() : std::string(EnumName(car.CarCategory)))
        .With(counter, count)
        .With("source", video.source == "catalogue" ? "garage" : video.source)
        .Send();
}

LISTENS(carVideoCounted, [](const CarVideo& video) {
    const Car& car = video.car;
    const int count = (video.isToTry ? car.TestDriveAdsValue : car.AdsValue) - video.left;
    const bool isForRevival = video.source == "revive_popup";
    const Item item{.source = isForRevival ? "revive" : video.source,
                    .itemType = video.isToTry ? "test_drive" : "car",
                    .itemName = car.CarName,
                    .unlockType = video.placement,
                    .itemNo = car.CarNumbInGarage,
                    .itemCategory = std::string(EnumName(car.CarCategory)),
                    .count = count,
                    .action = "video"};
    Item attempt = item;
    if (isForRevival && !video.isToTry) attempt.unlockType = "car_video_revive";
    const bool isLast = video.left == 0;
    if (isLast && !video.isToTry) CarUnlockEvent(car.CarName, video.source, "videos", car.AdsValue, car.CategoryWord());
    TellVideo(video.isToTry ? "watch_test_drive_video" : "attempt_to_unlock_car_by_video", "video_count", video, count);
    UnlockItemAttemptEvent(attempt);
    if (!isLast) return;
    if (video.isToTry) TellVideo("watch_test_drive_video_completed", "video_watch_cumulatiive", video, count);
    UnlockItemEvent(item);
    GetVideoWatchedEvent();
})

// ---- Their looks

std::string Lower(auto member) { return text::ToLower(EnumName(member)); }

// As all events about the option tell it.
Item ItemOf(const Car& car, const OptionKind& kind, int option)
{
    const bool inGarage = OpenScreens::Has(GameScreen::Garage);
    return {.source = inGarage ? "catalogue" : "levelend",
            .itemType = kind.Name(),
            .itemName = car.CarName,
            .unlockType = inGarage ? kind.video : kind.videoAtLevelEnd,
            .custItemLabel = kind.Name() + "_no",
            .custItemNo = option + 1,
            .itemNo = car.CarNumbInGarage,
            .itemCategory = car.CategoryWord(),
            .label = Lower(car.PriceOf(kind.kind, option).Label)};
}

void TellItem(const Item& item, const std::string& paid)
{
    GetCarItemEvent({.carName = item.itemName,
                     .carNo = item.itemNo,
                     .carCategory = item.itemCategory,
                     .itemName = item.itemType,
                     .itemNo = item.custItemNo,
                     .priceType = paid,
                     .priceVal = item.count,
                     .state = "unlocked",
                     .spendType = item.currencySpent});
    UnlockItemEvent(item);
}

LISTENS(lookBought, [](const LookSale& sale) {
    const std::string paid = Lower(sale.price.currency);
    Item item = ItemOf(sale.car, KindOf(sale.kind), sale.option);
    item.unlockType = item.itemType + "_" + paid + (OpenScreens::Has(GameScreen::Garage) ? "" : "_levelend");
    item.count = sale.price.count;
    item.currency = paid;
    item.currencySpent = sale.origin;
    TellItem(item, paid);
    SpendVirtualCurrency({.itemName = item.itemType,
                          .currencyName = paid,
                          .currencyValue = item.count,
                          .currencySourceType = sale.origin,
                          .contentName = true,
                          .contentNo = item.itemNo,
                          .itemNo = item.custItemNo});
})

LISTENS(lookVideoCounted, [](const LookVideo& video) {
    Item item = ItemOf(video.car, KindOf(video.kind), video.option);
    const int all = video.car.PriceOf(video.kind, video.option).VideoAds;
    item.count = all - video.left;
    item.action = "video";
    UnlockItemAttemptEvent(item);
    if (video.left == 0) TellItem(item, "video");
})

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

// ---- A car that is offered after a drive

static AnalyticsEvent& TellOffered(AnalyticsEvent& event, const Car& car)
{
    return event.With("item_name", text::ToLower(car.CarName))
        .With("item_no", CarUpsellSystem::CarUpsellOrderCounter + 1)
        .With("item_category", car.CategoryWord());
}

void CarOffer::CountDrive(const char* parameter, const char* value) const
{
    AnalyticsEvent event = LevelEvent("display_upsell_levelend");
    event.With("type", "car");
    TellOffered(event, *car).With(parameter, value).With("action", "tap").Send();
}

void CarOffer::Count(const char* action) const
{
    AnalyticsEvent event = LevelEvent("display_upsell_levelend");
    TellOffered(event, *car);
    switch (GetPanel())
    {
    case Panel::TestDrive: event.With("item_type", "test_drive").With("test_video", VideosToTry()); break;
    case Panel::Locked:
        IsForVideos() ? event.With("video", VideosToOwn())
                      : event.WithAny("coins", car->UnlockByCoin ? car->CoinValue : 0);
        break;
    case Panel::Unlocked: event.With("item_type", "car").With("drive", "shown"); break;
    }
    event.With("action", action).Send();
}
