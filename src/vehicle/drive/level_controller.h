// The running level, for what takes part in it and judges it: cars, zones, parking goals, hazards. None in menus.
// play/ derives the GamePlayManager from it, which alone decides how a level ends.
//
//     if (const auto level = LevelController::Instance()) level->currentDamage = 0;
#pragma once

#include "engine/core/event.h"
#include "framework/game/newest.h"
#include "vehicle/drive/notice.h"

class VehicleControl;

enum class AllGameStates { WAITING, INGAME, PAUSED, GAMEWIN, GAMELOSE, REVIVE, OTHER, GAMEEND, TIMEOVER };

class LevelController : public Newest<LevelController>
{
public:
    Ref<VehicleControl> myCar; // the player's; none until it is there
    AllGameStates currentGameState = AllGameStates::WAITING;

    bool engineStarted = false;

    int maxDamage = 3;     // full health
    int currentDamage = 5; // the health that is left
    int totalNoOfRules = 0;
    int timeToStartGame = 0;        // seconds from the loaded scene until the driver sat in the car
    int currentParkingNumber = 0;   // the goal that reported last
    int numberOfParkings = 0;       // goals of the level; none in the free drive
    Ref<Object> currentParkingspot; // the goal that the player drives to

    // Today's game only keeps these. Older scenes choose by them with a GameConditionDrive.
    int notificationTime = 0;            // seconds that the notice about the last crash stays
    bool gotHitwithAi = false;           // has run into another car
    static inline bool levelEnd = false; // won or lost
    bool ignoredRule = false;            // each collision clears it, and nothing sets it any more

    static inline bool gameOver = false; // nothing is played any more; the car shows all its lamps

    static inline Event<> levelBegan;
    static inline Event<> raceIntroduced; // its countdown may begin, and then calls StartLevel
    // Raised once the result is fixed, before it is saved.
    static inline Event<> levelWon;
    static inline Event<bool> raceEnded; // whether the player has won it

    // Nothing is won or lost yet. What happens after that changes the outcome no more.
    bool IsUndecided() const { return currentGameState <= AllGameStates::PAUSED; }
    virtual void LoseTheGame() = 0;
    virtual void WinTheGame() = 0;
    virtual void Parked(int number, const Notice& notice, bool isCheckpoint) = 0; // a goal, or a checkpoint, is reached
    // The passengers of a parking goal get ready to come in, or get out.
    virtual void CheckParkingSpotType(int parkingNo) = 0;
    virtual void ShowCompass(bool show) = 0;
    // Where the player still has to go, in this order.
    virtual std::vector<const Object*> GoalsAhead() const { return {}; }
    // For what is said of the way there.
    Notice UntilNextGoal(const Notice& notice)
    {
        return notice.While(this, [this, goal = currentParkingspot] { return currentParkingspot == goal; });
    }
    // The player's car, so many metres before a place on the way that it has come. False where there is no room.
    virtual bool PutBack(Vector3 /*before*/, float /*metres*/) { return false; }
    double putBackAt = -1000; // seconds
};
