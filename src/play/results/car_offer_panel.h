// The car that a screen offers after a drive. UI/Results/CarOffer has it all: a screen says where a drive in it begins.
//
//     { "template": "UI/Results/CarOffer", "set": { "CarOfferPanel.source": "revive_popup",
//                                                   "CarOfferPanel.driven": [{"target": "/Result", "call": "RaceResultPanel.RestartInOfferedCar"}] } }
//
// It picks a car each time it is shown.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/text.h"
#include "framework/messaging/messenger.h"
#include "garage/offers/car_offer.h"
#include "vehicle/looks/car_picture.h"

#include <optional>

class CarOfferPanel : public Component
{
    COMPONENT(CarOfferPanel)

public:
    std::string source = "levelend", testDriveVideo = "test_drive_video_levelend"; // rewarded_ad_placements.h
    std::string event;        // in statistics, for the offer on this screen; may be none
    bool showsOwnCar = false; // the player's current one in place of one on offer
    Event<> driven;           // the car is the player's current one: a drive may begin
    Event<> earned;           // the last video for a test drive was watched

    // "shown" or "tap", on whichever screen
    static inline Event<const CarOfferPanel&, const std::string&> counted;

    Ref<CarPicture> picture;
    Ref<Text> title, speed, health;
    Ref<Object> TestDrivePanel, LockedCarPanel, UnlockedCarPanel; // one of them is shown
    Ref<Object>
        looks; // something new for a car that was the player's before: who has just bought one has bought enough
    Ref<Object> TestDriveWatchAdButton, TestDriveButton, CarWatchAdButton, CoinsButton;
    Ref<Object> TooDearButton; // in place of the last one: names the price, and doesn't ask to be pressed

    void WatchAdForTestDrive();
    void TestDrive();
    void BeginTestDrive(); // whichever way the player goes on, it is in this car
    void WatchVideoToUnlockCar();
    void CoinPurchaseButton();
    void DriveNow();
    void GoToGarage();

    std::string OfferedCar() const { return offer ? offer->Car().CarName : ""; }
    void UpdateCarUpsellDisplayUI(); // after the car was sold elsewhere

private:
    void OnEnable() override;
    void OnDisable() override { offer.reset(); }
    void Count(const char* action);
    void WatchVideo(const std::string& placement, void (CarOffer::*watched)());

    std::optional<CarOffer> offer;
};
