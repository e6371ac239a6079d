#include "guidance/minimap/minimap_ui_handler.h"

#include "core/state/device.h"
#include "core/state/progress.h"
#include "engine/animation/animator.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "guidance/dynamic_arrow_manager.h"
#include "services/firebase_helper.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/my_car_control.h"

using namespace MiniMapVariables;
using KRVGameConstants::IsMissionActive;

SCENE_FIELDS(MinimapUIHandler, miniMap, minimapCanvasGroup, placeMarker, closeButton, tapButton, buttonsObject,
             startdriveButton, youAreHereText, passengerPoint)
SCENE_NEEDS(MinimapUIHandler, miniMap, minimapCanvasGroup, placeMarker, closeButton, tapButton, buttonsObject,
            startdriveButton, youAreHereText)
SCENE_OPERATIONS(MinimapUIHandler, ShowMap, HideMap, FullScreenMap, CloseFullScreenMap, SetMarker, RemoveMarker)

static AnalyticsEvent MapEvent()
{
    AnalyticsEvent event("display_minimap");
    event.With("content_name", KRVGameConstants::ChapterPlayed()).With("action", "tap");
    return event;
}

void MinimapUIHandler::OnCreate()
{
    Newest::OnCreate();
    MissionNavigationStarted = isIconPressed = isMarkerPresent = isFullScreen = false;
    Destination.clear();
    SetMarker();
    DynamicArrowController::PathFound.Add(this, &MinimapUIHandler::MarkEndOfWay);
}

void MinimapUIHandler::OnStart()
{
    ShowPlayer(false);
    const auto level = LevelController::Instance();
    // Where a level has goals, it says where to go. A free drive without an introduction is under way already.
    const bool isFree = level && level->numberOfParkings == 0;
    tapButton->SetActive(isFree);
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
    if (!minimap_onBoarding.IsSet()) AnalyticsEvent("tap_ftue_minimap").With("button_name", "minimap").Send();
    const bool hasPointer = bool(miniMap->pointer);
    placeMarker->SetActive(!hasPointer);
    buttonsObject->SetActive(true);
    youAreHereText->SetActive(!hasPointer);
    startdriveButton->SetActive(hasPointer);
    SetButtonStatus();
    MapEvent().With("button_name", "minimap").Send();
    miniMap->ShowFull(true);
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
    ShowPlayer(false);
    if (!minimap_onBoarding.IsSet())
        AnalyticsEvent("tap_ftue_minimap").With("button_name", buttonName).WithAny("destination", Destination).Send();
    minimap_onBoarding = 1;
    closed();
    buttonsObject->SetActive(false);
    youAreHereText->SetActive(false);
    closeButton->SetActive(false);
    tapButton->SetActive(true);
    placeMarker->SetActive(false);
    MapEvent().WithAny("destination", Destination).With("button_name", buttonName).Send();
    miniMap->ShowFull(false);
}

// ---- The destination

void MinimapUIHandler::SetMarker(bool triggerEvent)
{
    if (IsMissionActive()) return;
    CanSetmarker = true;
    if (triggerEvent) MapEvent().With("button_name", "mark_destination").Send();
}

void MinimapUIHandler::ChooseRoad(Vector3 position)
{
    if (!CanSetmarker) return;
    DestroyMarker();
    isIconPressed = false;
    if (!minimap_onBoarding.IsSet()) AnalyticsEvent("tap_ftue_minimap_pointer").With("button_name", "location").Send();
    Destination = "road";
    PlceMarker(position);
    StartNavigation();
}

void MinimapUIHandler::ChooseDestination(MinimapIcon& place)
{
    if (!CanSetmarker) return;
    DynamicArrowManager::Stop();
    SetMarker();
    SetButtonStatus();
    isIconPressed = true;
    reach = place.reach;
    const std::string name = GlobalLocalisation::GetTextOrKey(place.infoKey, "English");
    Destination = text::ToLower(text::Replace(name, " ", "_"));
    DestroyMarker();
    StartNavigation(place.WorldPosition);
    AnalyticsEvent("display_minimap").With("button_name", "position").With("destination", Destination).Send();
}

// A place may lie beside the road: its marker stands where the way to it ends.
void MinimapUIHandler::MarkEndOfWay()
{
    const auto& guide = DynamicArrowManager::instance;
    if (!isIconPressed || !guide || guide->MinimapLine()->points.empty()) return;
    PlceMarker(guide->MinimapLine()->points.back());
    miniMap->pointer->distance = reach;
}

void MinimapUIHandler::PlceMarker(Vector3 pos)
{
    if (miniMap->pointer) return;
    miniMap->PlacePointer(pos);
    markerPlaced();
    startdriveButton->SetActive(true);
    youAreHereText->SetActive(false);
    placeMarker->SetActive(false);
}

void MinimapUIHandler::RemoveMarker()
{
    isIconPressed = isMarkerPresent = CanSetmarker = false;
    startdriveButton->SetActive(false);
    DestroyMarker();
    if (!IsMissionActive()) DynamicArrowManager::Stop();
}

void MinimapUIHandler::DestroyMarker()
{
    if (miniMap->pointer)
    {
        miniMap->pointer->Owner().SetActive(false); // else it may still say in this frame that he has arrived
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
