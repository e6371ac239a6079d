// The way that the player has come, as far as his car was in a lane or at its edge. After a mistake or a wreck it is put back there.
#pragma once

#include "city/road_graph.h"

class VehicleControl;

class WayCome
{
public:
    void Follow(VehicleControl& car); // each frame
    // Where the car was last in a lane.
    Vector3 End() const;
    // On its lane, with room to drive on.
    static bool StandsWell(const Object& car);
    // So many metres before the place, a little farther back where a stop line would be next to the car. Clears the road from there
    // to here. False where there is no room to begin again.
    bool PutBack(VehicleControl& car, Vector3 before, float metres);
    // It stands there until a pedal is pressed.
    void SetDown(VehicleControl& car, const city::LanePlace& place);

private:
    std::vector<city::LanePlace> places;
    Vector3 lookedAt{0}; // for the next of them
    bool isHeld = false; // the car that was set down: it may stand on a hill
};
