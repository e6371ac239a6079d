// Both drivers of a race while it runs: how far each has come, and what the points are worth so far, as the result will show
// them. Says when the opponent has arrived.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "races/race_outcome.h"
#include "races/race_progress.h"

struct RaceRow
{
    Ref<Image> Flag, Way; // Way fills up to the finish
    Ref<Text> Points;

    void Show(const WayToFinish& way, const RaceDriver& driver) const;
};

class RaceStandings : public Component
{
    COMPONENT(RaceStandings)

public:
    Ref<Object> Panel; // shown while both drive
    RaceRow Player, Opponent;
    Ref<Text> opponentName;

private:
    void OnStart() override;
    void OnFrame() override;
    void SayWhoIsThere(RaceDriver player, const RaceDriver& opponent);

    float wait = 0; // seconds
    bool isRivalThere = false;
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
