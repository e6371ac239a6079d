// Both drivers of a race while it runs: how far each has come, and what the points are worth so far, as the result will show
// them. Says when the opponent has arrived.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "races/race_outcome.h"
#include "races/race_progress.h"

struct RaceRow
{
    Ref<Image> Flag, Way; // Way fills up to the finish
    Ref<Text> Points;

    void Show(const WayToFinish& way, const RaceDriver& driver) const;
};

class RaceStandings : public framework::Newest<RaceStandings>
{
    COMPONENT(RaceStandings)

public:
    Ref<Object> Panel; // shown while both drive
    RaceRow Player, Opponent;
    Ref<Text> opponentName;
    bool isLost = false; // the opponent has finished, and can't be beaten
    int pointsShown = 0; // the player's

private:
    void OnStart() override;
    void OnFrame() override;
    void SayWhoIsThere(RaceDriver player, const RaceDriver& opponent);

    float wait = 0; // seconds
    bool isRivalThere = false;
};

// On the sign beside a reproach: what the deed has taken from the score. A crash costs the car's points too.
class CostInRace : public Component
{
    COMPONENT(CostInRace)

private:
    void OnEnable() override;
    void OnFrame() override;

    int before = 0, cost = 0; // points
};

// On the text that asks for the belt: a race pays for it, which the opponent has earned already. Who has driven off without it
// is asked as in a lesson.
class BeltInRace : public Component
{
    COMPONENT(BeltInRace)

public:
    std::string key; // of the text for races; {0}: per cent of the score

private:
    void OnCreate() override;
};
