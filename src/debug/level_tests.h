// Looks at the goals of the running level: whether each stands on the ground, and can be reached.
#pragma once

#include "debug/cheats.h"
#include "rules/goals/main_parker.h"
#include "vehicle/driving/vehicle_control.h"

namespace level_tests
{
// Wins the running level, and begins the next one from the screen at its end. Nothing follows the last one of a chapter.
engine::Routine WinAndGoOn();
}

// In a level: key 0 measures how high the player's car stands, 1 puts it at the next goal and sees whether that notices, L looks at the
// zones of one goal after the other: those that hang too high or lie in the ground touch no car.
class CarLevelTest : public CheatModeButtonBase
{
    COMPONENT(CarLevelTest)

public:
    engine::Ref<VehicleControl> playerCar;            // none: the level's
    float playerOffset = 0.3f;                        // metres above the ground
    int counter = 0;                                  // the goal that is next
    std::vector<engine::Ref<MainParker>> allParkings; // none: those of the level

private:
    void OnStart() override;
    void OnFrame() override;
    void Measure();
    void GoToNext();
    engine::Routine Watch(engine::Ref<MainParker> goal);
};

// Walks through the levels by itself: looks at the goals of each, wins it, and goes on to the next one.
class CarLevelTestAuto : public CarLevelTest
{
    COMPONENT(CarLevelTestAuto)

public:
    bool testingStarted = false;          // it looks at the goals of a level
    double resetTime = 0, resetTime2 = 0; // when it was through with them, and with the screen at the end
    engine::Ref<engine::Object> parkObj;  // the last one that is a bay to park in

    void Begin(); // with the first lesson

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override {} // its keys are for one's own hands
    engine::Routine Walk();

    static inline engine::Ref<CarLevelTestAuto> instance;
};

// Selects the level whose scene was loaded by hand, beside this one.
class LevelTestLoader : public CheatModeButtonBase
{
    COMPONENT(LevelTestLoader)

public:
    int LevelNo = 1;          // older scenes set it
    std::string _levelToLoad; // the scene that was found

private:
    void OnStart() override;
    engine::Routine Select();
};
