#include "guidance/minimap/minimap_overlay.h"

#include "city/curve.h"
#include "engine/core/field_types.h"
#include "engine/ui/canvas.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/sign_from_afar.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(MinimapOverlay, map, smallFrame, fullFrame, streetsRoom, playerIcon, goalIcon, placeIcon, pointerTemplate,
             playerColor)
SCENE_NEEDS(MinimapOverlay, map, smallFrame, fullFrame, streetsRoom, playerIcon, goalIcon, placeIcon, pointerTemplate)

void MinimapOverlay::OnStart() { ShowFull(false); }

void MinimapOverlay::ShowFull(bool full)
{
    constexpr int Behind = -1, Above = 60; // the driver's controls
    constexpr float Around = 230;          // metres that the small map shows
    isFull = full;
    Object& object = map->Owner();
    Object& frame = isFull ? *fullFrame : *smallFrame;
    object.SetParent(&frame, false);
    object.SetSiblingIndex(frame.Find("Edge")->SiblingIndex() + 1);
    map->across = Around;
    map->radius = isFull ? 0 : 1000;
    map->isBright = isFull;
    playerIcon->Find("Disc")->SetActive(isFull);
    Get<Canvas>()->order = isFull ? Above : Behind;
}

void MinimapOverlay::OnLateFrame()
{
    const auto level = LevelController::Instance();
    const auto hud = DrivingHud::Instance();
    const bool hasControls = !hud || !hud->onScreenUIPanel || hud->onScreenUIPanel->IsActive();
    const bool isShown = level && level->myCar && map->HasMap() && hasControls;
    smallFrame->SetActive(isShown && !isFull);
    if (!isShown) return;
    FollowCar(level->myCar->Owner());
    ShowPlaces();
    // Where the way leads: at the edge of the map while it lies beyond.
    const auto& guide = DynamicArrowManager::instance;
    const LineRenderer* way = guide ? guide->MinimapLine() : nullptr;
    goalIcon->SetActive(way && !way->points.empty());
    if (!goalIcon->IsActive()) return;
    Place(*goalIcon, guide->EndOfWay(), 26);
    if (shownGoal != guide->Goal()) ShowGoalAs(guide->Goal());
}

// By the round sign that stands over the street, such as a flag; else by a pin.
void MinimapOverlay::ShowGoalAs(Object* goal)
{
    shownGoal = goal;
    const auto* sign = goal ? goal->GetInChildren<SignFromAfar>() : nullptr;
    const Object* picture = sign ? sign->Owner().Find("Icon") : nullptr;
    goalIcon->Find("Pin")->SetActive(!picture);
    Object* same = goalIcon->Find("Sign");
    same->SetActive(picture);
    if (!picture) return;
    same->Get<Image>()->color = sign->Get<Image>()->color;
    same->Find("Icon")->Get<Image>()->sprite = picture->Get<Image>()->sprite;
}

void MinimapOverlay::FollowCar(const Object& car)
{
    isFull ? map->ShowAll(RoomForStreets()) : map->Follow(car);
    Place(*playerIcon, car.Position(), 0);
    const float heading = glm::degrees(std::atan2(car.Forward().x, car.Forward().z));
    playerIcon->SetLocalAngles({0, 0, map->heading - heading});
}

Rect MinimapOverlay::RoomForStreets() const
{
    const Rect room = streetsRoom->Area();
    const Vector2 low(room.x, room.y);
    const auto onMap = [&](Vector2 corner) { return map->Get<Box>()->FromScreen(streetsRoom->ToScreen(corner)); };
    const Vector2 from = onMap(low), size = onMap(low + room.Size()) - from;
    return {from.x, from.y, size.x, size.y};
}

void MinimapOverlay::Place(Object& icon, Vector3 position, float margin) const
{
    icon.Get<Box>()->position = map->Inside(map->ToMap(position), margin) - map->Get<Box>()->Area().Center();
}

void MinimapOverlay::ShowPlaces()
{
    std::vector<Box*> icons;
    for (const Ref<MiniMapItem>& item : MiniMapItem::All())
    {
        if (!item) continue;
        if (!item->icon)
        {
            item->icon = Instantiate(*placeIcon, placeIcon->Parent()).Get<MinimapIcon>();
            item->icon->Owner().name = item->Owner().name;
            item->icon->Init(*item);
        }
        const Vector2 at = map->ToMap(item->Owner().Position());
        item->icon->Owner().SetActive(item->IsRunning() && glm::distance(map->Inside(at, 20), at) < 1);
        Place(item->icon->Owner(), item->Owner().Position(), 0);
        if (item->icon->Owner().IsActive()) icons.push_back(item->icon->Get<Box>());
    }
    if (isFull) MoveApart(icons);
}

// So that each of them can be seen and tapped, also where the city's places are closer together than icons are wide.
void MinimapOverlay::MoveApart(const std::vector<Box*>& icons)
{
    constexpr int Rounds = 12;
    for (int round = 0; round < Rounds; ++round)
        for (size_t i = 0; i < icons.size(); ++i)
            for (size_t other = 0; other < i; ++other)
            {
                const Vector2 apart = icons[i]->position - icons[other]->position;
                const float away = glm::length(apart), missing = icons[i]->size.x - away;
                if (missing <= 0) continue;
                const Vector2 push = (away > 0 ? apart / away : Vector2(1, 0)) * (missing / 2);
                icons[i]->position += push;
                icons[other]->position -= push;
            }
}

void MinimapOverlay::PlacePointer(Vector3 position)
{
    if (pointer) return;
    pointer = Instantiate(*pointerTemplate, position, Quaternion(1, 0, 0, 0)).Get<MinimapDestinationPointer>();
    pointer->SetColor(playerColor);
}
