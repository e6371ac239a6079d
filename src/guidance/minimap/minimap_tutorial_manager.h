// Shows how to use the minimap, the first time that it is there: tap the map, choose a destination, drive there.
#pragma once

#include "engine/animation/animator.h"
#include "guidance/minimap/minimap_ui_handler.h"

class MinimapTutorialManager : public Newest<MinimapTutorialManager>
{
    COMPONENT(MinimapTutorialManager)

public:
    std::vector<Ref<Object>> tutorialObjects; // all that only the tutorial shows
    Ref<Object> overlay1, overlay2, overlay3; // behind the hints of the first three steps
    Ref<Object> tapObject;                    // the hint to tap the small map
    Ref<Object> markDestinationHand, markerTutorialHand, startDrivingHand;
    Ref<Animator> minimapAnimator; // begins the first step

    void EnableMinimapOnboarding();            // the map has appeared
    void EnableMinimapOnboarding_secondStep(); // it is large
    void EnableMinimapOnboarding_thirdStep();  // the player wants to choose a destination
    void EnableMinimapOnboarding_fourthStep(); // one was chosen
    void EnableMinimapOnboarding_fifthStep();  // the car drives
    void DisableTutorial();

private:
    void OnCreate() override;
    void OnStart() override;
};
