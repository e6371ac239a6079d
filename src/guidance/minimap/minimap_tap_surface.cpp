#include "guidance/minimap/minimap_tap_surface.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/input/pointer.h"
#include "guidance/minimap/minimap_ui_handler.h"

SCENE_FIELDS(MinimapTapSurface)

void MinimapTapSurface::OnPointerClick(const Pointer& pointer)
{
    constexpr float Finger = 20; // metres beside a road that still mean it
    const auto handler = MinimapUIHandler::Instance();
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!handler || !roads || pointer.dragging || !MiniMapVariables::isFullScreen) return;
    const MapView& map = *handler->miniMap->map;
    const Vector3 place = map.ToWorld(map.Get<Box>()->FromScreen(pointer.position));
    float apart = Finger;
    Vector3 nearest;
    for (const city::Lane& lane : roads->lanes) // hills lift some of them far above the map
        if (const auto at = lane.line.NearestTo(place); !lane.isTram && at.apart < apart)
        {
            apart = at.apart;
            nearest = lane.line.At(at.distance);
        }
    if (apart < Finger) handler->ChooseRoad(nearest);
}
