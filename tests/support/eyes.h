// What somebody at the wheel sees of what happens on the way: all that stands there, moves or shines. It knows nothing of its zones.
//
//     eyes.Look();
//     if (eyes.WhoIsAt(place, ahead)) Brake();
#pragma once

#include "city/road_graph.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/model_shape.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/characters/person.h"

#include <algorithm>
#include <optional>
#include <vector>

class Eyes
{
public:
    static constexpr float Room = 0.4f;  // metres that it needs beside its car
    static constexpr float Tight = 0.2f; // the same, past people who stand there and let it go
    float room = 1.3f;                   // to each side of its way
    mutable std::string waitsFor;        // the last that was in its way
    mutable float away = 0;              // metres on from the place that was asked for to there

    explicit Eyes(engine::Object& situation) : situation(situation) {}

    // Once each frame.
    void Look()
    {
        std::vector<Thing> now;
        lamps.clear();
        for (const auto* person : situation->GetAllInChildren<Person>())
            Notice(now, person->Owner(), {{0, 0.8f, 0}, {0.3f, 0.8f, 0.3f}});
        for (const auto* mesh : situation->GetAllInChildren<engine::MeshRenderer>())
        {
            if (mesh->Owner().name == "Red") lamps.push_back(Flatten(mesh->Owner().Position()));
            const bool isLimb = mesh->Owner().GetInParents<Person>();
            if (const auto* shape = mesh->Shape(); shape && mesh->IsEnabled() && !isLimb)
                Notice(now, mesh->Owner(), shape->bounds);
        }
        things = std::move(now);
    }

    // Something has begun to move there, or to shine.
    bool IsAstir() const { return engine::time::Now() - astir < 3; }

    // How fast a car that is at a place, or will be soon, drives on ahead; none where it is free.
    std::optional<float> WhoIsAt(engine::Vector2 place, engine::Vector2 ahead) const
    {
        for (const engine::Vector2& lamp : lamps)
            if (const float behind = glm::dot(place - lamp, ahead); behind > 0 && behind < 12)
                return waitsFor = "a red lamp", away = room, 0;
        for (const Thing& thing : things)
            if (IsAt(thing, place, ahead))
                return waitsFor = thing.object->Path(), glm::dot(Flatten(thing.velocity), ahead);
        return {};
    }

private:
    static constexpr float Flat = 0.1f, Overhead = 1.6f; // metres: rails and puddles are low, wires high
    static constexpr float Soon = 6, Step = 0.3f;        // seconds
    static constexpr float PullsOut = 1.2f;              // metres per second, of a car that signals at the kerb

    struct Thing
    {
        const engine::Object* object;
        engine::Bounds box;
        engine::Matrix4 matrix;
        engine::Vector3 place, middle;
        engine::Vector3 velocity{0};
        double blinked = -10;
    };
    static engine::Vector2 Flatten(engine::Vector3 place) { return {place.x, place.z}; }

    void Notice(std::vector<Thing>& now, const engine::Object& object, const engine::Bounds& box)
    {
        const engine::Bounds there = engine::Transformed(box, object.WorldMatrix());
        Thing thing{&object, box, object.WorldMatrix(), object.Position(), there.center};
        const auto old = std::ranges::find(things, &object, &Thing::object);
        if (old == things.end() && IsHidden(there)) return;
        const float road = RoadAt(there.center);
        if (there.Max().y < road + Flat || there.Min().y > road + Overhead) return;
        if (old == things.end())
            astir = engine::time::Now();
        else if (engine::time::Delta() > 0)
        {
            const engine::Vector3 moved = (there.center - old->middle) / engine::time::Delta();
            if (glm::length(moved) > 0.3f) astir = engine::time::Now();
            thing.velocity = engine::Lerp(old->velocity, moved, 0.2f);
            thing.blinked = old->blinked;
        }
        const engine::Object* blinker = const_cast<engine::Object&>(object).Find("Parts/Left");
        if (blinker && blinker->IsActive()) thing.blinked = engine::time::Now();
        now.push_back(thing);
    }

    // On hills it is higher there than where the situation stands.
    float RoadAt(engine::Vector3 place) const
    {
        const city::RoadGraph* roads = city::RoadGraph::Current();
        const city::LanePlace lane = roads ? roads->NearestLane(place, engine::Vector3(0), 15) : city::LanePlace();
        return lane ? roads->PositionOf(lane).y : situation->Position().y;
    }

    // Behind a house: neither its middle nor its nearest corner shows.
    bool IsHidden(const engine::Bounds& box) const
    {
        const engine::Camera* camera = engine::Camera::Main();
        if (!camera) return false;
        const engine::Vector3 eye = camera->Owner().Position();
        const auto isHidden = [&](engine::Vector3 place) {
            const engine::Vector3 to = place - eye;
            const auto hit = engine::physics::Raycast({eye, glm::normalize(to)}, glm::length(to) - 0.5f);
            return hit && !hit->collider->Owner().IsChildOf(*situation);
        };
        return isHidden(box.center) && isHidden(glm::clamp(eye, box.Min(), box.Max()) + engine::Up * box.extents.y);
    }

    bool IsAt(const Thing& thing, engine::Vector2 place, engine::Vector2 ahead) const
    {
        engine::Vector3 velocity = thing.velocity;
        const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
        const bool isBus = situation->Find("Others/Bus"); // which goes first, whoever did before
        const bool letsGo =
            !isBus && drivers && drivers->Player() && drivers->Player()->hasTurn > 0 && glm::length(velocity) < 0.3f;
        if (engine::time::Now() - thing.blinked < 1 && !letsGo)
            velocity -= glm::normalize(engine::Vector3(thing.matrix[0])) * PullsOut;
        const float speed = glm::length(velocity),
                    size = glm::length(thing.box.center) + glm::length(thing.box.extents);
        if (glm::distance(place, Flatten(thing.place)) > size + speed * Soon + room) return false;
        const engine::Matrix4 back = glm::inverse(thing.matrix);
        const float step = std::min(Step, room / std::max(speed, 0.1f)); // rocks are fast
        for (float time = 0; time <= (speed < 0.3f ? 0 : Soon); time += step)
        {
            const engine::Vector3 point(place.x - velocity.x * time, thing.place.y, place.y - velocity.z * time);
            const engine::Vector3 local(back * engine::Vector4(point, 1));
            const engine::Vector3 nearest(thing.matrix *
                                          engine::Vector4(glm::clamp(local, thing.box.Min(), thing.box.Max()), 1));
            if (glm::distance(Flatten(nearest), Flatten(point)) < room)
                return away = std::max(glm::dot(Flatten(nearest - point), ahead), 0.0f), true;
        }
        return false;
    }

    engine::Ref<engine::Object> situation;
    std::vector<Thing> things;          // in the order of the scene, so that each run of a drive is the same
    std::vector<engine::Vector2> lamps; // red ones
    double astir = -10;
};
