// A new level of experience: its bonus, and the cars and chapters that it brings. What the player has reached and not been
// told of yet is told on the next result.
#pragma once

#include "framework/game/newest.h"
#include "ui/rewards/experience_bar.h"
#include "ui/rewards/prize_reveal.h"

class InterimScreenXPManager : public Newest<InterimScreenXPManager>
{
    COMPONENT(InterimScreenXPManager)

public:
    Ref<CalculateXP> bar;
    Ref<Object> XPPanel, BonusPanel; // the second one where there is a bonus
    Ref<Text> XPLevelText, nextTitle;
    Ref<RollingNumber> BonusCoinsText;
    Ref<Purse> purse;
    Ref<PrizeReveal> newCar;
    Event<> closed; // nothing of it is left to show
    Event<> left;   // the player goes on

    void StartXPAnim() { bar->UpdateXP(); } // all stars have landed
    void ShowNewLevel();                    // the bar is full
    void GiveBonus();
    void CloseXpPanel();
    void GoOn(); // not before what was won has been told

private:
    Routine TellOnceSeen();
    void Tell();
    Routine CollectAndClose();
    Routine CollectByItself();

    RoutineHandle collecting;
};

// Starts that from another place of the scene.
class StartXPAnim : public Component
{
    COMPONENT(StartXPAnim)

public:
    void StartXPAnimation();
};
