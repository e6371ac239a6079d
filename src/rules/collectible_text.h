// Rises from the middle of the screen: what the driver has just earned, or lost.
#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"

class CollectibleText : public Oldest<CollectibleText>
{
    COMPONENT(CollectibleText)

public:
    Ref<Animator> myAnimator;
    Ref<Text> myText; // its animation shows it
    Color PointTextColor;

    void PlayPointAnimation(int pointGiven); // only races count points
    void PlayCoinAnimation();
    void playBPAnimation();
    void PlayCostAnimation(int coins);
    void CollectedAnimation(const std::string& text, Color color);
};
