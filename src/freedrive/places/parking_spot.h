// A bay at the kerb. Somebody waits there for a ride, and wants to go to one of the spots of its list; or a ride ends there.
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
    Ref<Object> HailingStartPoint, HailingEndPoint; // the signs above: somebody waits here; somebody wants to come here
    Ref<::ObjectVisible> ObjectVisible;             // below Renderer: the spot has come into view
    Ref<::CharacterPoint> CharacterPoint;           // where people wait
    ::ParkingPoint ParkingPoint;
    std::vector<Ref<ParkingSpot>> DropPointList; // where people want to go from here

    std::function<void(const ParkingSpotEnterData&)> ParkingSpotEnterTrigger; // somebody asks for a ride
    std::function<void(const ParkingSpotData&)> ParkingSpotExitTrigger;       // he is where he wanted to go

    Ref<MainCharacter> AttachedCharacter; // who waits here
    Ref<ParkingSpot> AttachedDropPoint;   // where he wants to go

    void ShowStartView();
    void ShowEndView();
    void HideView() { Renderer->SetActive(false); }
    void Refresh() override; // after a ride: somebody else comes
    void CarParked() override;

    // The first one at each spot is drawn by lot; each time that `next` is asked for, it is the next one's turn.
    Ref<ParkingSpot> GetDropPoint(bool next) const;
    Ref<MainCharacter> GetAttachedCharcter(bool next) const;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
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
    bool hasComeIntoView = false; // and nobody has been brought since
};
