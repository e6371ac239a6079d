// All lessons won of a group, or of a difficulty, bring blueprints or keys, once.
#pragma once

#include "ui/rewards/prize_reveal.h"

class ShowChapterRewardPopup : public Component
{
    COMPONENT(ShowChapterRewardPopup)

public:
    Ref<PrizeReveal> popup;
    Event<> closed; // nothing of it is left to show

    static inline Event<const std::string&> difficultyWon; // by its name in the save
    static inline Event<const Amount&> shown, seen;        // a prize; and the player goes on

    static bool IsAnyDue();
    void CheckForChapterCompleted(); // shows one that is due, if there is any
    void WatchVideoToDoubleBlueprints() { Watch(); }
    void WatchVideoToDoubleKeys() { Watch(); }

private:
    struct Due
    {
        std::string name, title; // in the save, and for the player
        Amount prize;
    };
    static std::optional<Due> NextGroup();
    static std::optional<Due> NextDifficulty();
    static std::optional<Due> NextMode();
    void Watch();

    Amount onScreen; // none: nothing is shown
};
