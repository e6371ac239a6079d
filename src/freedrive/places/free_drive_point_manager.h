// All parking spots of the free drive, and at which of them the ride in hand begins and ends.
#pragma once

#include "freedrive/places/parking_spot.h"

class FreeDrivePointManager : public Newest<FreeDrivePointManager>
{
    COMPONENT(FreeDrivePointManager)

public:
    std::vector<Ref<ParkingSpot>> ParkingSpotList; // those below its object
    Ref<ParkingSpot> PickUpPoint, DropPoint;       // of the ride in hand; see also DropPoint::last
    Event<const ParkingSpotEnterData&> OnParkingSpotEnterTrigger;
    Event<const ParkingSpotData&> OnParkingSpotExitTrigger;

    void Init();        // passengers may wait anywhere
    void AcceptPoint(); // only the goal is marked
    void RejectPoint();
    void ReSet(); // the ride is over; the goal stays dark until the car has driven off

    Ref<ParkingSpot> GetClosestPickupPoint(Vector3 position, const ::DropPoint* but = nullptr) const;
    Ref<ParkingSpot> GetRandomPickupPoint() const;                           // close to where the last ride ended
    Ref<ParkingSpot> StartNextMission();                                     // puts the car there
    Ref<ParkingSpot> GetNextPickupPoint(const Ref<ParkingSpot>& spot) const; // after the last one comes the first
    void PutCarAt(const ParkingSpot& spot) const;

private:
    void OnCreate() override;
    void ParkingSpotEnterTrigger(const ParkingSpotEnterData& data);
    void ParkingSpotExitTrigger(const ParkingSpotData& data) { OnParkingSpotExitTrigger(data); }
    Ref<ParkingSpot> SpotOf(const BasePoint& point) const;
};
