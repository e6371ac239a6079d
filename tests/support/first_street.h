// Drives the first lesson, whose street has no lanes: along its right side at the pace of a learner, and lets the
// family cross.
//
//     FirstStreetDriver driver;
//     while (driver.Drive()) Frames(1);
#pragma once

#include "engine/core/scene.h"
#include "play/level/game_play_manager.h"
#include "support/newcomer.h"
#include "vehicle/driving/vehicle_control.h"

class FirstStreetDriver
{
public:
    // To be called before each frame; false once the lesson is over.
    bool Drive()
    {
        const auto level = GamePlayManager::Instance();
        if (!scenes::IsLoaded("Suburb") || !level || level->currentGameState != AllGameStates::INGAME) return false;
        const float z = car.Owner().Position().z;
        const bool mustWait = z > 46 && z < 54 && FindObject("/Crossing/Line")->IsActive();
        driver.most = mustWait || z > bay - 0.8f ? 0 : usual;
        driver.Drive();
        return true;
    }

private:
    static std::vector<Newcomer::Point> Way(float from, float bay)
    {
        std::vector<Newcomer::Point> way;
        for (float z = from; z < bay + 8; z += 1.5f) way.push_back({{2, z}, Clamp((bay - z) * 2.5f, 6.0f, 22.0f)});
        return way;
    }

    VehicleControl& car = *GamePlayManager::Instance()->myCar;
    const float bay = FindObject("/Goals/Bay")->Position().z; // metres along the street
    Newcomer driver{car, Way(car.Owner().Position().z, bay)};
    const float usual = driver.most;
};
