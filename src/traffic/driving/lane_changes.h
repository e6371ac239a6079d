// How drivers change to the lane beside theirs: to get past a slow car, back to the right, and where their lane ends or is closed:
// there all drive up to its end, and merge like a zip.
#pragma once

#include "engine/core/random.h"
#include "traffic/driving/view.h"

namespace traffic
{

class LaneChanges : public Rules<ChangingLanes, &RoadState::leaving>
{
public:
    LaneChanges(RoadState& state, engine::random::Stream& chance) : Rules(state), chance(chance) {}

    int Think(int number);             // every second. The lane to change to now, or None
    void Heed(int number, Wish& wish); // those who come from beside
    void HeedEnd(const Driver& driver, int lane, float start, Wish& wish) const;
    void LetIn(const Driver& driver, Wish& wish) const;
    void LetPast(const Driver& driver, Wish& wish) const;

    float Begin(int number, int lane); // metres along that lane, where the car then is
    void Arrive(int number);           // on it
    void End(int number);
    void OnNextLane(int number);

    bool EndsSoon(const Driver& driver, int lane) const;
    float WayToMerge(const Driver& driver, int lane, float start) const;
    static bool PullsOutBehind(const Guest& guest, const Driver& driver);

private:
    Driver Over(Driver driver, int lane) const;
    float MergingPoint(int lane, float from) const;
    bool IsItsTurn(const Driver& driver, float toGo) const;
    bool IsClosedAhead(const city::LanePlace& place) const;
    int8_t WantedSide(const Driver& driver, bool mustChange);
    bool CanChange(const Driver& driver, int lane) const;
    bool GuestsLetIn(const Driver& driver, int lane) const;
    bool GetsInBeside(const Guest& guest, const Driver& driver, int lane) const;
    float WayOfChange(const Driver& driver) const;
    void AskForGap(int number, int lane);

    engine::random::Stream& chance;
};

}
