// How drivers make way for one with a blue light, and how it gets past them.
#pragma once

#include "traffic/driving/view.h"

namespace traffic
{

class Sirens : public Rules<MakingWay>
{
public:
    explicit Sirens(RoadState& state) : Rules(state) {}

    void ClearTheWay(const Driver& urgent);
    void PullAside(int number, float& limit);
    std::optional<float> WayPastPlayer(const Driver& driver) const;
    bool GetsPastPlayer(const Driver& driver, int lane) const; // who is on that lane

private:
    static constexpr float Aside = 1.2f, Sight = 40; // metres; the last one to the player's car
    void ComeThrough(int number, float& limit);
    void Pull(int number, float goal);                   // metres to the right of its way
    bool MayComeBack(Driver driver, float pulled) const; // to the middle of its way
    float RoomAtEdge(const Driver& driver) const;
    float WayPast(const Driver& driver, const Driver& other) const;
    float ToPlayer(const Driver& driver) const;
    int Opposite(int lane) const { return LaneOf(lane).left == None ? facts.Beside(lane, true).lane : None; }
};

}
