// The running level. Every scene that is played in has one: it brings the player's car and the scenes that go with a level,
// and it alone decides when the level ends. What is special about a race or a free drive stands in play/kinds.
//
// A level needs an AllCarsContainer, whose first slot is where the car begins, and its goals in allParkings. It waits until
// its introduction calls StartLevel.
#pragma once

#include "play/level/cockpit.h"
#include "play/level/spot_ahead.h"
#include "play/level/way_come.h"
#include "rules/goals/main_parker.h"
#include "vehicle/drive/level_controller.h"

class GamePlayManager : public LevelController
{
    COMPONENT(GamePlayManager)

public:
    static Ref<GamePlayManager> Instance();

    // ---- Set by the level's author

    std::vector<Ref<MainParker>> allParkings; // in the order in which they must be done; none in the free drive
    Ref<Object> arrow;                        // floats above the current goal
    int maxTimeInSeconds = 120;
    bool hasTimer = false, isTimetrial = false; // which clock timeRemaining follows, see Tick
    bool isRaining = false;                     // the scene's object "Rain" goes with the car
    Event<> CarSpawned;                         // the car is there, and has settled on its wheels
    Event<> DriveBegins;                        // its introduction has been read

    // ---- The player's car

    void SpawnCar();
    // One that was downloaded after all takes the place of the car that stands there. Whoever drives already keeps his.
    void InstantiateAssetBundleCar(const std::string& carName);
    // Calls back at CarSpawned, or at once where that is over.
    void WhenCarIsThere(Tracked* owner, std::function<void()> handler);
    float buttonSensitivity = 0; // the steering button that is held: -1 left .. 1 right
    void StopCar();
    Cockpit cockpit{*this};

    int starCollectedInFreeDrive = 0, totalFreeDriveCoinsEarned = 0; // on the road: the stars, and what was in them

    // ---- How it goes on and ends

    void StartLevel(); // the driver's controls appear, and the drive begins
    void WinTheGame() override;
    void LoseTheGame() override;
    void TimeUp();
    void AskToGoOn();    // after a wreck
    void Revive();       // a lost drive goes on, in a car as good as new
    void GiveUp();       // or it does not
    void EndFreeDrive(); // its last page tells what it has brought
    void CloseDrive(AllGameStates state = AllGameStates::OTHER);
    void PraiseAtEnd();
    bool IsAstray(); // on the grass, far from any street
    void Parked(int number, const Notice& notice, bool isCheckpoint) override;
    void CheckParkingSpotType(int parkingNo) override;
    void ShowCompass(bool show) override;
    std::vector<const Object*> GoalsAhead() const override;
    bool PutBack(Vector3 before, float metres) override;

    std::string LoanedVehicleName; // the car that the level lends; empty: the player's own

    float timer = 0;       // seconds driven
    int timeRemaining = 0; // seconds; nothing ends with them

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;

    // Setting up (game_play_manager.cpp)
    void ResetResult();
    void HelpBack();
    void BackOntoRoad();
    bool HasRoadNear() const;
    WayCome wayCome;
    float offRoadFor = 0; // seconds
    float driven = 0;     // metres
    void LendCar(const std::string& carOfLevel);
    void FitBays(const Object& car) const;
    void CountTestDrive(const std::string& car);
    void SetUpGoals();
    void SetQualitySettings() const;
    Routine BringCar();
    void PlaceCar(const Object& carTemplate);
    void FillHealth();
    Routine BeginDrive();

    // States (level_states.cpp)
    void Drive();
    void Steer() const;
    void Tick();
    void EndLost();
    Routine LeaveWreck(bool mayGoOn);
    bool OffersToGoOn();
    void BrakeToRest() const;
    void HideControls() const;
    void Praise(const Notice& notice);
    size_t deedBeforeGoal = 0; // the last one up to the goal that was reached last
    Notice praiseAtEnd;        // for the last goal, if there was one
    void GoToNextGoal(int done);
    void AskToBackInAgain() const;
    SpotAhead spotAhead;

    static constexpr float ArrowHeight = 5; // metres above a goal
    bool isCarThere = false;
    bool isTestDriveNew = false; // not the same lesson again
    std::string newsOfCar;       // why the player drives another car than expected
};
