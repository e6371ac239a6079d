// Looks at the goals of the running level: whether each stands on the ground, and can be reached.
#pragma once

#include "debug/cheats.h"
#include "engine/ui/text.h"

// In a level: key 0 measures where the player's car stands, 1 takes it to one goal after the other, L names goals whose zones
// hang too high or lie in the ground.
class CarLevelTest : public CheatModeButtonBase
{
    COMPONENT(CarLevelTest)

private:
    void OnFrame() override;
    void Measure();
    void CheckGoals() const;
    void GoToNext();

    int counter = 0;
    float playerOffset = 0.3f; // metres above the ground
};

// The gear and the revolutions of the player's car.
class ShowCarStats : public CheatModeButtonBase
{
    COMPONENT(ShowCarStats)

public:
    engine::Ref<engine::Text> label;

private:
    void OnFrame() override;
};
