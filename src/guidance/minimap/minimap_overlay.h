// The street map around the player's car, in a corner of the screen or over all of it, with the goal and the places of the
// city on it. It stays away where there is no city, and while the driver's controls are hidden.
#pragma once

#include "engine/ui/box.h"
#include "framework/game/newest.h"
#include "guidance/minimap/map_view.h"
#include "guidance/minimap/minimap_destination_pointer.h"
#include "guidance/minimap/minimap_icon.h"

class MinimapOverlay : public Newest<MinimapOverlay>
{
    COMPONENT(MinimapOverlay)

public:
    Ref<MapView> map;
    Ref<Object> smallFrame, fullFrame; // the map hangs in one of them
    Ref<Box> streetsRoom;              // what the buttons of the large one leave free
    Ref<Object> playerIcon, goalIcon;  // on the map; the goal is a "Pin" or a "Sign"
    Ref<Object> placeIcon;             // switched off; copied beside itself for each MiniMapItem
    Ref<Object> pointerTemplate;
    Color playerColor; // of the pointer

    void ShowFull(bool isFull);
    // Its destination on the road; one at a time.
    void PlacePointer(Vector3 position);
    Ref<MinimapDestinationPointer> pointer;

private:
    void OnStart() override;
    void OnLateFrame() override;
    void FollowCar(const Object& car);
    Rect RoomForStreets() const;
    void Place(Object& icon, Vector3 position, float margin) const;
    void ShowGoalAs(Object* goal);
    void ShowPlaces();
    static void MoveApart(const std::vector<Box*>& icons);

    bool isFull = false;
    Ref<Object> shownGoal;
};
