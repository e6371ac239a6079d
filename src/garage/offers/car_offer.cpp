#include "garage/offers/car_offer.h"

#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/text.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/offers/car_upsell_system.h"
#include "services/firebase_events_manager.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;
using namespace CarUpsellSystem;
using namespace KRVFirebaseEventsManager;

CarOffer::Panel CarOffer::GetPanel() const
{
    if (IsCarUnlocked(car->CarName) || CarUpsellState == CarUpsellStatus::NONE) return Panel::Unlocked;
    return CarUpsellState == CarUpsellStatus::TEST_DRIVE ? Panel::TestDrive : Panel::Locked;
}

bool CarOffer::IsForVideos() const { return CarUpsellState == CarUpsellStatus::VIDEO; }
bool CarOffer::IsTestDriveEarned() const { return IsCarTestDriveUnlocked(car->CarName); }
int CarOffer::VideosToTry() const { return ::VideosToTry(*car); }
int CarOffer::VideosToOwn() const { return ::VideosToOwn(*car); }

// ---- Owning it

void CarOffer::CountTestDriveVideo()
{
    isInterestShownInCarUpsell = true; // it waits for the other videos
    CountVideoToTry(*car, place.source, place.testDriveVideo);
    TakeIfOwned();
}

void CarOffer::CountVideo()
{
    CountVideoToOwn(*car, place.source, RewardedAdPlacements::Car_Video_Levelend);
    TakeIfOwned();
}

void CarOffer::Buy()
{
    isInterestShownInCarUpsell = true;
    Count("tap");
    const preferences::Together purchase;
    BuyCar(*car, PriceOptions::COINS, place.source);
    TakeIfOwned();
}

void CarOffer::TakeIfOwned() const
{
    if (!IsCarUnlocked(car->CarName)) return;
    Drive();
    CarEvent("car_select", *car, place.source).Send();
}

// ---- Driving it

void CarOffer::Try()
{
    const preferences::Together start;
    IsCarTestDriveUnlocked(car->CarName) = false;
    ::VideosToTry(*car).Reset();
    testDriveSource = place.source;
    TryCar(*car);
}

void CarOffer::Drive() const { car_turn::Choose(car->CarName); }

AnalyticsEvent& CarOffer::TellCar(AnalyticsEvent& event) const
{
    return event.With("item_name", text::ToLower(car->CarName))
        .With("item_no", CarUpsellOrderCounter + 1)
        .With("item_category", car->CategoryWord());
}

void CarOffer::CountDrive(const char* parameter, const char* value) const
{
    AnalyticsEvent event = LevelEvent("display_upsell_levelend");
    event.With("type", "car");
    TellCar(event).With(parameter, value).With("action", "tap").Send();
}

void CarOffer::Count(const char* action) const
{
    AnalyticsEvent event = LevelEvent("display_upsell_levelend");
    TellCar(event);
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
