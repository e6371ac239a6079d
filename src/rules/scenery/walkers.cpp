#include "rules/scenery/walkers.h"

#include "rules/player_car.h"

SCENE_FIELDS(PedestrianRoadSign, keepVertical)
SCENE_OPERATIONS(PedestrianRoadSign, StartPedestrian, StopPedestrin)
SCENE_FIELDS(PedestrianTrigger, myPedestrian)
SCENE_NEEDS(PedestrianTrigger, myPedestrian)
SCENE_FIELDS(OpensBehindPeople, people, line, opened)
SCENE_NEEDS(OpensBehindPeople, line)
SCENE_OPERATIONS(OpensBehindPeople, Open)
SCENE_FIELDS(BikeStopTrigger, myObject, myObjectAnime)
SCENE_NEEDS(BikeStopTrigger, myObject)

void PedestrianRoadSign::Walk(bool on)
{
    if (auto* animator = Get<Animator>()) animator->SetBool("walking", on);
    if (auto* mover = Get<MoveForward>()) mover->SetEnabled(on);
    if (auto* walker = Get<SmartPedestrian>()) walker->SetEnabled(on);
}

void PedestrianRoadSign::OnFrame()
{
    if (!keepVertical) return;
    const Vector3 angles = Owner().LocalAngles();
    Owner().SetLocalAngles({90, angles.y, angles.z});
}

void PedestrianRoadSign::OnTriggerEnter(Collider& other)
{
    if (other.Owner().HasTag("Stop")) StopPedestrin();
}

void PedestrianTrigger::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) && !other.Owner().HasTag("ai")) return;
    myPedestrian->StartPedestrian();
    Get<Collider>()->SetEnabled(false);
}

void OpensBehindPeople::OnFrame()
{
    const auto isOnRoad = [](const Ref<SmartPedestrian>& one) {
        return one && one->walker.ways && one->walker.IsOnRoad();
    };
    if (!isAsked || std::ranges::any_of(people, isOnRoad)) return;
    isAsked = false;
    line->SetActive(false);
    opened();
}

void BikeStopTrigger::Ride(const Collider& other, bool on)
{
    if (!IsPlayerCar(other)) return;
    if (myObject) myObject->SetEnabled(on);
    if (myObjectAnime) myObjectAnime->SetEnabled(on);
}
