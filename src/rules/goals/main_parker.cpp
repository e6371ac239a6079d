#include "rules/goals/main_parker.h"

#include "city/on_road.h"
#include "city/road_graph.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/animation/animator.h"
#include "engine/core/palette.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "rules/goals/missed_goal.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/controls/way_back.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(ParkCheck)
SCENE_FIELDS(MainParker, _checkpoint, isEndSpot, reach, reverseDirection, mostAskew, eitherWay, NotificationMessage,
             LastMessage, CrookedMessage, VehicleParked, refrence_for_compass, showReversePointer)

namespace
{
constexpr float RestingSpeed = 0.4f; // metres per second
constexpr float MostAlong = 0.9f;    // metres, from the middle of a car that stands well to the bay's
constexpr float Turning = 0.4f;      // seconds: a car also stands between driving forwards and back

bool RollsBack(const Object& car)
{
    return glm::dot(LevelController::Instance()->myCar->myRigidbody->Velocity(), car.Forward()) < -RestingSpeed;
}
}

void MainParker::OnCreate()
{
    myCheckPoint = Owner().Find("CheckPoint");
    if (_checkpoint && myCheckPoint)
        if (auto* animator = myCheckPoint->Get<Animator>()) animator->SetEnabled(false);
    if (myCheckPoint) flagHeight = myCheckPoint->LocalPosition().y;
    Object* stop = myCheckPoint ? myCheckPoint->Find("Stop") : nullptr;
    if (stop) stop->SetActive(isEndSpot);
    Object* sign = myCheckPoint ? myCheckPoint->Find("Sign") : nullptr;
    if (auto* image = sign && isEndSpot ? sign->Get<Image>() : nullptr) image->color = palette::Parse("red").value();
}

// Two flags to stop at would be one too many.
void MainParker::ShowIfNext() const
{
    const auto level = LevelController::Instance();
    const bool comesLater =
        myParkingNumber > 0 && level && level->currentParkingspot && level->currentParkingspot.Get() != &Owner();
    for (Object* mark : {Owner().Find("Ground"), myCheckPoint.Get()})
        if (mark && mark->IsActive() == comesLater) mark->SetActive(!comesLater);
}

bool MainParker::FitTo(float car)
{
    constexpr float Spare = 0.85f; // metres that it leaves to the usual car
    Object* ground = Owner().Find("Ground");
    auto* mark = ground ? ground->Get<Canvas>() : nullptr;
    const float length = car + Spare;
    if (!eitherWay || !mark || length <= 2 * half) return false;
    if (auto* road = Get<OnRoad>(); road && length > city::Bay::Length) road->TakeNextBay();
    half = length / 2;
    constexpr float Fine = 100; // of its units for a metre
    mark->size.y = length * Fine;
    return true;
}

void MainParker::OnFrame()
{
    ShowIfNext();
    rests = PlayerCar() && PlayerVelocity() < RestingSpeed ? rests + time::Delta() : 0;
    AskOnceWayOutIsFree();
    constexpr float Again = 8; // seconds: who still stands there hasn't read it, or has forgotten
    if (std::fmod(rests, Again) < time::Delta() && rests > Turning) hasAsked = false;
    if (!_checkpoint) AskAllTheWayIn();
    const Camera* camera = _checkpoint && myCheckPoint ? Camera::Main() : nullptr;
    if (camera && time::Scale() >= 0.8f) TurnFlag(camera->Owner().Position());
}

// To the player. From above it would cover the cars and people behind it: it stands higher than the eye, against the sky.
void MainParker::TurnFlag(const Vector3& eye)
{
    constexpr float Near = 16;               // metres: nearer, it would cover the street
    constexpr float Radius = 0.9f, Most = 4; // metres that it rises, where a camera flies
    Vector3 place = myCheckPoint->LocalPosition();
    place.y = Clamp(eye.y + Radius - Owner().Position().y, flagHeight, flagHeight + Most);
    myCheckPoint->SetLocalPosition(place);
    const Vector3 level{eye.x, myCheckPoint->Position().y, eye.z};
    myCheckPoint->LookAt(level);
    myCheckPoint->SetLocalScale(Vector3(Clamp01(glm::distance(level, myCheckPoint->Position()) / Near)));
}

void MainParker::SingleColliderPark()
{
    const Object* car = PlayerCar();
    if (!car || !IsIn(*car)) return;
    if (reverseDirection && !IsInReverse(*car))
        Ask(Notice::Of("Rules.ParkInReverse"),
            [](const MainParker& bay, const Object& car) { return bay.checks > 0 && !bay.IsInReverse(car); });
    else if (rests > Turning && IsStraight(*car))
        Report();
    else if (rests > Turning && !hasAsked)
        Ask(OutAgain(CrookedMessage));
}

// With its middle near the bay's. While the parking assistant has the car, it is still on its way there.
bool MainParker::IsIn(const Object& car) const
{
    constexpr float Arrived = 0.6f; // metres
    const float most = LevelController::Instance()->myCar->activeControl ? MostAlong : Arrived;
    const Vector3 place = car.Position();
    return checks >= zones && (zones < 2 || (std::abs(Owner().ToLocal(place).x) < most && IsInLine(place)));
}

// A driver who thinks that he has parked waits for something to happen.
void MainParker::AskAllTheWayIn()
{
    constexpr float Waits = 1.5f; // seconds
    const bool hasWaited = rests >= Waits && rests - time::Delta() < Waits;
    const Object* car = PlayerCar();
    if (!hasWaited || IsIn(*car) || !LevelController::Instance()->myCar->activeControl) return;
    if (HasPassed(*car))
        Ask(OutAgain(LocalisableText::CreateLocalised("Rules.Park.Behind")), &MainParker::IsRightBehind);
    else if (!Touches(*car))
        return;
    else
        Ask(IsStraight(*car) ? WayIn(*car) : OutAgain(CrookedMessage), &MainParker::Touches);
    hasAsked = false; // for what else is to be said there
}

// Then he hears what he has to do there.
void MainParker::AskOnceWayOutIsFree()
{
    const Object* car = PlayerCar();
    if (!isWayOutTaken || (car && CityDrivers::Get().HasCarBehind(*car))) return;
    isWayOutTaken = hasAsked = false;
    rests = std::min(rests, Turning);
}

// With a corner, or with its middle.
bool MainParker::Touches(const Object& car) const
{
    constexpr float Width = 1.25f; // metres of the bay, half of them; its length is along its right axis
    constexpr Vector3 Parts[] = {{0, 0, 0}, {-0.8f, 0, 2}, {0.8f, 0, 2}, {-0.8f, 0, -2}, {0.8f, 0, -2}};
    return std::ranges::any_of(Parts, [&](Vector3 part) {
        const Vector3 place = Owner().ToLocal(car.ToWorld(part));
        return std::abs(place.x) < half && std::abs(place.z) < Width;
    });
}

// Into the street behind a bay at its side, or half into it. A car that has to back in between two others begins beside the front one.
bool MainParker::HasPassed(const Object& car) const
{
    constexpr float Beyond = 1.4f, BesideFront = 10; // metres
    const float least = half + Beyond + (IsTight() ? BesideFront : 0);
    return (eitherWay || IsTight()) && IsStraight(car) && IsRightBehind(car) &&
           car.ToLocal(Owner().Position()).z < -least;
}

// As the driver sees it. Straight on is only right where it leads into the middle. Whoever is too far ahead backs up first.
Notice MainParker::WayIn(const Object& car)
{
    const Vector3 spot = car.ToLocal(Owner().Position());
    const bool isBehind = spot.z < -std::max(std::abs(spot.x), MostAlong);
    const auto text = [](const char* way) {
        return LocalisableText::CreateLocalised(std::string("Rules.Park.") + way);
    };
    if (!isBehind && (std::abs(spot.x) > MostAside() || std::abs(spot.z) < MostAlong))
        return OutAgain(text(spot.x > 0 ? "Right" : "Left"));
    return spot.z > 0 ? Notice::Of(text("Forward")) : OutAgain(text("Back"));
}

// The first time, it names what the driver has to press. Where little room is, the way out may lead forwards. Nobody is sent into
// a car behind him.
Notice MainParker::OutAgain(const LocalisableText& text)
{
    isWayOutTaken = eitherWay && CityDrivers::Get().HasCarBehind(*PlayerCar());
    if (isWayOutTaken) return Notice::Of("Rules.BackUp.Wait").While(this, [this] { return isWayOutTaken; });
    return !eitherWay || std::exchange(hasToldReverse, true) ? Notice::Of(text) : WithWayBack(text);
}

// Once for each time that the car comes in. It's over once the car stands well, too: then the level switches the goal off.
void MainParker::Ask(const Notice& notice, Condition isSo)
{
    const auto hud = DrivingHud::Instance();
    if (!hud || std::exchange(hasAsked, true)) return;
    const auto isWanted = [this, isSo = std::move(isSo)] {
        return IsRunning() && PlayerCar() && isSo(*this, *PlayerCar());
    };
    hud->ShowNotificationPanel(Mood::Calm, notice.While(this, isWanted).Important());
}

void MainParker::CarLeft()
{
    if (--checks == 0) hasAsked = false;
}

// The bay's own axis lies across it.
bool MainParker::IsInReverse(const Object& car) const
{
    const float difference = Repeat(car.Angles().y - Owner().Angles().y, 360);
    return difference > 60 && difference < 120;
}

Routine MainParker::fullParked()
{
    bool isReached = false, isMeant = false;
    for (; checks == 1; co_await Seconds(0.1f))
    {
        // On whichever side of the street, but not coming towards it; and where it can't be seen, only along its street.
        const Object* car = PlayerCar();
        const float alike = myCheckPoint ? 0 : 0.7f;
        if (car && Owner().Get<MissedGoal>() && glm::dot(car->Forward(), Owner().Forward()) < alike) continue;
        isMeant = true;
        if (isEndSpot && PlayerVelocity() >= RestingSpeed) continue;
        const auto level = LevelController::Instance();
        if (level && !level->IsUndecided()) continue; // a wreck has slid into it, and may yet drive on
        // Nobody takes the whole way in reverse. Whoever has missed the flag and backs up to it has it.
        if (car && !isEndSpot && RollsBack(*car) && glm::dot(car->Forward(), Owner().Forward()) < 0)
        {
            Ask(Notice::Of("Rules.Forward"),
                [](const MainParker& flag, const Object& car) { return flag.checks > 0 && RollsBack(car); });
            continue;
        }
        if (const float ahead = car ? car->ToLocal(Owner().Position()).z : 0; reach > 0 && std::abs(ahead) > reach)
        {
            Ask(Notice::Of(ahead > 0 ? "Rules.Park.Forward" : "Rules.Park.Back"));
            continue;
        }
        Report();
        isReached = true;
        if (!isEndSpot) break;
    }
    if (isEndSpot && isMeant && !isReached) Ask(Notice::Of("Rules.StopAtFlag"), &MainParker::MayBackUp);
}

void MainParker::Report()
{
    if (!IsEnabled()) return; // the level has switched it off: it is done
    VehicleParked();
    hasAsked = false;
    const auto level = LevelController::Instance();
    if (!level) return;
    const bool isLast = myParkingNumber == level->numberOfParkings - 1 && !LastMessage.Data.empty();
    const bool isHalfOut = !isLast && HasWheelOutside();
    if (isHalfOut) drive::HasFlaw("Rules.Park.HalfOut");
    if (reverseDirection) judge::NameFirst(Notice::Of("Rules.Park.BackedIn"));
    const LocalisableText told = isLast      ? LastMessage
                                 : isHalfOut ? LocalisableText::CreateLocalised("Rules.Park.HalfOut")
                                             : NotificationMessage;
    level->Parked(myParkingNumber, Notice::InCapitals(told), true);
}

bool MainParker::HasWheelOutside() const
{
    constexpr float HalfWidth = 1.3f; // metres of a bay, and a little
    constexpr Vector3 Wheels[] = {{-0.85f, 0, 1.4f}, {0.85f, 0, 1.4f}, {-0.85f, 0, -1.4f}, {0.85f, 0, -1.4f}};
    const Object* car = eitherWay ? PlayerCar() : nullptr;
    return car && std::ranges::any_of(Wheels, [&](Vector3 wheel) {
               return std::abs(Owner().ToLocal(car->ToWorld(wheel)).z) > HalfWidth;
           });
}

void MainParker::AskAgain()
{
    const auto level = LevelController::Instance();
    for (MainParker* goal : FindComponents<MainParker>(true))
    {
        if (goal->myParkingNumber != level->currentParkingNumber) continue;
        if (level->currentParkingspot) level->currentParkingspot->SetActive(false);
        level->currentParkingspot = goal->Owner();
        goal->SetEnabled(true);
        goal->Owner().SetActive(true);
    }
}

void ParkCheck::OnCreate()
{
    mp = Owner().GetInParents<MainParker>();
    if (mp) ++mp->zones;
}

void ParkCheck::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || ++touched != 1 || ++mp->checks != 1) return;
    if (mp->_checkpoint)
    {
        StopRoutines();
        StartRoutine(mp->fullParked());
    }
    else if (EndsARace())
        drive::PlayerArrived();
}

void ParkCheck::OnTriggerStay(Collider& other)
{
    if (IsPlayerCar(other) && !mp->_checkpoint) mp->SingleColliderPark();
}

void ParkCheck::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other) && touched > 0 && --touched == 0) mp->CarLeft();
}

// Whoever stands in a zone that goes away doesn't drive out of it.
void ParkCheck::OnDisable()
{
    if (std::exchange(touched, 0) > 0 && mp) mp->CarLeft();
}

bool ParkCheck::EndsARace() const
{
    const auto level = LevelController::Instance();
    return level && KRVGameConstants::gameMode == GameMode::Challenge &&
           mp->myParkingNumber == level->numberOfParkings - 1;
}
