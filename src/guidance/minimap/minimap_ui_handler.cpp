#include "guidance/minimap/minimap_ui_handler.h"

#include "city/road_graph.h"
#include "core/state/device.h"
#include "engine/animation/animator.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "framework/localisation/localise_components.h"
#include "guidance/dynamic_arrow_manager.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/level_sound.h"
#include "vehicle/driving/my_car_control.h"

using namespace MiniMapVariables;
using KRVGameConstants::IsMissionActive;

SCENE_FIELDS(MinimapUIHandler, miniMap, minimapCanvasGroup, placeMarker, closeButton, tapButton, buttonsObject,
             startdriveButton, youAreHereText, passengerLegend, passengerPoint)
SCENE_NEEDS(MinimapUIHandler, miniMap, minimapCanvasGroup, placeMarker, closeButton, tapButton, buttonsObject,
            startdriveButton, youAreHereText)
SCENE_OPERATIONS(MinimapUIHandler, ShowMap, HideMap, FullScreenMap, CloseFullScreenMap, SetMarker, RemoveMarker)

void MinimapUIHandler::OnCreate()
{
    Newest::OnCreate();
    MissionNavigationStarted = isIconPressed = isMarkerPresent = isFullScreen = false;
    Destination.clear();
    SetMarker();
}

void MinimapUIHandler::OnStart()
{
    ShowPlayer(false);
    const auto level = LevelController::Instance();
    // Where a level has goals, it says where to go. A free drive without an introduction is under way already.
    const bool isFree = level && level->numberOfParkings == 0;
    tapButton->SetActive(isFree);
    if (!isFree) CanSetmarker = false;
    if (isFree) HideMap(); // until the introduction is over
    if (isFree && level->currentGameState == AllGameStates::INGAME) ShowMap(3.5f);
}

void MinimapUIHandler::ShowPlayer(bool pulses) const
{
    auto* animator = miniMap->playerIcon->GetInChildren<Animator>(true);
    animator->SetEnabled(pulses);
    animator->Owner().SetLocalScale(Vector3(MiniMapVariables::isFullScreen ? 1.2f : 0.8f));
}

// ---- Shown and hidden

void MinimapUIHandler::ShowMap(float time) { StartRoutine(ShowMapwithDelay(time)); }

Routine MinimapUIHandler::ShowMapwithDelay(float time)
{
    constexpr float Fade = 0.4f; // seconds
    co_await Seconds(time);
    miniMap->map->GetBright(); // until somebody has tapped the map
    while (minimapCanvasGroup->opacity < 1)
    {
        minimapCanvasGroup->opacity = std::min(minimapCanvasGroup->opacity + time::Delta() / Fade, 1.0f);
        co_await NextFrame();
    }
    minimapCanvasGroup->blocksPointer = true;
    appeared();
}

void MinimapUIHandler::HideMap()
{
    if (isFullScreen) CloseFullScreenMap(); // a passenger or the end of the drive was quicker
    StopRoutines();
    minimapCanvasGroup->opacity = 0;
    minimapCanvasGroup->blocksPointer = false;
}

void MinimapUIHandler::FullScreenMap()
{
    SetMarker();
    isFullScreen = true;
    ShowPlayer(true);
    closeButton->SetActive(true);
    tapButton->SetActive(false);
    opening();
    const bool hasPointer = bool(miniMap->pointer);
    placeMarker->SetActive(!hasPointer);
    buttonsObject->SetActive(true);
    youAreHereText->SetActive(!hasPointer);
    level_sound::muteEffects(true);
    time::Hold(*this, 0); // the large map hides the road
    StartRoutine(HideWords());
    startdriveButton->SetActive(hasPointer);
    NameDrive("Map.DriveOn"); // the way is shown already
    if (passengerLegend) passengerLegend->SetActive(!IsMissionActive());
    SetButtonStatus();
    miniMap->ShowFull(true);
}

void MinimapUIHandler::NameDrive(const char* key) const
{
    auto* label = startdriveButton->GetInChildren<framework::LocaliseText>(true);
    if (!label) return;
    label->Key = key;
    label->Localise();
}

// They would cover the passengers near the car.
Routine MinimapUIHandler::HideWords()
{
    constexpr double Here = 3; // seconds
    for (const double begin = time::RealNow(); isFullScreen; co_await NextFrame())
        if (time::RealNow() - begin > Here) youAreHereText->SetActive(false);
}

void MinimapUIHandler::SetButtonStatus()
{
    if (IsMissionActive())
    {
        minimap_onBoarding = 1;
        placeMarker->SetActive(false);
        ShowPlayer(false);
        buttonsObject->SetActive(true);
    }
    if (!miniMap->pointer) return;
    ShowPlayer(false);
    youAreHereText->SetActive(false);
}

void MinimapUIHandler::CloseFullScreen(const std::string& buttonName)
{
    isFullScreen = false;
    time::Release(*this);
    level_sound::muteEffects(false);
    ShowPlayer(false);
    closing(buttonName);
    minimap_onBoarding = 1;
    closed();
    buttonsObject->SetActive(false);
    youAreHereText->SetActive(false);
    closeButton->SetActive(false);
    tapButton->SetActive(true);
    placeMarker->SetActive(false);
    miniMap->ShowFull(false);
}

// ---- The destination

void MinimapUIHandler::SetMarker(bool triggerEvent)
{
    if (IsMissionActive()) return;
    CanSetmarker = true;
    if (triggerEvent) invited();
}

// A tap can't aim at a lane: of both sides of the street, the one that the car reaches sooner.
static Vector3 QuickerSide(Vector3 position)
{
    constexpr float Anywhere = 2000, Street = 12; // metres: as far as the city reaches; across
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const auto level = LevelController::Instance();
    if (!roads || !level || !level->myCar) return position;
    const Object& car = level->myCar->Owner();
    const city::LanePlace from = roads->NearestLane(car.Position(), car.Forward(), Anywhere),
                          nearest = roads->NearestLane(position, {}, Anywhere);
    if (!nearest) return position;
    const Vector3 middle = roads->PositionOf(nearest), way = roads->WayOf(nearest);
    city::LanePlace best = nearest;
    float least = std::numeric_limits<float>::infinity();
    for (const Vector3& side : {way, -way})
        if (const auto place = roads->NearestLane(middle, side, Street))
            if (const auto route = roads->FindRoute(from, place); route && route->cost < least)
                best = place, least = route->cost;
    return roads->PositionOf(best);
}

void MinimapUIHandler::ChooseRoad(Vector3 position)
{
    if (!CanSetmarker) return;
    DestroyMarker();
    isIconPressed = false;
    roadTapped();
    Destination = "road";
    PlceMarker(QuickerSide(position));
    StartNavigation();
}

void MinimapUIHandler::ChooseDestination(MinimapIcon& place)
{
    if (!CanSetmarker) return;
    DynamicArrowManager::Stop();
    SetMarker();
    SetButtonStatus();
    isIconPressed = true;
    const std::string name = GlobalLocalisation::GetTextOrKey(place.infoKey, "English");
    Destination = text::ToLower(text::Replace(name, " ", "_"));
    DestroyMarker();
    const Vector3 goal = place.WorldPosition->Position(); // often beside the road
    PlceMarker(place.isAtKerb ? goal : QuickerSide(goal));
    miniMap->pointer->distance = place.reach;
    miniMap->pointer->waitsForStop = place.isAtKerb;
    StartNavigation();
    placeChosen();
}

void MinimapUIHandler::PlceMarker(Vector3 pos)
{
    if (miniMap->pointer) return;
    miniMap->PlacePointer(pos);
    markerPlaced();
    startdriveButton->SetActive(true);
    NameDrive("Map.Drive");
    youAreHereText->SetActive(false);
    placeMarker->SetActive(false);
}

void MinimapUIHandler::RemoveMarker()
{
    isIconPressed = isMarkerPresent = CanSetmarker = false;
    startdriveButton->SetActive(false);
    Destination.clear();
    DestroyMarker();
    if (!IsMissionActive()) DynamicArrowManager::Stop();
}

void MinimapUIHandler::DestroyMarker()
{
    if (miniMap->pointer)
    {
        miniMap->pointer->Owner().SetActive(false); // else it may still report an arrival in this frame
        miniMap->pointer->Owner().Destroy();
    }
    miniMap->pointer = nullptr;
}

void MinimapUIHandler::StartNavigation(Object* endPoint)
{
    const auto level = LevelController::Instance();
    if (!endPoint && miniMap->pointer) endPoint = &miniMap->pointer->Owner();
    if (!endPoint || !level || !level->myCar) return;
    isMarkerPresent = true;
    auto* car = dynamic_cast<MyCarControl*>(level->myCar.Get());
    DynamicArrowManager::Lead(car ? car->CarGroundTransform() : level->myCar->Owner(), *endPoint, true);
}
