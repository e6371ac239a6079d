#include "rules/scenery/walkers.h"

#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "rules/zones/stop_line.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/controls/way_back.h"

SCENE_FIELDS(PedestrianRoadSign, keepVertical)
SCENE_OPERATIONS(PedestrianRoadSign, StartPedestrian, StopPedestrin)
SCENE_FIELDS(PedestrianTrigger, myPedestrian)
SCENE_NEEDS(PedestrianTrigger, myPedestrian)
SCENE_FIELDS(OpensBehindPeople, people, line, opened)
SCENE_NEEDS(OpensBehindPeople, line)
SCENE_FIELDS(GoesAroundCar)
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
    if (people.empty()) return;
    const auto isOver = [](const Ref<SmartPedestrian>& one) {
        if (!one || one->IsHit()) return true;
        const traffic::Walker& walker = one->walker;
        return walker.ways && (!walker.Way().IsOverRoad() || walker.at > walker.Kerbs().second);
    };
    std::erase_if(people, isOver);
    for (const auto& one : people)
        one->walker.waited = 0; // else they'd turn round before a car that stands in their way
    if (!people.empty()) return TellToBackUp();
    line->SetActive(false);
    opened();
}

void OpensBehindPeople::TellToBackUp()
{
    constexpr float Still = 2;            // as the speedometer shows it
    constexpr float Reads = 2, Again = 8; // seconds: what he did wrong; until he is told once more
    const Object* car = PlayerCar();
    if (!car || LevelController::Instance()->myCar->speed > Still || !IsInTheWay(*car))
        stands = 0;
    else if ((stands += time::Delta()) > Reads)
    {
        stands = Reads - Again;
        const Notice notice = WithWayBack(LocalisableText::CreateLocalised("Rules.People.Broken"));
        judge::Instruct(Mood::Stern, notice.While(this, [this] { return PlayerCar() && IsInTheWay(*PlayerCar()); }));
    }
}

// With its bonnet alone it leaves them room; and some may be past it already.
bool OpensBehindPeople::IsInTheWay(const Object& car) const
{
    const auto* zone = line->IsActive() ? line->Get<Collider>() : nullptr;
    const auto comesTowards = [&](const Ref<SmartPedestrian>& one) {
        const traffic::Walker& walker = one->walker;
        return walker.ways && glm::dot(walker.Way().line.WayAt(0), car.Position() - walker.position) > 0;
    };
    if (!zone || std::ranges::none_of(people, comesTowards)) return false;
    const Bounds box = zone->WorldBounds();
    return std::ranges::any_of(std::array{-1.5f, 0.0f, 1.5f}, [&](float along) {
        const Vector3 from = glm::abs(car.ToWorld({0, 0.5f, along}) - box.center);
        return from.x < box.extents.x && from.z < box.extents.z;
    });
}

// The story tells the place in some frames only.
void GoesAroundCar::OnLateFrame()
{
    constexpr float Pace = 3; // metres per second
    Object& self = Owner();
    if (self.LocalPosition() != shown) own = self.LocalPosition();
    const Object* car = PlayerCar();
    if (!car) return;
    if (aside > 0) self.SetLocalPosition(own);
    aside = MoveToward(aside, Detour(*car), Pace * time::Delta());
    if (aside > 0) self.SetPosition(self.Position() + Normalized(car->Forward() * Vector3(1, 0, 1)) * aside);
    shown = self.LocalPosition();
}

float GoesAroundCar::Detour(const Object& car) const
{
    constexpr float Near = 12, Apart = 0.6f, Swing = 2.5f; // metres; the last is how far beside the car it begins
    const Vector3 from = car.ToLocal(Owner().Position());
    if (from.z < 0 || glm::length(from) > Near || LevelController::Instance()->myCar->speed > LateStop::Slow) return 0;
    const traffic::CarForm form = CityDrivers::FormOfPlayers(car);
    const float needed = form.length / 2 + Apart - from.z, beside = std::abs(from.x) - form.width / 2 - Apart;
    return std::max(needed, 0.0f) * Clamp01(1 - beside / Swing);
}

void BikeStopTrigger::Ride(const Collider& other, bool on)
{
    if (!IsPlayerCar(other)) return;
    if (myObject) myObject->SetEnabled(on);
    if (myObjectAnime) myObjectAnime->SetEnabled(on);
}
