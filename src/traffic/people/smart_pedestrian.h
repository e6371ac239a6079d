// A person who walks through the town, moved by the Crowd; see walking.h for how.
//
// Beside a WaypointsContainer the way is its round:
//
//     { "name": "Family", "children": [
//         { "name": "Way", "components": [{"type": "WaypointsContainer", "overRoads": [0]}], "children": [ … ] },
//         { "template": "People/Anna", "components": [{"type": "SmartPedestrian"}] } ] }
//
// Hitting a person loses the drive; the person gets up again and walks on once the player's car has gone.
#pragma once

#include "engine/animation/animator.h"
#include "engine/core/runtime.h"
#include "engine/physics/collider.h"
#include "traffic/people/walking.h"
#include "traffic/waypoints_container.h"

class Person;

class SmartPedestrian : public Component
{
    COMPONENT(SmartPedestrian)

public:
    Ref<WaypointsContainer> waypointsContainer; // none: the last one beside it
    int currentWaypoint = 0;                    // the first goal
    bool isTrain = false;                       // shown at any distance

    traffic::Walker walker;

    // Where the scene has switched it off, the person waits until then.
    void SetOff() { SetEnabled(true); }
    bool IsHit() const { return IsCreated() && !Owner().IsSwitchedOn(); }
    // Onto the way again, where it began.
    void ComeBack();

private:
    friend class Crowd;
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void Show(bool on);
    void Follow(float distance, bool canBeHit); // lets the figure do what the walker does

    Ref<Animator> anim;
    Ref<Person> person;
    Ref<Collider> body;
    float scale = 1;
    bool isShown = true, isSolid = true;
    traffic::Walker::Doing shown = traffic::Walker::Doing::Walks;
    bool isWalking = false;
    float gone = 0;      // seconds since the person was hit
    float passes = 0;    // seconds until the last one is passed
    float untilFelt = 0; // seconds until the next look for things in the way
};

// Moves all of them in one pass, before the frame hooks.
class Crowd : public System
{
public:
    static Crowd& Get() { return Runtime::Get().GetSystem<Crowd>(); }
    const std::vector<SmartPedestrian*>& People() const { return people; }

    static constexpr float Sight = 100; // metres from the CityDrivers' focus in which people are seen

private:
    friend class SmartPedestrian;
    void OnFrameHooks() override;
    void Feel(SmartPedestrian& one) const;
    void KeepOffPosts(traffic::Walker& walker) const;
    void AddPassengers(float delta);

    std::vector<SmartPedestrian*> people;
    std::vector<traffic::Walker> passengers; // who get into a car or out of it, and go their own way
    traffic::Walking walking;
};
