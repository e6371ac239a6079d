// What a driver of the tests does at the wheel, and which rules it breaks.
#pragma once

#include "city/road_graph.h"
#include "vehicle/drive/speed.h"

#include <cmath>
#include <optional>
#include <vector>

struct DrivingHabits
{
    bool stops = true;         // at stop signs
    bool givesWay = true;      // slows down at yield signs, and looks for others
    bool waitsForGreen = true; // at lights; else for red
    bool signals = true;       // before turns
    bool signalsEarly = false; // with one press, long before them
    bool dipsLights = true;    // at night
    bool rollsBack = false;    // on hills, once it has stopped at a goal
    bool parksAskew = false;   // straight at the middle of a tight place
    bool parksTurned = false;  // the other way round than it asks for
    float misjudges = 0;       // metres that it drives on too far before it parks
    float hurry = 0.85f;       // of what the signs allow
    float cornering = 1.9f;    // metres per second squared to the side that it likes
    float braking = 2.5f;      // the same, before stops and bends
    float aside = 0;           // metres to the left of its lane, on streets: 4 is the opposite one, -4 the pavement
    float waits = 1000;        // seconds at most, before what happens on the way; 0: it sees nothing of that
    float lingers = 0;         // seconds at a place to stop at on the way
    bool tailgates = false;    // behind slower cars
    float late = 0;            // metres that it rolls on behind a line before it stands
    bool fumbles = false;      // sees a sixth of a second late, and hesitates before it drives on
    bool swingsOut = true;     // before left turns too, with a long car
    float gap = 0; // metres behind what it waits for, of which it knows only what can be seen. 0: it knows the zones
    // Metres to the left of its way, from one place of it to another: around something.
    struct Swerve
    {
        engine::Vector2 from, to;
        float left;
    };
    std::vector<Swerve> swerves;
    // How fast it drives at the very edge until a siren has passed, as the speedometer shows it; 0: it stands there.
    std::optional<float> atEdge;
    struct Rest // a place where it stands for a while
    {
        engine::Vector2 at;
        float seconds;
    };
    std::vector<Rest> rests;
    city::LanePlace via;     // a place on its way to the first goal
    std::vector<int> closed; // lanes that it doesn't take; goals that no other lane leads to are left out
    // Places that it drives to in a straight line, one after the other, before it looks for the right way.
    std::vector<engine::Vector2> shortcut;
    // A bay at the kerb, and how a car stands in it: it drives there, and not to the level's goals.
    std::optional<std::pair<engine::Vector3, engine::Quaternion>> bay;

    // From which a car comes down to another one over a distance.
    float SpeedBefore(float distance, float then = 0) const
    {
        const float velocity = then / ShownSpeed(1);
        return ShownSpeed(std::sqrt(velocity * velocity + 2 * braking * std::max(distance, 0.0f)));
    }
};
