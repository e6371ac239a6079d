#include "freedrive/places/parking_spot.h"

#include "city/city.h"
#include "core/state/neighbours.h"
#include "engine/core/log.h"
#include "engine/core/palette.h"
#include "engine/core/random.h"
#include "engine/core/runtime.h"
#include "engine/physics/physics.h"
#include "freedrive/free_drive_character_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "rules/player_car.h"

#include <map>

SCENE_FIELDS(ParkingPoint, PointName, PointIndex, PointType, ThisPoint)
SCENE_FIELDS(ParkingSpot, carSpawnPoint, Renderer, RenderView, HailingStartPoint, HailingEndPoint, ObjectVisible,
             CharacterPoint, ParkingPoint, DropPointList)
SCENE_NEEDS(ParkingSpot, carSpawnPoint, Renderer, RenderView, HailingStartPoint, HailingEndPoint, ObjectVisible,
            CharacterPoint)

using KRVGameConstants::neighbours;

namespace
{

// Which entry of a list it was last, by the spot: as long as the game runs.
using Turns = std::map<std::string, int>;
Turns DropPointIndex, CharacterIndex;
BEFORE_FIRST_SCENE([] {
    DropPointIndex.clear();
    CharacterIndex.clear();
})

template <class T>
const T& TakeTurn(const std::vector<T>& list, Turns& turns, const ParkingPoint& spot, bool next)
{
    const int count = static_cast<int>(list.size());
    const auto [turn, isFirst] =
        turns.try_emplace(fmt::format("{}{:02}", EnumName(spot.PointName), spot.PointIndex), random::Int(0, count - 1));
    if (!isFirst && next) ++turn->second;
    return list[turn->second %= count];
}

}

void ParkingSpot::OnCreate()
{
    constexpr float Room = 11; // metres: half of a lay-by, and what it takes to turn in past the next parked car
    city::City::MakeRoom(Owner().Position(), Room);
    ParkingPoint.ThisPoint = Owner();
}

void ParkingSpot::OnStart()
{
    ObjectVisible->OnObjectVisible.Add(this, &ParkingSpot::OnObjectBecameVisible);
    ObjectVisible->OnObjectInVisible.Add(this, &ParkingSpot::OnObjectBecameInvisible);
    ClearPavement();
}

// No bench or hydrant stands in the way of passengers.
void ParkingSpot::ClearPavement() const
{
    constexpr float Room = 1.6f, Low = 1.5f, Small = 2.4f; // metres; the last one from corner to corner
    const auto near = physics::OverlapSphere(CharacterPoint->EntryPoint(), Room, {}, physics::Triggers::Ignored);
    for (Collider* thing : near)
    {
        const Vector3 size = thing->WorldBounds().extents * 2.0f;
        const bool isFurniture = CastTo<BoxCollider>(thing) && !thing->Body() && size.y < Low;
        if (isFurniture && glm::length(size) < Small) Destroy(&thing->Owner());
    }
}

// ---- What marks it

void ParkingSpot::OnFrame()
{
    constexpr float Near = 50; // metres
    const Object* car = PlayerCar();
    if (!car) return;
    const bool isNear = glm::distance(car->Position(), Owner().Position()) < Near;
    constexpr float Leaves = 12; // metres
    isRefused = isRefused && glm::distance(car->Position(), Owner().Position()) < Leaves;
    isNear && !isRefused && !DropPoint::last ? ShowView() : HideViewDistance();
    // On the large map the player chooses among all passengers.
    ShowOnMap((isNear || MiniMapVariables::isFullScreen) && !DropPoint::last && !neighbours.IsMissionActive());
}

void ParkingSpot::ShowOnMap(bool on)
{
    const auto map = MinimapUIHandler::Instance();
    if (on && !passenger_point && map && map->passengerPoint)
        passenger_point = Instantiate(*map->passengerPoint, Owner().Position(), Vector3(0));
    if (passenger_point) passenger_point->SetActive(on);
}

void ParkingSpot::ShowView()
{
    if (neighbours.IsMissionActive()) return;
    Renderer->SetActive(true);
    if (std::exchange(hasComeIntoView, false)) BringSomebody();
}

void ParkingSpot::HideViewDistance()
{
    if (!neighbours.IsMissionActive()) HideView();
}

void ParkingSpot::ShowStartView() { Mark("yellow", true); }

void ParkingSpot::ShowEndView() { Mark("green", false); }

void ParkingSpot::Mark(const char* color, bool isStart)
{
    RenderView->color = *palette::Parse(fmt::format("{}/45", color));
    RenderView->strokeColor = *palette::Parse(color);
    HailingStartPoint->SetActive(isStart);
    HailingEndPoint->SetActive(!isStart);
    Get<MainParkerPoint>()->ReSet();
    Renderer->SetActive(true);
}

void ParkingSpot::Refuse()
{
    isRefused = true;
    HideView();
}

void ParkingSpot::Refresh()
{
    AttachedCharacter = nullptr;
    AttachedDropPoint = nullptr;
    ShowStartView();
}

// ---- The passenger who waits there

// Not during a ride, but after it: the spot may have been in view all the time.
void ParkingSpot::OnObjectBecameVisible()
{
    StopRoutines();
    CharacterPoint->ToggleCharacterCollider(!neighbours.IsMissionActive());
    hasComeIntoView = true;
}

void ParkingSpot::BringSomebody()
{
    CharacterPoint->ToggleCharacterCollider(true);
    if (AttachedCharacter) return AttachedCharacter->Show();
    AttachedDropPoint = GetDropPoint(true);
    AttachedCharacter = GetAttachedCharcter(true);
    Get<MainParkerPoint>()->ReSet(); // the car may have been here first
}

void ParkingSpot::OnObjectBecameInvisible()
{
    if (IsRunning()) StartRoutine(ReSetTarget());
}

Routine ParkingSpot::ReSetTarget()
{
    co_await Seconds(30);
    if (neighbours.IsMissionActive()) co_return;
    const auto passengers = FreeDriveCharacterManager::Instance();
    if (AttachedCharacter && passengers) passengers->FreeCharcter(*AttachedCharacter);
    AttachedCharacter = nullptr;
    AttachedDropPoint = nullptr;
}

Ref<ParkingSpot> ParkingSpot::GetDropPoint(bool next) const
{
    if (ParkingPoint.PointType == PointType::EntryOnly)
        log::Error("Programmer Pls Check! Entery Only Point: {}", Owner().Path());
    else if (DropPointList.empty())
        log::Error("Programmer Pls Check! No Drop Points Added: {}", Owner().Path());
    else
        return TakeTurn(DropPointList, DropPointIndex, ParkingPoint, next);
    return nullptr;
}

Ref<MainCharacter> ParkingSpot::GetAttachedCharcter(bool next) const
{
    const auto passengers = FreeDriveCharacterManager::Instance();
    if (!passengers || passengers->AllCharctersList.empty())
    {
        log::Error("Programmer Pls Check! No Charcters  Added: {}", Owner().Path());
        return nullptr;
    }
    const CharacterName name =
        TakeTurn(passengers->AllCharctersList, CharacterIndex, ParkingPoint, next)->CharacterData.CharacterName;
    if (name == CharacterName::None)
    {
        log::Error("Programmer Pls Check! Charcter name is null: {}", Owner().Path());
        return nullptr;
    }
    CharacterPoint->ParkType = ParkingType::ENTER;
    const auto passenger = passengers->PopFromFreePool(name);
    if (passenger) passenger->Init(CharacterPoint->EntryPoint());
    return passenger;
}

// ---- The car has stopped here

void ParkingSpot::CarParked()
{
    const auto passengers = FreeDriveCharacterManager::Instance();
    const Object* car = PlayerCar();
    if (!passengers || !car) return;
    const bool isStraight = glm::dot(-Owner().Right(), car->Forward()) > 0;
    const ParkedBehaviour behaviour{CharacterPoint->EntryExitSide,
                                    isStraight ? ParkedDirection::Stright : ParkedDirection::Opposite};
    if (neighbours.IsMissionActive())
    {
        if (DropPoint::last != this) return;
        HideView();
        passengers->SetDropBehaviour(behaviour);
        ParkingSpotExitTrigger({ParkingPoint});
    }
    else if (!AttachedCharacter)
        BringSomebody(); // the car came backwards, or took its time
    else if (AttachedDropPoint)
    {
        passengers->CurrentCharacter = AttachedCharacter;
        passengers->SetPickUpBehaviour(behaviour);
        ParkingSpotEnterTrigger({{ParkingPoint}, AttachedDropPoint->ParkingPoint, AttachedCharacter->CharacterData});
    }
}
