// What was in a gift, a crate, or behind a goal. UI/Rewards/Reveal has it all: the box shakes and opens, the prize rises out
// of it and flies into the purse.
//
//     PayOut(prize);
//     reveal->Show(prize);
//
// The prize is paid before: closing the screen half way, or the game, takes nothing away. For a video it comes twice.
#pragma once

#include "ui/rewards/purse.h"
#include "vehicle/looks/car_picture.h"

class PrizeReveal : public Component
{
    COMPONENT(PrizeReveal)

public:
    Ref<Purse> purse;
    Ref<Image> icon;
    Ref<framework::RollingNumber> amount;
    Ref<Object> prizePanel, carPanel; // one of them is shown
    Ref<CarPicture> carPicture;
    Ref<Text> heading; // the name of a car, or what the prize is for
    Ref<Text> use;     // what it buys
    // What may follow: "Coins", "BluePrints" or "Keys" pay the prize again for a video, then comes "Doubled"; "Car" drives it.
    Ref<Object> offers;
    Event<> closed, doubled;

    void Show(const Amount& prize, const std::string& heading = "");
    void ShowCar(const std::string& car, const char* way); // how it was won

    struct Doubling
    {
        const char* placement; // rewarded_ad_placements.h
        // For those who hear of it; all videos that double a prize are counted together, too, under a name for each place.
        const char *item = "", *unlockType = "", *category = ""; // a gift is no item
        const char *counter = "crate_vip_doubleit", *action = "";
    };
    void WatchVideoToDouble(const Doubling& offer);

    void Collect(); // its animation calls this once the prize has risen
    void Hurry();   // a tap in between
    void DriveButton();
    void Close();

    // On whichever screen; a car comes with its id.
    static inline Event<const std::string&, const char*> carShown; // and how it was won
    static inline Event<const std::string&, bool> carAnswered;     // whether it is driven at once
    static inline Event<const Amount&, const Doubling&> paidAgain;

private:
    void OnFrame() override;
    void Open(bool isCar);
    void Offer(std::string_view name) const; // empty: nothing
    void PayAgain(const Doubling& offer);

    Amount shown;
    bool isDoubled = false;
    std::string shownCar; // empty: an amount
};
