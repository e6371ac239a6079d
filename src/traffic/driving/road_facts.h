// What drivers know of the roads beside the graph: how fast a bend can be driven, where the ways through a junction meet, where
// people cross. Reckoned once for a city.
#pragma once

#include "city/road_graph.h"

namespace traffic
{

using city::None;

constexpr float Never = std::numeric_limits<float>::infinity(); // seconds, or metres

// To drive so far from that speed, and not faster than the limit. `push`: metres per second squared.
float SecondsFor(float distance, float speed, float push, float limit);

// Distances along a lane.
struct LaneStretch
{
    float from = 0, to = -std::numeric_limits<float>::infinity();
    bool IsThere() const { return to > from; }
};

// Two ways through a junction, as seen from the first.
struct Meeting
{
    LaneStretch stretch;   // where a car on it is in the way of one on the other
    bool yields = false;   // to cars on the other
    bool isBranch = false; // both come out of one lane
};

// A crossing, as seen from a lane.
struct CrossingAhead
{
    int crossing;
    float stop;          // where the front of a car waits for people
    LaneStretch stripes; // along the lane
    LaneStretch metres;  // along the crossing: what a car on the lane drives over
};

// A lane beside another one.
struct Neighbour
{
    int lane = None;
    float right = 0;           // metres to its middle
    std::vector<float> places; // along it, every few metres of the other one
};

class RoadFacts
{
public:
    explicit RoadFacts(const city::RoadGraph& roads);

    const city::RoadGraph& roads;
    std::vector<std::vector<CrossingAhead>> crossings; // by lane

    float LimitAt(int lane, float distance) const; // metres per second
    float Length(int lane) const { return lengths[lane]; }
    // To the left of a lane of a street, or else to its right. To the left it may lead the other way.
    const Neighbour& Beside(int lane, bool isLeft) const { return neighbours[lane * 2 + (isLeft ? 0 : 1)]; }
    // As far along a lane beside another one.
    float PlaceBeside(int lane, float distance, int other) const;
    // Where a car waits before a way through a junction without being in the way: 0, or less at slip roads.
    float WaitingPoint(int way) const { return waitingPoints[way]; }
    // Of two ways through the same junction.
    const Meeting& MeetingOf(int way, int other) const
    {
        const auto& table = meetings[roads.lanes[way].junction];
        return table[places[way] * roads.junctions[roads.lanes[way].junction].ways.size() + places[other]];
    }

private:
    void FindLimits(int lane);
    void FindNeighbours(int lane);
    void FindMeetings(int junction);
    void FindCrossings(int number);

    std::vector<std::vector<float>> limits; // by lane, every few metres
    std::vector<float> lengths;
    std::vector<Neighbour> neighbours;
    std::vector<int> places; // of ways: among those of their junction
    std::vector<float> waitingPoints;
    std::vector<std::vector<Meeting>> meetings; // by junction, a row for each way
};

}
