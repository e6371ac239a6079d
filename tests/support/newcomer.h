// A driver that has never seen the game, at the keyboard: sees a quarter of a second late, steers by holding an arrow until
// the car points to where the lane is a second later, and slows down before a bend when told to.
#pragma once

#include "engine/input/input.h"
#include "engine/physics/wheel_collider.h"
#include "vehicle/drive/speed.h"
#include "vehicle/driving/vehicle_control.h"

#include <deque>

class Newcomer
{
public:
    struct Point // of the lane
    {
        engine::Vector2 place; // x and z
        float speed;           // as the speedometer shows it
    };

    Newcomer(VehicleControl& car, std::vector<Point> way) : car(car), way(std::move(way)) {}
    ~Newcomer()
    {
        for (const char* key : {"Left", "Right", "Up", "Down"}) engine::input::SendKey(key, false);
    }

    float most = 1000;    // a speed that somebody beside it asks for
    float nearest = 4.2f; // metres ahead that it looks at least
    float right = 0;      // metres that it keeps to the right of its way
    size_t delay = 12;    // frames until it sees something; 2 at least

    // One frame of driving; false once the way is over.
    bool Drive()
    {
        const engine::Vector3 at = car.Owner().Position();
        seen.push_back({{at.x, at.z}, engine::DeltaAngle(0, car.Owner().Angles().y), car.speed});
        if (seen.size() < delay) return true;
        // Everybody makes up for their own slowness by seeing where things go.
        Sight now = seen.front();
        const Sight then = seen[1];
        seen.pop_front();
        now.heading += engine::DeltaAngle(now.heading, then.heading) * delay;
        now.place += (then.place - now.place) * float(delay);

        const float ahead = std::max(nearest, now.speed / 2.7f * Foresight);
        while (next + 1 < way.size() && glm::distance(now.place, way[next].place) < ahead) ++next;
        const engine::Vector2 to = Place(next) - now.place;
        if (next + 1 == way.size() && glm::length(to) < ahead) return false;

        const float off = engine::DeltaAngle(now.heading, glm::degrees(std::atan2(to.x, to.y)));
        if (steers == 0 && std::abs(off) > Notices) steers = off > 0 ? 1 : -1;
        if (steers != 0 && off * steers < Content) steers = 0;
        const float wanted = std::min(way[next].speed, most);
        engine::input::SendKey("Right", steers > 0);
        engine::input::SendKey("Left", steers < 0);
        engine::input::SendKey("Up", now.speed < wanted);
        engine::input::SendKey("Down", !car.Backward && now.speed > wanted + std::min(2.0f, wanted / 8 + 0.3f));
        return true;
    }

    // Of a point that it drives to.
    engine::Vector2 Place(size_t point) const
    {
        if (right == 0 || point == 0) return way[point].place;
        const engine::Vector2 ahead = glm::normalize(way[point].place - way[point - 1].place);
        return way[point].place + engine::Vector2(ahead.y, -ahead.x) * right;
    }

    // Whether a wheel stands higher than the road.
    bool IsOnKerb() const
    {
        engine::WheelHit hit;
        return std::ranges::any_of(
            car.wheels, [&](const auto& wheel) { return wheel.collider->GetGroundHit(hit) && hit.point.y > 0.05f; });
    }

private:
    static constexpr size_t Delay = 12;              // frames
    static constexpr float Foresight = 0.8f;         // seconds
    static constexpr float Notices = 4, Content = 1; // degrees

    struct Sight
    {
        engine::Vector2 place;
        float heading, speed;
    };

    VehicleControl& car;
    std::vector<Point> way;
    std::deque<Sight> seen;
    size_t next = 0;
    int steers = 0;
};
