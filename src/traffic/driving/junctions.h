// How drivers come through a junction. A car that may go claims its way; no other claims one that crosses it until the first is
// past the place where they meet. Claims have an order, so no two cars wait for each other.
#pragma once

#include "traffic/driving/sirens.h"

namespace traffic
{

class Junctions : public Rules<AtJunctions, &RoadState::junctions>
{
public:
    Junctions(RoadState& state, const Sirens& sirenRules) : Rules(state), sirenRules(sirenRules) {}

    // In each step, all that come tell it first.
    void Forget();
    void Announce(int number);
    city::LanePlace Announce(const Guest& guest);

    // The car comes over `before` to this way, so many metres ahead. False: it has to wait there.
    bool Heed(int number, int way, int before, float start, Wish& wish);
    void HeedTails(int number, int way, float start, Wish& wish) const;
    void DriveOn(int number, float distance);
    void OnNextLane(int number) { Own(number).hasStopped = false; }
    void ReleaseAll(int number, int lane = None); // or those that begin at that lane's end

    bool HasClaimed(int number, int way) const { return UseOf(number, way); }
    bool HasRoomBehind(int number, int way) const;
    bool IsExitJammed(int way) const;
    bool Crosses(const Driver& driver, float reach, int way) const;

private:
    bool HeedEarlier(int number, const Use& own, float start, Wish& wish) const;
    Reason StaysAtLine(int number, int way, float start, float line) const;
    bool TurnsTowardsPeople(int way) const;
    float MiddleOf(int way) const;
    Reason MayEnter(int number, int way, float start, float line, bool isOnIt, float& until) const;
    bool IsInTheWay(const Use& use, int way, float start, const Driver& driver, float until) const;
    bool Stands(const Use& use) const;
    bool GetsOutPast(const Use& use, int way, float start, const Driver& driver) const;
    bool IsIn(const Use& use, int way) const;
    static bool LetsPass(const Guest& player, const Meeting& meeting);
    static bool CantGoOn(const Driver& driver);
    bool GoesFirst(const Approach& other, int way, float start, const Driver& driver) const;
    bool IsLetIn(const Approach& other, float start, const Driver& by) const;
    const Use* UseOf(int number, int way) const;
    const Use& Enter(int number, int way, float start, float until); // which needs a free one of its ways
    void Release(int number, int way);
    bool FitsSignal(const Guest& guest, int way) const;
    city::LanePlace SignalledPlace(const Guest& guest) const; // in a junction

    const Sirens& sirenRules;
};

}
