#include "play/results/car_offer_panel.h"

#include "core/state/run.h"
#include "economy/currency.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "framework/localisation/global_localisation.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/offers/car_upsell_system.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"

using namespace KRVGameConstants;

SCENE_FIELDS(CarOfferPanel, source, testDriveVideo, event, driven, earned, picture, title, speed, health,
             TestDrivePanel, LockedCarPanel, UnlockedCarPanel, looks, TestDriveWatchAdButton, TestDriveButton,
             CarWatchAdButton, CoinsButton, TooDearButton)
SCENE_OPERATIONS(CarOfferPanel, WatchAdForTestDrive, TestDrive, BeginTestDrive, WatchVideoToUnlockCar,
                 CoinPurchaseButton, DriveNow, GoToGarage)

namespace
{
void Label(Object& button, const std::string& text) { button.GetInChildren<Text>(true)->SetText(text); }

std::string Videos(int left)
{
    return left < 2 ? GlobalLocalisation::GetTextOrKey("Text.Free")
                    : counted::Text(left, "ChapterUnlockPopup.FreeDriveWatchAdText");
}
}

void CarOfferPanel::OnEnable()
{
    const auto car = showsOwnCar ? CarDynamicData::Find(CurrentCar) : CarUpsellSystem::NextOffer();
    if (!car) return Owner().SetActive(false); // there is no catalogue
    offer.emplace(CarOffer::Place{source, testDriveVideo}, car);
    picture->Show(offer->Car().CarName);
    looks->SetActive(offer->GetPanel() == CarOffer::Panel::Unlocked);
    UpdateCarUpsellDisplayUI();
    Count("shown");
}

void CarOfferPanel::UpdateCarUpsellDisplayUI()
{
    if (!offer) return; // there is no catalogue
    const DynamicCarProperties& car = offer->Car();
    title->SetText(GlobalLocalisation::GetTextOrKey(car.CarName));
    speed->SetText(car.Speed);
    health->SetText(car.Health);

    const CarOffer::Panel panel = offer->GetPanel();
    TestDrivePanel->SetActive(panel == CarOffer::Panel::TestDrive);
    LockedCarPanel->SetActive(panel == CarOffer::Panel::Locked);
    UnlockedCarPanel->SetActive(panel == CarOffer::Panel::Unlocked);

    TestDriveWatchAdButton->SetActive(!offer->IsTestDriveEarned());
    TestDriveButton->SetActive(offer->IsTestDriveEarned());
    CarWatchAdButton->SetActive(offer->IsForVideos());
    const bool canPay = CanSpend({PriceOptions::COINS, car.CoinValue});
    CoinsButton->SetActive(!offer->IsForVideos() && canPay);
    TooDearButton->SetActive(!offer->IsForVideos() && !canPay);
    Label(*TestDriveWatchAdButton, Videos(offer->VideosToTry()));
    Label(*CarWatchAdButton, Videos(offer->VideosToOwn()));
    for (const Ref<Object>& button : {CoinsButton, TooDearButton})
        Label(*button, fmt::format("{} <sprite=UI/Icons/Coin>", car.CoinValue));
}

void CarOfferPanel::Count(const char* action)
{
    offer->Count(action);
    counted(*this, action);
}

// ---- Videos

void CarOfferPanel::WatchVideo(const std::string& placement, void (CarOffer::*watched)())
{
    Count("tap");
    KRVAdHelper::AskForRewardedVideo(this, {.placement = placement, .rewarded = [this, watched] {
                                                const bool wasEarned = offer->IsTestDriveEarned();
                                                (*offer.*watched)();
                                                UpdateCarUpsellDisplayUI();
                                                if (!wasEarned && offer->IsTestDriveEarned()) earned();
                                            }});
}

void CarOfferPanel::WatchAdForTestDrive() { WatchVideo(testDriveVideo, &CarOffer::CountTestDriveVideo); }
void CarOfferPanel::WatchVideoToUnlockCar()
{
    WatchVideo(RewardedAdPlacements::Car_Video_Levelend, &CarOffer::CountVideo);
}

// ---- On

void CarOfferPanel::BeginTestDrive() { offer->Try(); }

void CarOfferPanel::TestDrive()
{
    offer->CountDrive("drive", "shown");
    BeginTestDrive();
    counted(*this, "tap");
    driven();
}

void CarOfferPanel::CoinPurchaseButton()
{
    AskToBuy(offer->Car(), PriceOf(offer->Car(), PriceOptions::COINS), this, [this] {
        offer->Buy();
        UpdateCarUpsellDisplayUI();
    });
}

void CarOfferPanel::DriveNow()
{
    offer->CountDrive("button", "drive_now");
    counted(*this, "tap");
    offer->Drive();
    driven();
}

void CarOfferPanel::GoToGarage()
{
    if (!scenes::Exists(SceneName::GARAGE)) return;
    Count("tap");
    AnalyticsEvent("tap_screen_button").With("source", source).With("button_name", "car_panel").Send();
    car_turn::Begin(CarTurn::Offered, offer->Car().CarName);
    scenes::Load(SceneName::GARAGE);
}
