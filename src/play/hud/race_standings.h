// Both drivers of a race while it runs: how far each has come, and what the points are worth so far, as the result will show
// them.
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

    float wait = 0; // seconds
};
