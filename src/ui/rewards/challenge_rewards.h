// Every fifth won race brings something: a strip shows how far the next one is, and gives it.
#pragma once

#include "races/challenge_data.h"
#include "ui/helpers/displays.h"
#include "ui/rewards/prize_reveal.h"

// Pays what is due, and shows it.
class ChallengeRewardManager : public Component
{
    COMPONENT(ChallengeRewardManager)

public:
    Ref<PrizeReveal> rewardDispayPanel;

    void GiveReward();
    void WatchVideoToDoubleCoins() { Watch(); }
    void WatchVideoToDoubleBlueprints() { Watch(); }

private:
    void Watch();
};

class ChallengeRewardProgress : public Component
{
    COMPONENT(ChallengeRewardProgress)

public:
    Ref<BarPanel> points; // one for each win
    Ref<Image> NextRewardImage;
    Ref<Text> NextRewardText; // how many
    Ref<ChallengeRewardManager> rewards;

    void GotoChallengeMenu();

private:
    void OnStart() override;
    Routine Show();
    void ShowNextReward() const;
};
