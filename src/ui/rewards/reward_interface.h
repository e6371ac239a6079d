// The free gift: a row of boxes, of which the player opens one whenever the reward clock says so, or earlier after a video.
#pragma once

#include "engine/storage/stored.h"
#include "engine/ui/button.h"
#include "framework/game/newest.h"
#include "ui/rewards/prize_reveal.h"

class RewardBox : public Component
{
    COMPONENT(RewardBox)

public:
    Ref<Button> BoxButton;
    int coins = 0, index = 0; // behind it, and its place in the row

private:
    void OnCreate() override;
};

class RewardInterface : public Newest<RewardInterface>
{
    COMPONENT(RewardInterface)

public:
    Ref<Object> Title;              // while there is a gift
    Ref<Object> TimeRemainingPanel; // else
    Ref<Text> TimerText;            // how long that takes
    Ref<Object> CollectNowButton;   // a video instead of the wait
    Ref<Object> BoxesPanel;         // all boxes stand below it
    Ref<PrizeReveal> CoinsWonPanel;
    Ref<Image> BoxWon, LidWon; // there: the box that was chosen
    Ref<Object> orCrate;       // while one has to choose between the gift and the crate; may be none
    Ref<Text> howOften;        // what it says about that choice; may be none

    void RewardBoxOpened(int coins, int boxNo);
    void WatchVideoToResetRewardTimer();
    void WatchVideoToDoubleCoins();

    static inline Event<int> taken; // so many coins
    static inline Event<> broughtByVideo;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    void ShowRewardScreen();
    void ShuffleBoxes();
    void ResetRewardTimer();

    std::vector<Ref<RewardBox>> Rboxes;
};
