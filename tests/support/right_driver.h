// Drives a car through the city as its teacher wants it: in its lane, not too fast, and with a stop wherever one is due.
#pragma once

#include "city/road_graph.h"
#include "engine/core/time.h"
#include "vehicle/drive/speed.h"
#include "vehicle/driving/vehicle_control.h"

#include <algorithm>

class RightDriver
{
public:
    RightDriver(VehicleControl& car, const city::RoadGraph& roads) : car(car), roads(roads) {}

    bool runsRedLights = false, ignoresSigns = false;
    float tooFast = 0; // by how much, on the speedometer

    void Follow(city::Route way, float end)
    {
        route = std::move(way);
        goal = end;
        at = 0;
    }

    // Pedals and steering for the next frame. False once it has arrived.
    bool Drive()
    {
        while (at + 1 < route.lanes.size() && (IsBeside(at + 1) || Distance() > Lane(at).line.Length() - 0.3f)) ++at;
        if (at + 1 == route.lanes.size() && Distance() > goal) return false;
        const float velocity = car.speed / ShownSpeed(1);
        const engine::Vector3 way = Ahead(4 + velocity * 0.5f) - car.Owner().Position();
        const float turn = engine::DeltaAngle(car.Owner().Angles().y, glm::degrees(std::atan2(way.x, way.z)));
        car.CarSteer(engine::Clamp(turn / 14, -1.0f, 1.0f));
        const float wanted = Wanted(velocity);
        car.CarAccelForward(engine::Clamp((wanted - velocity) / 2, 0.0f, 1.0f));
        car.CarAccelBack(
            velocity > wanted + 0.3f && velocity > 0.3f ? -engine::Clamp((velocity - wanted) / 2, 0.2f, 1.0f) : 0);
        car.CarHandBrake(wanted < 0.1f && velocity < 0.5f);
        Signal();
        return true;
    }

    int CurrentLane() const { return route.lanes[at]; }

private:
    const city::Lane& Lane(size_t i) const { return roads.lanes[route.lanes[i]]; }
    bool IsBeside(size_t i) const
    {
        const city::Lane& before = Lane(i - 1);
        return before.left == route.lanes[i] || before.right == route.lanes[i];
    }
    void Signal()
    {
        constexpr float Before = 25; // metres
        size_t next = at;
        if (Lane(at).junction == city::None && Lane(at).line.Length() - Distance() < Before)
            while (next + 1 < route.lanes.size() && Lane(next).junction == city::None) ++next;
        const city::Turn turn = Lane(next).turn;
        if (car.isLeftBlinkerOn != (turn == city::Turn::Left)) car.StartLeftBlinker(!car.isLeftBlinkerOn);
        if (car.isRightBlinkerOn != (turn == city::Turn::Right)) car.StartRightBlinker(!car.isRightBlinkerOn);
    }
    float Distance() const { return Lane(at).line.NearestTo(car.Owner().Position()).distance; }

    engine::Vector3 Ahead(float distance) const
    {
        size_t i = at;
        distance += Distance();
        while (i + 1 < route.lanes.size() && distance > Lane(i).line.Length())
        {
            distance -= Lane(i).line.Length();
            while (++i + 1 < route.lanes.size() && IsBeside(i + 1))
            {
            }
        }
        return Lane(i).line.At(distance);
    }

    // Metres per second.
    float Wanted(float velocity)
    {
        constexpr float Brake = 2.5f, Grip = 2.5f, Sight = 70, HalfCar = 2.6f; // metres, and per second squared
        float wanted = 100;
        auto atMost = [&](float speed, float in) {
            wanted = std::min(wanted, std::sqrt(speed * speed + 2 * Brake * std::max(in, 0.0f)));
        };
        // Bends.
        engine::Vector3 here = Ahead(0), next = Ahead(4);
        for (float in = 4; in < Sight; in += 4)
        {
            const engine::Vector3 after = Ahead(in + 4);
            const float turn = glm::radians(engine::Angle(next - here, after - next));
            if (turn > 0.01f) atMost(std::sqrt(Grip * 4 / turn), in - 4);
            here = next, next = after;
        }
        // Limits, and what stands at the ends of the lanes. It arrives slowly, as it can't know what comes next.
        float begin = -Distance();
        for (size_t i = at; i < route.lanes.size() && begin < Sight; ++i)
        {
            const city::Lane& lane = Lane(i);
            if (i > at && IsBeside(i)) continue;
            atMost((lane.speedLimit - 3 + tooFast) / ShownSpeed(1), begin - 5);
            size_t last = i;
            while (last + 1 < route.lanes.size() && IsBeside(last + 1)) ++last;
            const float line = begin + lane.stopLine - HalfCar;
            if (last + 1 < route.lanes.size() && line > -1)
                Obey(lane, Lane(last + 1), route.lanes[i], line, velocity, atMost);
            if (last + 1 == route.lanes.size()) atMost(2, begin + goal);
            begin += lane.line.Length();
        }
        return wanted;
    }

    template <class F>
    void Obey(const city::Lane& lane, const city::Lane& way, int number, float line, float velocity, F&& atMost)
    {
        if (lane.rule == city::Rule::Lights && !runsRedLights)
        {
            const city::Signal signal = roads.SignalAt(way.junction, way.signal, engine::time::Now());
            const bool canStop = line > velocity * velocity / 2 / 4;
            if (signal != city::Signal::Green && canStop) atMost(0, line - 0.5f);
        }
        if (ignoresSigns) return;
        if (lane.rule == city::Rule::Yield) atMost(17 / ShownSpeed(1), line - 3);
        if (lane.rule != city::Rule::Stop || stoppedAt == number) return;
        atMost(0, line - 0.5f);
        if (line < 3 && velocity < 0.2f) stoppedAt = number;
    }

    VehicleControl& car;
    const city::RoadGraph& roads;
    city::Route route;
    size_t at = 0; // in its lanes
    float goal = 0;
    int stoppedAt = city::None;
};
