// Every fifth won race brings something: a strip shows how far the next one is, and gives it.
#pragma once

#include "races/challenge_data.h"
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
    Ref<Object> points; // one for each win; its last child lights it
    Ref<Image> NextRewardImage;
    Ref<Text> NextRewardText; // how many
    Ref<ChallengeRewardManager> rewards;

    void GotoChallengeMenu();

private:
    void OnStart() override;
    Routine Show();
    void ShowWins(int count) const;
    void ShowNextReward() const;
};
