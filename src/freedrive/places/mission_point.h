// The places where people wait for a ride, and want to go. Each is known by its district and its number there.
#pragma once

#include "engine/core/object.h"
#include "vehicle/characters/main_character.h"

#include <string>

enum class PointName {
    None,
    WinfieldStadium,
    StarlightLounge,
    BagelLove,
    JazzfunkTheatre,
    KaraokeOne,
    WavefrontHealthClub,
    MegaMall,
    Garden,
    HotelSkyline,
    RegularBuilding,
    Apartment,
    Block,
    Residence,
    Address
};

enum class PointType { EntryOnly, ExitOnly, Both }; // a passenger gets into the car there, or out of it

struct BasePoint
{
    int PointIndex = 0; // in the district, from 1
    ::PointName PointName = ::PointName::None;
    ::PointType PointType = ::PointType::EntryOnly;

    bool IsSamePlace(const BasePoint& other) const
    {
        return PointName == other.PointName && PointIndex == other.PointIndex;
    }
};

struct ParkingPoint : BasePoint
{
    Ref<Object> ThisPoint; // where it is: the arrows lead there
};

struct ParkingSpotData
{
    ParkingPoint ParkedPoint; // where the car stands
};

// A passenger asks for a ride.
struct ParkingSpotEnterData : ParkingSpotData
{
    ParkingPoint TargetPoint;
    CharcterData AttachedCharcter;
};

// What the places are called.
namespace MissionPointMapping
{
// The key of its text; empty for a place that doesn't exist.
std::string GetPointLocalisationRef(PointName district, int index);
// The same, but the plain name of a district that has no places of its own.
std::string GetPointMappingName(PointName district, int index);
}
