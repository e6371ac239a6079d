// A passenger has got out: how the ride was, and what it has paid. A video pays it once more.
#pragma once

#include "engine/ui/text.h"
#include "framework/localisation/localisable.h"

class MissionRewardsScreen : public Component
{
    COMPONENT(MissionRewardsScreen)

public:
    Ref<Object> thisPanel;
    Ref<Text> titleText, infoText; // he has arrived; and how
    Ref<Text> hitText, totalFaretext, damageCoinsText, totalEarningstext, doubleCoinsButtontext;
    Ref<Text> hitCostText; // what each hit has cost, in the words of hitCost
    LocalisableText hitCost;
    Ref<Text> onRoadText;                           // what good driving and stars have brought since the last bill
    LocalisableText title1, title2, title3, title4; // after three hits and more, two, one, none
    LocalisableText repaired;                       // after a wreck, whatever came later
    LocalisableText info;
    Ref<Object> doubleCoinsPanel;
    Ref<Object> nextPickupPoint; // a button for developers

    void Show();

    // Its buttons.
    void NextMission();
    void Continue(); // alone
    void OpenHome();
    void WatchVideoToDoubleCoins();
    void NextPickupPointDebug(); // the car goes there

    static inline Event<> shown, wantsVideo, doubled; // the fare

private:
    void OnStart() override;
    void Hide();
    void GiveDoubleCoins();
    const LocalisableText& Title(int hits) const;
};
