#include "freedrive/places/free_drive_point_manager.h"

#include "rules/player_car.h"

SCENE_FIELDS(FreeDrivePointManager)

void FreeDrivePointManager::OnCreate()
{
    Newest::OnCreate();
    for (ParkingSpot* spot : Owner().GetAllInChildren<ParkingSpot>())
    {
        ParkingSpotList.push_back(spot);
        spot->ParkingSpotEnterTrigger.Add(this, &FreeDrivePointManager::ParkingSpotEnterTrigger);
        spot->ParkingSpotExitTrigger.Add(this, &FreeDrivePointManager::ParkingSpotExitTrigger);
    }
}

void FreeDrivePointManager::Init()
{
    PickUpPoint = DropPoint = nullptr;
    for (const auto& spot : ParkingSpotList) spot->ShowStartView();
}

Ref<ParkingSpot> FreeDrivePointManager::SpotOf(const BasePoint& point) const
{
    const auto found =
        std::ranges::find_if(ParkingSpotList, [&](const auto& spot) { return spot->ParkingPoint.IsSamePlace(point); });
    return found == ParkingSpotList.end() ? nullptr : *found;
}

void FreeDrivePointManager::ParkingSpotEnterTrigger(const ParkingSpotEnterData& data)
{
    PickUpPoint = SpotOf(data.ParkedPoint);
    DropPoint = SpotOf(data.TargetPoint);
    ::DropPoint::last = DropPoint;
    OnParkingSpotEnterTrigger(data);
}

void FreeDrivePointManager::AcceptPoint()
{
    for (const auto& spot : ParkingSpotList) spot == DropPoint ? spot->ShowEndView() : spot->HideView();
}

void FreeDrivePointManager::RejectPoint()
{
    if (PickUpPoint) PickUpPoint->Refuse();
    PickUpPoint = DropPoint = nullptr;
    ::DropPoint::last = nullptr;
}

void FreeDrivePointManager::ReSet()
{
    for (const auto& spot : ParkingSpotList) spot == DropPoint ? spot->HideView() : spot->Refresh();
    PickUpPoint = DropPoint = nullptr;
}

// ---- Another place to begin at

Ref<ParkingSpot> FreeDrivePointManager::GetClosestPickupPoint(Vector3 position, const ::DropPoint* but) const
{
    Ref<ParkingSpot> closest;
    float best = std::numeric_limits<float>::infinity();
    for (const auto& spot : ParkingSpotList)
    {
        const float distance = glm::distance(spot->Owner().Position(), position);
        if (spot != but && distance < best) closest = spot, best = distance;
    }
    return closest;
}

Ref<ParkingSpot> FreeDrivePointManager::GetRandomPickupPoint() const
{
    constexpr float Bay = 5; // metres from its middle
    if (const auto& last = ::DropPoint::last) return GetClosestPickupPoint(last->Owner().Position(), last);
    const Object* car = PlayerCar();
    if (!car) return nullptr;
    const auto here = GetClosestPickupPoint(car->Position());
    const bool isInside = here && glm::distance(here->Owner().Position(), car->Position()) < Bay;
    return isInside ? GetClosestPickupPoint(car->Position(), here) : here;
}

Ref<ParkingSpot> FreeDrivePointManager::StartNextMission()
{
    const auto spot = GetRandomPickupPoint();
    if (!spot || !PlayerCar()) return nullptr;
    PutCarAt(*spot);
    return spot;
}

void FreeDrivePointManager::PutCarAt(const ParkingSpot& spot) const
{
    VehicleControl& car = *LevelController::Instance()->myCar;
    car.myRigidbody->SetVelocity(Vector3(0));
    car.myRigidbody->SetAngularVelocity(Vector3(0));
    car.Owner().SetPlace(spot.carSpawnPoint->Position(), spot.carSpawnPoint->Rotation());
}

Ref<ParkingSpot> FreeDrivePointManager::GetNextPickupPoint(const Ref<ParkingSpot>& spot) const
{
    if (ParkingSpotList.empty()) return spot;
    const auto here = std::ranges::find(ParkingSpotList, spot);
    return here == ParkingSpotList.end() || here + 1 == ParkingSpotList.end() ? ParkingSpotList.front() : here[1];
}
