#include "freedrive/rides/free_drive_game_manager.h"

#include "core/services/event_manager.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "engine/core/field_types.h"
#include "freedrive/rides/mission_screens.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "rules/zones/judge.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/my_car_control.h"

SCENE_FIELDS(FreeDriveGameManager, FreeDriveReward, FreeDrivePointManager, FreeDriveCharacterManager,
             FreeDriveSmartCarManager)
SCENE_NEEDS(FreeDriveGameManager, FreeDriveReward, FreeDrivePointManager, FreeDriveCharacterManager)
SCENE_OPERATIONS(FreeDriveGameManager, AbortMission)

Ref<FreeDriveGameManager> FreeDriveGameManager::Instance()
{
    return dynamic_cast<FreeDriveGameManager*>(GameManagerBase::Instance().Get());
}

static void LookFromBehind()
{
    if (const auto cameras = MyCarCamera::Instance()) cameras->ChangeCamera(CarViews::DEFAULT, false);
}

static void ChangeRideUnderWay(MissionState state)
{
    const auto rides = MissionManager::Instance();
    if (rides && rides->IsMissionActive()) MissionEvent::MissionStateChanged(state);
}

void FreeDriveGameManager::OnStart()
{
    FreeDriveCharacterManager->OnGetInAnimationComplete.Add(this,
                                                            [this] { StartRoutine(OnPickUpAnimationComplete()); });
    FreeDriveCharacterManager->OnGetOutAnimationComplete.Add(this, &FreeDriveGameManager::WinGame);
    FreeDrivePointManager->OnParkingSpotEnterTrigger.Add(this, &FreeDriveGameManager::ParkingSpotEnterTrigger);
    FreeDrivePointManager->OnParkingSpotExitTrigger.Add(this, &FreeDriveGameManager::ParkingSpotExitTrigger);
    GameManagerBase::OnStart();
}

void FreeDriveGameManager::InitGame()
{
    GameManagerBase::InitGame();
    FreeDriveCharacterManager->CurrentCharacter = nullptr;
    FreeDrivePointManager->Init();
}

void FreeDriveGameManager::OnDestroy()
{
    ChangeRideUnderWay(MissionState::Aborted);
    OpenWorldVariables::isMissionActive = false;
    GameManagerBase::OnDestroy();
}

// ---- The offer

void FreeDriveGameManager::ParkingSpotEnterTrigger(const ParkingSpotEnterData& data)
{
    const auto screens = MissionScreens::Instance();
    if (!screens || LevelController::Instance()->currentDamage <= 0) return;
    parkingSpotEnterData = data;
    MissionEvent::InitMission(data);
    EventManager::ToggleHUD(false);
    Car().StopVehicle();
    CurrentGameManager.RewardData = FreeDriveReward->GetMissionReward(
        data.ParkedPoint.PointName, data.ParkedPoint.PointIndex, data.TargetPoint.PointName,
        data.TargetPoint.PointIndex, data.AttachedCharcter.CharacterName);
    screens->ShowIntro(data, CurrentGameManager.RewardData, [this](bool accepted) { OnAnswer(accepted); });
}

void FreeDriveGameManager::OnAnswer(bool accepted) { accepted ? OnAccept(MissionState::Accept) : OnReject(); }

// The car waits until the passenger sits, and the controls with it.
void FreeDriveGameManager::OnAccept(MissionState state)
{
    MissionEvent::MissionStateChanged(state);
    const auto level = LevelController::Instance();
    isRepaired = level->currentDamage < level->maxDamage;
    ReStoreFullHealth();
    FreeDrivePointManager->AcceptPoint();
    FreeDriveCharacterManager->AcceptCustomer();
}

void FreeDriveGameManager::OnReject()
{
    MissionEvent::MissionStateChanged(MissionState::Reject);
    FreeDrivePointManager->RejectPoint();
    FreeDriveCharacterManager->CurrentCharacter = nullptr;
    Car().StartVehicle();
    EventManager::ToggleHUD(true);
}

// ---- The ride

Routine FreeDriveGameManager::OnPickUpAnimationComplete()
{
    co_await Seconds(1.5f);
    Car().StartVehicle();
    LookFromBehind();
    StartNavigation();
    EventManager::ToggleHUD(true);
    if (const auto hud = DrivingHud::Instance()) hud->ShowOnScreenUI();
    if (isRepaired) judge::Instruct(Mood::Happy, Notice::Of("Ride.CarRepaired"));
}

void FreeDriveGameManager::ParkingSpotExitTrigger()
{
    EventManager::ToggleHUD(false);
    if (const auto map = MinimapUIHandler::Instance()) map->HideMap();
    Car().StopVehicle();
    ForgetWay();
    MissionEvent::MissionStateChanged(MissionState::Completed);
    TakeFare();
    FreeDriveCharacterManager->DropCustomer();
}

// Whoever closes the game while the passenger gets out has earned it, too.
void FreeDriveGameManager::TakeFare()
{
    if (CurrentGameState == AllGameStates::GAMEWIN) return;
    GameManagerBase::WinGame();
    PayOut({PriceOptions::COINS, KRVGameConstants::rewardCoins});
}

void FreeDriveGameManager::WinGame()
{
    LookFromBehind();
    TakeFare();
    MissionScreens::Instance()->ShowRewards();
}

void FreeDriveGameManager::ContinueGame()
{
    GameManagerBase::ContinueGame();
    ChangeRideUnderWay(MissionState::Active);
}

void FreeDriveGameManager::NextGame()
{
    GameManagerBase::NextGame();
    EventManager::ToggleHUD(true);
    FreeDriveCharacterManager->ReSet();
    FreeDrivePointManager->ReSet();
}

void FreeDriveGameManager::AbortMission()
{
    MissionEvent::MissionStateChanged(MissionState::Aborted);
    StopRoutines();
    ForgetWay();
    ReStoreFullHealth();
    NextGame();
    OpenWorldVariables::isMissionActive = false;
}

// ---- Once more

void FreeDriveGameManager::ReTryGame()
{
    GameManagerBase::ReTryGame();
    RideAgain(MissionState::ReTry);
}

void FreeDriveGameManager::RePlayGame()
{
    GameManagerBase::RePlayGame();
    const auto rides = MissionManager::Instance();
    const auto& start = FreeDrivePointManager->PickUpPoint;
    if (start && rides && !rides->IsMissionActive()) // at its goal it would end at once, and pay again
        FreeDrivePointManager->PutCarAt(*start);
    FreeDriveCharacterManager->ReSetVechicleSide(); // he may have got out on the other one
    RideAgain(MissionState::RePlay);
}

void FreeDriveGameManager::ReTryGameWithNewCar()
{
    GameManagerBase::ReTryGameWithNewCar();
    RideAgain(MissionState::ReTryWtihNewCar);
}

void FreeDriveGameManager::RideAgain(MissionState state)
{
    StopRoutines();
    DynamicArrowManager::Stop();
    FreeDriveCharacterManager->Refresh();
    StartRoutine(BoardAgain(state));
}

Routine FreeDriveGameManager::BoardAgain(MissionState state)
{
    co_await Seconds(state == MissionState::ReTryWtihNewCar ? 0.5f : 0.2f);
    if (const auto hud = DrivingHud::Instance()) hud->HideNotices();
    co_await Seconds(0.5f);
    OnAccept(state);
}

// ---- The way

void FreeDriveGameManager::StartNavigation()
{
    Object* goal = parkingSpotEnterData.TargetPoint.ThisPoint;
    auto* car = dynamic_cast<MyCarControl*>(&Car());
    if (!goal || !car) return;
    DynamicArrowManager::Lead(car->CarGroundTransform(), *goal, true);
    if (const auto map = MinimapUIHandler::Instance()) map->PlceMarker(goal->Position());
    MiniMapVariables::MissionNavigationStarted = true;
    StartRoutine(TellOfOtherSide());
}

// A stop across the street is passed once, and reached round the block.
Routine FreeDriveGameManager::TellOfOtherSide() const
{
    constexpr float Beside = 25, Around = 80; // metres
    const Ref<Object> goal = parkingSpotEnterData.TargetPoint.ThisPoint;
    const auto isGuiding = [] { return DynamicArrowManager::instance && DynamicArrowManager::instance->IsGuiding(); };
    const auto passesIt = [&] {
        return glm::distance(Car().Owner().Position(), goal->Position()) < Beside &&
               DynamicArrowManager::instance->arrowController->WayLeft() > Around;
    };
    while (goal && isGuiding() && !passesIt()) co_await Seconds(0.5f);
    if (!goal || !isGuiding()) co_return;
    judge::Instruct(Mood::Happy, Notice::Of("Ride.OtherSide"));
}

void FreeDriveGameManager::ForgetWay() const
{
    DynamicArrowManager::Stop();
    if (const auto map = MinimapUIHandler::Instance()) map->DestroyMarker();
}

void FreeDriveGameManager::MoveToNextPickupPoint()
{
    const auto nearest = FreeDrivePointManager->GetClosestPickupPoint(Car().Owner().Position());
    if (const auto next = FreeDrivePointManager->GetNextPickupPoint(nearest)) FreeDrivePointManager->PutCarAt(*next);
}
