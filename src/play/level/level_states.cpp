// What a running level does in each of its states, and how its goals follow each other.

#include "city/city.h"
#include "city/road_graph.h"
#include "core/services/event_manager.h"
#include "core/state/drive_result.h"
#include "core/state/game_constants.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/app/app.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "framework/game/game_manager.h"
#include "framework/items/level_manager.h"
#include "garage/car_turn.h"
#include "levels/level_data_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/level/game_play_manager.h"
#include "play/level/level_displays.h"
#include "rules/zones/judge.h"
#include "traffic/cars/traffic.h"
#include "vehicle/controls/steering_arrows.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/speed.h"
#include "vehicle/driving/custom_player_controller.h"
#include "vehicle/driving/road_grip.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

namespace
{

// In a river, or beyond the land.
bool IsLost(const Object& car)
{
    constexpr float Abyss = -20; // metres
    return city::City::IsWater(car.Position()) || car.Position().y < Abyss;
}

// The same, or come to rest on its side or its roof.
bool CantDriveOn(const Object& car, const RigidBody& body)
{
    constexpr float Rests = 0.2f;  // metres and radians per second
    constexpr float Tilted = 0.4f; // the cosine of a slope on which none drives
    const bool rests = glm::length(body.Velocity()) < Rests && glm::length(body.AngularVelocity()) < Rests;
    return IsLost(car) || (rests && car.Up().y < Tilted);
}

}

void GamePlayManager::OnFrame()
{
    switch (currentGameState)
    {
    case AllGameStates::INGAME: return Drive();
    case AllGameStates::GAMEWIN:
    case AllGameStates::GAMEEND: return ThisDrive().Win(*this);
    case AllGameStates::GAMELOSE: return EndLost();
    case AllGameStates::REVIVE: return;
    case AllGameStates::OTHER: return BrakeToRest();
    default: return;
    }
}

void GamePlayManager::Drive()
{
    if (app::IsDevelopmentEditor())
    {
        if (input::WasKeyPressed("Left Shift")) return WinTheGame();
        if (input::WasKeyPressed("Left Alt")) return LoseTheGame();
    }
    Tick();
    if (!myCar) return;
    if (CantDriveOn(myCar->Owner(), *myCar->myRigidbody)) return LoseTheGame();
    HelpBack();
    Steer();
    AskToBackInAgain();
    wayCome.Follow(*myCar);
    spotAhead.Drive(*this);
    ThisDrive().Drive();
    const float way = myCar->speed / ShownSpeed(1) * time::Delta();
    driven += way;
    cockpit.CountWay(way);
    myCar->myRigidbody->drag = myCar->myRigidbody->angularDrag = 0; // a revived car has just been held
    if (const auto hud = DrivingHud::Instance()) hud->UpdateSpeed(myCar->speed);
}

// A tilt is turned into more or less. Wheel and buttons turn the car as far at each sensitivity, or it would take no corner at the
// lowest: there it changes how fast.
void GamePlayManager::Steer() const
{
    const float factor = sensitivity[Clamp<int>(tiltSensitivity(), 0, sensitivity.size() - 1)];
    myCar->steerPace = CurrentControlType == ControlType::TILTACCELEROMETER ? 1 : factor;
    switch (CurrentControlType)
    {
    case ControlType::TILTACCELEROMETER:
    {
        const float tilt = input::Acceleration().x;
        return myCar->CarSteer(tilt * std::abs(tilt) * factor * 2);
    }
    case ControlType::TOUCHBUTTONS:
    {
        constexpr float Share = 2 / 3.0f; // of the lock; the multiplier makes all of it
        return myCar->CarSteer(buttonSensitivity * Share * tiltSensitivityMultiplierTEMP);
    }
    default:
        if (const auto hud = DrivingHud::Instance())
        {
            // On snow a wheel that is turned farther only throws the car around.
            const float most = RoadGrip::Current() < 1 ? SteeringArrows::MostSteer(*myCar) : 1;
            myCar->CarSteer(Clamp(hud->WheelAngle(), -most, most));
        }
    }
}

void GamePlayManager::Tick()
{
    if (!hasTimer || isTimetrial)
    {
        timer += time::Delta();
        timeRemaining = maxTimeInSeconds - static_cast<int>(timer);
    }
    else
        timeRemaining = maxTimeInSeconds + timeToStartGame - static_cast<int>(time::SinceSceneLoad());
}

void GamePlayManager::BrakeToRest() const
{
    constexpr float Held = 250, Growth = 100; // drag, and what a second adds to it
    if (!myCar || myCar->myRigidbody->drag >= Held) return;
    myCar->myRigidbody->drag += Growth * time::Delta();
    myCar->myRigidbody->angularDrag += Growth * time::Delta();
}

void GamePlayManager::StopCar()
{
    time::EndSlowMotion();
    if (!myCar) return;
    myCar->StopVehicle(); // on a slope too
    cockpit.ReleasePedals();
}

// However it ended: a car that was only tried goes back.
void GamePlayManager::CloseDrive(AllGameStates state)
{
    car_turn::Finish(CarTurn::Tried);
    // Counts the levels played. Who has won a race is found out after this.
    if (const auto run = LevelManager::Instance()) run->EndLevel(currentGameState == AllGameStates::GAMEWIN);
    cockpit.CountEnd();
    currentGameState = state;
    HideControls();
}

void GamePlayManager::HideControls() const
{
    const auto hud = DrivingHud::Instance();
    if (!hud) return;
    hud->HideOnScreenUI();
    hud->HideNotices();
}

// ---- The ends

void GamePlayManager::WinTheGame()
{
    if (!IsUndecided()) return;
    GameData::levelWon = levelEnd = true;
    currentGameState = ThisDrive().atGoal;
}

void GamePlayManager::LoseTheGame()
{
    if (!IsUndecided()) return;
    drive::Ended(false);
    currentGameState = AllGameStates::GAMELOSE;
}

void GamePlayManager::EndLost()
{
    if (!driveResult.gameOverByBrakefailRunway) drive::LostBy(Loss::Damage);
    ThisDrive().Wreck(*this);
}

// A video repairs the car, and lets a lost drive go on. Not after failed brakes: the runway is at its end. And not where the
// lesson's own rule was broken too often, nor in the first lessons, where no car breaks.
void GamePlayManager::AskToGoOn()
{
    StopCar();
    currentGameState = AllGameStates::REVIVE;
    HideControls();
    const bool isWhole = IsInFirstLessons() && currentDamage > 0;
    const bool isFinal = driveResult.gameOverByBrakefailRunway || judge::hasLostLevel || isWhole;
    StartRoutine(LeaveWreck(!isFinal));
}

bool GamePlayManager::OffersToGoOn()
{
    const auto hud = DrivingHud::Instance();
    return hud && HasRoadNear() && hud->OfferRevive([level = Ref(*this)](bool goesOn) {
        if (level) goesOn ? level->Revive() : level->GiveUp();
    });
}

// First one sees what was hit. Whoever it was sits down, and shakes a head.
Routine GamePlayManager::LeaveWreck(bool mayGoOn)
{
    constexpr float ToSee = 1.2f, ToSeeSomebody = 2.4f; // seconds
    const bool isSomebody = driveResult.gameOverByPedestrian;
    if (isSomebody) co_await Seconds(ToSeeSomebody);
    if (mayGoOn && OffersToGoOn()) co_return;
    if (!isSomebody && !judge::hasLostLevel) co_await Seconds(ToSee); // else it has been read what was wrong
    GiveUp();
}

void GamePlayManager::GiveUp()
{
    CloseDrive();
    gameOver = levelEnd = true;
    drive::Ended(false);
    scenes::Load(levels::EndOr(SceneName::GAMEOVER));
}

void GamePlayManager::EndFreeDrive()
{
    drive::LostBy(Loss::Time);
    GiveUp();
}

void GamePlayManager::Revive()
{
    drive::Revived();
    FillHealth();
    currentGameState = AllGameStates::INGAME;
    if (!myCar) return;
    myCar->StartVehicle();
    myCar->ReverGearOn(false);
    if (auto* damage = myCar->Get<CustomPlayerController>()) damage->StartRoutine(damage->ActivateCollisionDelay());
    GameEvent::ContinueGame();
    Object& car = myCar->Owner();
    const auto* goal = currentParkingspot ? currentParkingspot->Get<MainParker>() : nullptr;
    const bool isThere = goal && goal->checks > 0 && WayCome::StandsWell(car); // the wreck has slid into it
    if (city::RoadGraph::Current()) return isThere ? void() : BackOntoRoad();
    constexpr float StepBack = 0.5f; // metres, off what the car has hit
    const Vector3 way = currentParkingspot ? currentParkingspot->Position() - car.Position() : car.Forward();
    if (way.x != 0 || way.z != 0) car.SetRotation(LookRotation({way.x, 0, way.z}));
    car.SetPosition(car.Position() - car.Forward() * StepBack);
}

// Whoever gets no further in the free drive, or has lost his way behind the houses of a lesson, where many a car parks in several
// tries.
void GamePlayManager::HelpBack()
{
    if (!city::RoadGraph::Current()) return;
    const char* notice = ThisDrive().Help(*this);
    if (!notice) return;
    BackOntoRoad();
    cockpit.ReleasePedals(); // the foot is still down, and meant another place
    if (const auto hud = DrivingHud::Instance()) hud->HideNotices();
    judge::Instruct(Mood::Calm, Notice::Of(notice));
}

bool GamePlayManager::IsAstray()
{
    constexpr float Far = 15, Patience = 8; // metres, seconds
    const Vector3 here = myCar->Owner().Position();
    const bool isOff = glm::distance(here, wayCome.End()) > Far && city::City::IsGreen(here) &&
                       !city::RoadGraph::Current()->NearestLane(here, Vector3(0), Far);
    offRoadFor = isOff ? offRoadFor + time::Delta() : 0;
    return offRoadFor > Patience;
}

bool GamePlayManager::PutBack(Vector3 before, float metres)
{
    putBackAt = time::Now();
    return wayCome.PutBack(*myCar, before, metres);
}

// To go on a little before the accident; an advert for any other place would be a bad joke. In the free drive, where one may look
// around far from any street, it is for a tow back into town.
bool GamePlayManager::HasRoadNear() const
{
    constexpr float Near = 60; // metres
    const auto* roads = city::RoadGraph::Current();
    if (!roads || !myCar || ThisDrive().isEndless) return true;
    const Vector3 here = myCar->Owner().Position();
    return bool(roads->NearestLane({here.x, std::max(here.y, 0.0f), here.z}, Vector3(0), Near));
}

// A little behind, as the car has come. Who has driven far beside the road gets onto the nearest one.
void GamePlayManager::BackOntoRoad()
{
    constexpr float Near = 60, Anywhere = 1000, Clear = 25; // metres
    const auto* roads = city::RoadGraph::Current();
    if (!roads) return;
    Object& car = myCar->Owner();
    const Vector3 here = car.Position(), last = wayCome.End();
    const auto putBack = [&](float metres) { return PutBack(here, metres) && WayCome::StandsWell(car); };
    if (glm::distance(here, last) < Near && std::ranges::any_of(std::array{20.0f, 35.0f}, putBack)) return;
    const city::LanePlace lane = roads->NearestLane({here.x, std::max(here.y, 0.0f), here.z}, car.Forward(), Anywhere);
    if (!lane) return;
    const city::LanePlace place = roads->Ahead(lane, -10);
    Traffic::MakeRoom(std::array{roads->PositionOf(place)}, Clear);
    wayCome.SetDown(*myCar, place);
}

void GamePlayManager::TimeUp()
{
    if (!IsUndecided()) return;
    CloseDrive(AllGameStates::TIMEOVER);
    GameData::reasonToLose = "Time Up";
    levelEnd = true;
    scenes::Load(levels::EndOr(SceneName::GAMEOVER));
}

// ---- The goals. A goal that is done is switched off.

std::vector<const Object*> GamePlayManager::GoalsAhead() const
{
    std::vector<const Object*> goals;
    for (const auto& goal : allParkings)
        if (goal->IsEnabled()) goals.push_back(&goal->Owner());
    return goals;
}

void GamePlayManager::Parked(int number, const Notice& notice, bool isCheckpoint)
{
    constexpr float RestingSpeed = 0.2f; // metres per second
    currentParkingNumber = number;
    if (currentGameState != AllGameStates::INGAME || number < 0 || number >= numberOfParkings) return;
    if (!isCheckpoint && glm::length(myCar->myRigidbody->Velocity()) >= RestingSpeed) return;
    if (number == 0 || !allParkings[number - 1]->IsEnabled()) allParkings[number]->SetEnabled(false);
    GoToNextGoal(number);
    if (std::ranges::any_of(allParkings, [](const auto& goal) { return goal->IsEnabled(); }))
        return Praise(SpotAhead::IsPlain(notice.text) && spotAhead.Tell(*this) ? Notice() : notice);
    praiseAtEnd = notice;
    WinTheGame();
}

// Into a gap one backs from a flag beside it. Whoever drives on from there has to come back, and is told how once more.
void GamePlayManager::AskToBackInAgain() const
{
    constexpr float Gone = 25; // metres
    if (currentParkingNumber + 1 >= numberOfParkings) return;
    const MainParker &flag = *allParkings[currentParkingNumber], &gap = *allParkings[currentParkingNumber + 1];
    const auto isFar = [&](const Object& thing) {
        return glm::distance(flag.Owner().Position(), thing.Position()) > Gone;
    };
    if (flag.isEndSpot && !flag.IsEnabled() && gap.IsTight() && !isFar(gap.Owner()) && isFar(myCar->Owner()))
        MainParker::AskAgain();
}

void GamePlayManager::PraiseAtEnd()
{
    if (const auto hud = DrivingHud::Instance(); hud && levels::IsExam() && SpotAhead::IsPlain(praiseAtEnd.text))
        hud->ShowNotificationPanel(Mood::Happy, Notice::Of("Exam.Examiner").Important());
    else
        Praise(praiseAtEnd);
}

// After a rule was broken on the way to the goal there is no praise, but one still hears where to go next.
void GamePlayManager::Praise(const Notice& notice)
{
    const auto hud = DrivingHud::Instance();
    const bool isPraise = !IsUndecided() || SpotAhead::IsPlain(notice.text);
    if ((judge::HasErredSince(deedBeforeGoal) && isPraise) || !hud) return;
    hud->ShowNotificationPanel(Mood::Happy, UntilNextGoal(notice).Important());
}

void GamePlayManager::GoToNextGoal(int done)
{
    const MainParker* next = done + 1 < numberOfParkings ? allParkings[done + 1].Get() : nullptr;
    if (!next || allParkings[done]->IsEnabled() || !next->IsEnabled()) return;
    currentParkingspot = next->Owner();
    currentParkingspot->SetActive(true);
    allParkings[done]->Owner().SetActive(false);
    if (arrow) arrow->SetPosition(currentParkingspot->Position() + Up * ArrowHeight);
    constexpr float Near = 50; // metres; from farther away the road leads there first
    const bool isNear = glm::distance(currentParkingspot->Position(), myCar->Owner().Position()) < Near;
    auto* pointer = next->showReversePointer && isNear ? myCar->Owner().GetInChildren<DisplayPointer>() : nullptr;
    if (pointer) pointer->EnablePointer(next->refrence_for_compass ? next->refrence_for_compass.Get() : &next->Owner());
}
