#include "rules/zones/stop_line.h"

#include "rules/player_car.h"
#include "traffic/driving/city_drivers.h"

SCENE_FIELDS(StopLine, assembly, late, room)

bool LateStop::DrivesOn(const LocalisableText& late)
{
    constexpr float Creeps = 1; // metres, after he has stood
    constexpr float Still = 2;  // as the speedometer shows it
    constexpr float Enough = 5; // metres, for a siren to get past
    if (!car) return false;
    const float way = glm::dot(car->Owner().Position() - from, car->Owner().Forward()); // backing up is no driving on
    const bool makesWay = isAtJunction && CityDrivers::Get().HasSirenBehind(car->Owner());
    if (makesWay) // its tail stays on the line
        room = std::max(room, std::min(Enough, CityDrivers::FormOfPlayers(car->Owner()).length));
    if (hasStopped || car->speed > Still) return way > room;
    hasStopped = true;
    room = std::max(room, way + Creeps);
    if (!makesWay) judge::Warn(Notice::Of(late));
    return false;
}

void StopLine::OnStart()
{
    if (assembly) Get<KeepOut>()->broken.Add(this, [this] { assembly->SetActive(false); });
}

bool StopLine::Holds(VehicleControl& car)
{
    if (assembly && glm::dot(car.Owner().Forward(), Owner().Forward()) < 0) return true;
    if (!LateStop::MayBe(car)) return false;
    StartRoutine(SeeWhetherItStops(car));
    return true;
}

void StopLine::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other)) StopRoutines(); // he has backed up
}

// Ends with the zone, as the way is open.
Routine StopLine::SeeWhetherItStops(Ref<VehicleControl> car)
{
    LateStop stop(*car, room, assembly); // others may be before rails
    while (!stop.DrivesOn(late))
    {
        if (!car || (assembly && stop.HasStopped())) break;
        co_await NextFrame();
    }
    if (assembly && stop.HasStopped())
        assembly->SetActive(false);
    else if (car)
        Get<KeepOut>()->Judge();
}
