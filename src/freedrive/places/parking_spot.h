// A bay at the kerb. A passenger waits there for a ride to one of the spots of its list; or a ride ends there.
//
// It stands beside its MainParkerPoint, which tells when the car has stopped in it. Its forward axis points at the pavement.
#pragma once

#include "engine/ui/image.h"
#include "freedrive/places/main_parker_point.h"
#include "freedrive/places/mission_point.h"
#include "freedrive/places/object_visible.h"
#include "vehicle/characters/character_point.h"
#include "vehicle/drive/drop_point.h"

class ParkingSpot : public DropPoint, public ICarParked
{
    COMPONENT(ParkingSpot)

public:
    Ref<Object> carSpawnPoint;                      // where a car stands that begins here
    Ref<Object> Renderer;                           // all that marks the spot; its sensors too
    Ref<Image> RenderView;                          // the marking on the ground
    Ref<Object> HailingStartPoint, HailingEndPoint; // the signs above: a ride begins here; it ends here
    Ref<::ObjectVisible> ObjectVisible;             // below Renderer: the spot has come into view
    Ref<::CharacterPoint> CharacterPoint;           // where people wait
    ::ParkingPoint ParkingPoint;
    std::vector<Ref<ParkingSpot>> DropPointList; // where people want to go from here

    Event<const ParkingSpotEnterData&> ParkingSpotEnterTrigger; // a passenger asks for a ride
    Event<const ParkingSpotData&> ParkingSpotExitTrigger;       // the passenger is there

    Ref<MainCharacter> AttachedCharacter; // waits here
    Ref<ParkingSpot> AttachedDropPoint;   // the goal of the ride

    void ShowStartView();
    void ShowEndView();
    void HideView() { Renderer->SetActive(false); }
    void Refuse();           // nothing marks it until the car has left
    void Refresh() override; // after a ride: another passenger comes
    void CarParked() override;

    // The first one at each spot is drawn by lot; each time that `next` is asked for, it is the next one's turn.
    Ref<ParkingSpot> GetDropPoint(bool next) const;
    Ref<MainCharacter> GetAttachedCharcter(bool next) const;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void ClearPavement() const;
    void ShowView();
    void HideViewDistance();
    void ShowOnMap(bool on);
    void Mark(const char* color, bool isStart);
    void OnObjectBecameVisible();
    void BringSomebody();
    void OnObjectBecameInvisible();
    Routine ReSetTarget();

    Ref<Object> passenger_point;  // its mark on the minimap
    bool hasComeIntoView = false; // and no passenger has been brought since
    bool isRefused = false;
};
