// Parks as a learner does, with the player's keys: turns the wheel until the car points where a bend leads into the middle of
// the place. The same rule takes it in forwards, backwards and, in two bends, to the kerb. A car that stands askew drives out a little
// and comes in again.
#pragma once

#include "city/road_graph.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "rules/goals/main_parker.h"
#include "vehicle/driving/vehicle_control.h"

class Parking
{
public:
    // For a goal of the level, beside that place of a lane or in a car park there.
    Parking(VehicleControl& car, MainParker& goal, engine::Vector2 lane, engine::Vector2 street, bool turned)
        : car(car),
          ahead(city::Flat(goal.Owner().Right())),
          toAxle(-car.wheels[2].startPos.z),
          radius(2.5f * (toAxle + car.wheels[0].startPos.z))
    {
        engine::Object& spot = goal.Owner();
        const engine::Vector2 middle = city::Flat(spot.Position());
        const bool isAtKerb = glm::distance(middle, lane) < 6;
        const bool backsIn = isAtKerb || goal.reverseDirection;
        if (turned && !isAtKerb) ahead = -ahead;
        now = gear = backsIn == turned ? 1 : -1;
        if (!isAtKerb) content = 0.4f;
        constexpr float Aisle = 10; // metres: a coach would come to its end
        if (gear < 0 && !isAtKerb && radius < Aisle) passes = true, now = 1;
        axle = middle - ahead * toAxle;
        if (isAtKerb) axle -= ahead * 1.0f, out = 2; // there is a car in front
        if (isAtKerb)
            corners = {lane + street * (glm::dot(middle - lane, street) - gear * 1.3f * radius)};
        else if (spot.Root().name.starts_with("MultiStorey"))
        {
            for (const engine::Vector2& corner : UpTheRamps)
                corners.push_back(city::Flat(spot.Parent()->ToWorld({corner.x, 0, corner.y})));
            corners.push_back(city::Flat(spot.Parent()->ToWorld({0.5f, 0, -0.5f - radius + toAxle})));
        }
        else
        {
            const float swing = gear > 0 ? 8.8f : 7.8f; // metres from the middle of the place
            const engine::Vector2 aisle = middle - ahead * (gear * swing);
            engine::Vector2 along = {ahead.y, -ahead.x};
            if (glm::dot(along, middle - lane) < 0) along = -along;
            corners = {aisle + along * glm::dot(lane - aisle, along), aisle - along * (gear * radius - toAxle)};
        }
    }

    std::vector<engine::Vector2> corners; // of the way from the lane to where it begins to park

    // One frame of it.
    void Drive()
    {
        const engine::Vector2 nose = city::Flat(car.Owner().Forward());
        const engine::Vector2 away = city::Flat(car.Owner().Position()) - nose * toAxle - axle;
        const float beside = away.x * ahead.y - away.y * ahead.x; // metres to the right of the middle
        const float left = -gear * glm::dot(away, ahead);         // metres, until it is in
        const float askew = engine::DeltaAngle(DegreesOf(ahead), DegreesOf(nose));
        if (passes && std::abs(beside) > radius) passes = false, ChangeGear(); // from nearer its bend wouldn't fit
        if (passes) return GoStraight(), Roll();
        const bool isStraight = std::abs(beside) < 0.4f && std::abs(askew) < 8;
        if (now == gear && left < 0.3f) isStraight ? void(now = 0) : ChangeGear();
        constexpr float Farther = 1.5f, Farthest = 7; // metres
        if (now != gear && left > out) ChangeGear(), out = std::min(out + Farther, Farthest);
        if (now == 0) return Rest();
        // From beside the place it takes two bends to it: the car rolls straight on until there is just room for them.
        const float half = radius - std::abs(beside) / 2, bends = 2 * std::sqrt(radius * radius - half * half);
        const bool isEarly = left > bends && std::abs(askew) < 8;
        const bool isThere = std::abs(beside) < content; // else it would end askew
        const float bend =
            isEarly || isThere ? 0 : glm::degrees(std::acos(engine::Clamp01(1 - std::abs(beside) / radius)));
        const float turn = -std::copysign(bend, beside) - now * askew;
        engine::input::SendKey("Right", turn > 2);
        engine::input::SendKey("Left", turn < -2);
        Roll();
    }

private:
    // x and z in Buildings/CarPark, from the street to its last free place.
    static constexpr engine::Vector2 UpTheRamps[] = {{-12.2f, 34}, {-12.2f, -18.5f}, {2.8f, -18.5f}, {3.2f, 15},
                                                     {-12.2f, 15}, {-12.2f, -18.5f}, {0.5f, -18.5f}};

    static constexpr float LetsGo = 0.5f; // seconds between two presses on the brake
    static constexpr float Slow = 1.5f;   // metres per second

    static float DegreesOf(engine::Vector2 way) { return glm::degrees(std::atan2(way.x, way.y)); }

    // Metres per second forwards.
    float Velocity() const { return glm::dot(car.myRigidbody->Velocity(), car.Owner().Forward()); }

    // To go back it lets go of the brake once it stands, and presses it again.
    void Roll()
    {
        const float velocity = Velocity();
        rests = now < 0 && velocity > 0.3f ? 0 : rests + engine::time::Delta();
        stands = now < 0 && std::abs(velocity) < 0.1f ? stands + engine::time::Delta() : 0;
        if (stands > 2 * LetsGo) rests = stands = 0.01f; // it was too fast, and the car has left its reverse gear
        const bool isSlow = now * velocity<Slow, isFast = now * velocity> Slow + 0.5f;
        engine::input::SendKey("Up", now > 0 ? isSlow : isFast);
        engine::input::SendKey("Down", now > 0 ? isFast : rests == 0 || (rests > LetsGo && isSlow));
    }
    static void GoStraight()
    {
        for (const char* key : {"Left", "Right"}) engine::input::SendKey(key, false);
    }
    void Rest()
    {
        GoStraight();
        engine::input::SendKey("Up", Velocity() < -0.2f);
        engine::input::SendKey("Down", Velocity() > 0.2f);
    }
    void ChangeGear()
    {
        now = -now;
        rests = 0;
    }

    VehicleControl& car;
    engine::Vector2 axle{0}, ahead; // of the car that stands there
    float toAxle, radius;           // metres: from the car's middle to the rear axle, and of its way
    float gear, now;                // 1 forwards, -1 backwards, 0 at rest
    bool passes = false;            // drives past the place, to back into it
    float content = 0;              // metres to the side that it leaves as they are: between two cars there is room
    float out = 4;                  // metres that it drives out to come in again
    float rests = 0, stands = 0;    // seconds
};
