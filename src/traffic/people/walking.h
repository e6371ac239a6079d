// How people on foot get along. One pass moves all of them, without objects: they keep to the right, make room for each other,
// wait at kerbs and lights, look before they cross, and jump back from the player's car.
#pragma once

#include "traffic/people/walker.h"

#include <functional>
#include <optional>

namespace traffic
{

class Walking
{
public:
    std::vector<Walker*> walkers; // in any order; those without ways are moved from outside

    struct Car
    {
        Vector3 position, velocity;
        float turn = 0;                  // radians per second, to the right
        Vector3 ahead{0, 0, 1};          // where it faces, level
        float front = 2.3f, side = 0.9f; // metres from its middle
    };
    std::optional<Car> player; // other drivers look out themselves

    std::function<bool(Vector3)> isClosed; // to people on foot, for a while; none: nothing is

    void Step(float seconds, double now); // now: the time by which the lights change

    // The player drives towards the walker, and had time to see it: no other touch is the driver's fault.
    bool IsRunOver(const Walker& one) const;

    static constexpr float Look = 1.4f;                                   // seconds, as the movements have them
    static constexpr float Crouch = 0.2f, Flight = 0.36f, Landing = 0.8f; // of a jump back

private:
    void Step(size_t place);
    void Cross(Walker& one) const;
    void TellDrivers(const Walker& one) const;          // that it is on the crossing, or waits for them
    bool IsGreen(const Walker& one, float later) const; // also where no lights are
    bool IsCarsTurn(const Walker& one) const;
    bool IsFree(const Walker& one, float kerb, float farKerb) const;
    bool IsPlayerComing(const Walker& one, float kerb, float farKerb, float seconds) const;
    bool Flees(Walker& one) const;
    bool LetsCarPass(Walker& one) const;
    bool WaitsAtBarrier(Walker& one) const;
    float RoomToCar(const Walker& one, Vector3 velocity) const;
    void Jump(Walker& one) const;
    void Move(Walker& one, size_t place) const;
    bool IsDrivenTowards(const Walker& one) const;
    void KeepOffCar(Walker& one) const;

    struct Room
    {
        float speed;      // what those ahead allow
        float right = 0;  // metres to the side that would lead past them
        Vector3 shove{0}; // away from others who stand too close
    };
    Room RoomFor(const Walker& one, size_t place, float speed) const;

    float delta = 0;
    double now = 0;
};

}
