// Judges, everywhere in the city, where the player drives: in the lanes of the right direction, and with all wheels on the road.
// So no rule can be passed by.
//
// Whoever comes onto the wrong side, or over the kerb with one half of the car, or drives on in reverse, is warned at once, and
// blamed if he goes on. After a crash beside the road he has some more metres to find back onto it.
// To drive around what stands in the own lane, the other one may be used, but for the last metres before a junction. Who was
// warned between two such things, and stays there, is blamed before the next ones.
#pragma once

#include "city/road_graph.h"
#include "engine/physics/wheel_collider.h"
#include "rules/zones/judge.h"

class SideOfRoad : public Component
{
    COMPONENT(SideOfRoad)

private:
    void OnFixedStep() override;

    enum class Place { Right, Passing, Middle, Opposite, OneWay, Pavement };
    Place Find(const city::RoadGraph& roads, Vector3 position, Vector3 way);
    bool IsOnMiddleLine(const city::RoadGraph& roads, Vector3 position, const city::LanePlace& own);
    static std::vector<WheelHit> WheelsOffRoad(const city::RoadGraph& roads);
    static bool IsOnGrass(const std::vector<WheelHit>& offRoad);
    static bool IsAcross(const city::RoadGraph& roads, const Object& car); // turned away from the street
    static bool MayBackUp(const Object& car);                              // to the goal that is next
    static bool IsComing(const city::LanePlace& other);
    Notice StillSo(const char* key);
    std::optional<float> Passes(const city::LanePlace& own) const;

    Vector3 last{0};                // where the car was
    std::optional<Vector3> passing; // where it was last beside somebody, to overtake him, until it is back
    float comesBack = 0;            // metres from there in which it may do so
    Place place = Place::Right;
    float driven = 0;          // metres, since it is there
    bool isAtJunction = false; // and would come into it from the wrong lane
    bool isFaced = false;      // on the middle line, by somebody who has to get past
    bool findsBack = false;    // onto the road, from what it has hit beside it
    bool isWarned = false, isTold = false;
    bool isBack = false; // it drives in reverse
};
