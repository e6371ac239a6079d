// People and bicycles that set off or wait because the player's car is there. None of them judges it.
#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "traffic/people/move_forward.h"
#include "traffic/people/smart_pedestrian.h"

// Walks on once released, until a collider tagged "Stop". The animator has the parameter "walking".
class PedestrianRoadSign : public Component
{
    COMPONENT(PedestrianRoadSign)

public:
    bool keepVertical = false; // a figure whose model lies on its back

    void StartPedestrian() { Walk(true); }
    void StopPedestrin() { Walk(false); }

private:
    void OnStart() override { StopPedestrin(); }
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
    void Walk(bool on);
};

// Releases such a person, once, for the player's car or another one.
class PedestrianTrigger : public Component
{
    COMPONENT(PedestrianTrigger)

public:
    Ref<PedestrianRoadSign> myPedestrian;

private:
    void OnTriggerEnter(Collider& other) override;
};

// On a situation whose people cross in their own time: opens the way once all of them are over. Whoever has come to rest among
// them is told to back up, until he does.
class OpensBehindPeople : public Component
{
    COMPONENT(OpensBehindPeople)

public:
    std::vector<Ref<SmartPedestrian>> people; // their ways begin with the one over the road
    Ref<Object> line;
    Event<> opened;

private:
    void OnFrame() override;
    void TellToBackUp();
    bool IsInTheWay(const Object& car) const;
    float stands = 0; // seconds for which the car has stood there, or since that was told
};

// On whoever crosses in a situation, and on what rolls across: goes around the bonnet of a car that has stopped a little late.
class GoesAroundCar : public Component
{
    COMPONENT(GoesAroundCar)

private:
    void OnLateFrame() override;
    float Detour(const Object& car) const; // metres ahead of it

    Vector3 own{0}, shown{0}; // places below its parent: that of the story, and the one where it is
    float aside = 0;          // metres between them
};

// A bicycle waits while the car is in this zone.
class BikeStopTrigger : public Component
{
    COMPONENT(BikeStopTrigger)

public:
    Ref<MoveForward> myObject;
    Ref<Animator> myObjectAnime; // may be none

private:
    void OnTriggerStay(Collider& other) override { Ride(other, false); }
    void OnTriggerExit(Collider& other) override { Ride(other, true); }
    void Ride(const Collider& other, bool on);
};
