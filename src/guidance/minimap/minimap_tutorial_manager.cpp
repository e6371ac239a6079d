#include "guidance/minimap/minimap_tutorial_manager.h"

#include "core/state/device.h"
#include "engine/core/field_types.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(MinimapTutorialManager, tutorialObjects, overlay1, overlay2, overlay3, tapObject, markDestinationHand,
             markerTutorialHand, startDrivingHand, minimapAnimator)
SCENE_NEEDS(MinimapTutorialManager, overlay1, overlay2, overlay3, tapObject, markDestinationHand, markerTutorialHand,
            startDrivingHand, minimapAnimator)
SCENE_OPERATIONS(MinimapTutorialManager, EnableMinimapOnboarding, EnableMinimapOnboarding_secondStep,
                 EnableMinimapOnboarding_thirdStep, EnableMinimapOnboarding_fourthStep,
                 EnableMinimapOnboarding_fifthStep, DisableTutorial)

static void Show(std::initializer_list<Ref<Object>> objects, bool on)
{
    for (const auto& each : objects) each->SetActive(on);
}

void MinimapTutorialManager::OnCreate()
{
    Newest::OnCreate();
    MinimapUIHandler::appeared.Add(this, &MinimapTutorialManager::EnableMinimapOnboarding);
    MinimapUIHandler::markerPlaced.Add(this, &MinimapTutorialManager::EnableMinimapOnboarding_fourthStep);
    MinimapUIHandler::closed.Add(this, &MinimapTutorialManager::DisableTutorial);
}

void MinimapTutorialManager::OnStart() { DisableTutorial(); }

void MinimapTutorialManager::DisableTutorial()
{
    minimapAnimator->SetEnabled(false); // it would begin anew with the small map
    for (const auto& each : tutorialObjects) each->SetActive(false);
}

// Driving on ends it, until the map comes back.
void MinimapTutorialManager::EnableMinimapOnboarding()
{
    constexpr float Invitation = 12; // seconds
    if (minimap_onBoarding.IsSet()) return;
    minimapAnimator->SetEnabled(true);
    CancelCall("DisableTutorial");
    CallLater("DisableTutorial", Invitation);
}

void MinimapTutorialManager::EnableMinimapOnboarding_secondStep()
{
    if (minimap_onBoarding.IsSet()) return;
    CancelCall("DisableTutorial");
    Show({overlay1, tapObject}, false);
    const auto map = MinimapUIHandler::Instance();
    Show({overlay2, map->buttonsObject, map->youAreHereText, markDestinationHand}, true);
    AnalyticsEvent("tap_ftue_minimap").With("button_name", "minimap").Send();
}

void MinimapTutorialManager::EnableMinimapOnboarding_thirdStep()
{
    if (minimap_onBoarding.IsSet()) return;
    Show({overlay2, MinimapUIHandler::Instance()->buttonsObject, markDestinationHand}, false);
    Show({overlay3, markerTutorialHand}, true);
}

void MinimapTutorialManager::EnableMinimapOnboarding_fourthStep()
{
    // "Where to?" shows the first one later too; and a place can be tapped without it.
    Show({markerTutorialHand, markDestinationHand, overlay2}, false);
    if (KRVGameConstants::IsMissionActive())
    {
        minimap_onBoarding = 1;
        if (!overlay3->IsActive()) DisableTutorial();
    }
    if (minimap_onBoarding.IsSet() && !overlay3->IsActive()) return;
    overlay3->SetActive(false);
    Show({MinimapUIHandler::Instance()->buttonsObject, startDrivingHand}, true);
}

void MinimapTutorialManager::EnableMinimapOnboarding_fifthStep()
{
    if (!minimap_onBoarding.IsSet()) AnalyticsEvent("tap_ftue_minimap").With("button_name", "start_driving").Send();
    minimap_onBoarding = 1;
    MinimapUIHandler::Instance()->CloseFullScreen("start_driving");
}
