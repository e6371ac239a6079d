#include "vehicle/characters/car_seats.h"

#include "city/road_graph.h"
#include "core/state/progress.h"
#include "engine/cameras/camera_brain.h"
#include "engine/core/time.h"
#include "engine/render/model_shape.h"
#include "framework/game/game_manager.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/character_manager.h"
#include "vehicle/characters/ground_probe.h"
#include "vehicle/characters/person.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(FacingCar)
SCENE_FIELDS(CarSeats, eyes, steeringWheel, doors, driver, doorOpens, doorShuts)
SCENE_NEEDS(CarSeats, eyes)
SCENE_FIELDS(WalkingToSeat, speed)
SCENE_FIELDS(WalkingAway, speed)
SCENE_FIELDS(TakingSeat, seconds)
SCENE_FIELDS(LeavingSeat, seconds)

namespace
{

// Metres, for people of the usual size.
constexpr Vector3 HipsBelowEyes{0, -0.66f, 0.04f}; // of a person who leans back
constexpr float RowGap = 0.84f;
constexpr Vector3 BesideDoor{0.56f, 0, -1.2f}; // from its hinge: out of its way while it opens
constexpr float BesideSeat = 1.0f;             // where there is no door

constexpr float WidestOpening = 64; // degrees
constexpr float DoorSpeed = 190;    // degrees per second

float Eased(float from, float to, float value)
{
    const float share = InverseLerp(from, to, value);
    return share * share * (3 - 2 * share);
}

// Of an arm that would hang down: it points along `down` instead, its front as far towards `front` as it can.
Quaternion HangingRotation(Vector3 down, Vector3 front)
{
    down = Normalized(down);
    return LookRotation(front - down * glm::dot(front, down), -down);
}

void PlayEffect(Sound* sound)
{
    if (GameManager* game = GameManager::Instance(); game && sound) game->PlayEffect(sound, 0.95f, 1.05f);
}

bool IsDriverOutside()
{
    const auto lesson = CharacterManager::Instance();
    return lesson && lesson->isCharacterVisibleatStart && lesson->StartVehicleSide == VehicleSide::LEFT &&
           KRVGameConstants::chapterMode == ChapterMode::Career;
}

}

CarSeats* CarSeats::OfPlayer()
{
    const auto car = VehicleCharacterSettings::Instance();
    return car ? car->Get<CarSeats>() : nullptr;
}

void CarSeats::OnStart()
{
    const Vector3 front = Owner().ToLocal(eyes->Position()) + HipsBelowEyes;
    for (size_t i = 0; i < seats.size(); ++i)
    {
        Seat& seat = seats[i];
        const float side = i % 2 ? 1.0f : -1.0f;
        seat.place = {side * std::abs(front.x), front.y, front.z - (i < 2 ? 0 : RowGap)};
        seat.doorstep = {seat.place.x + side * BesideSeat, 0, seat.place.z};
        const bool hasDoor = doors[i] && doors[i]->IsActive();
        seat.isThere = hasDoor || i < 2; // a coupe or a lorry has only the front ones
        if (!hasDoor) continue;
        seat.door = doors[i];
        seat.doorstep = Owner().ToLocal(seat.door->Position()) + BesideDoor * Vector3(side, 1, 1);
        seat.doorstep.y = 0;
    }
    isBus = seats[3].door && !seats[2].door;
    if (isBus) LeadThroughDoorway();
    if (LevelController::Instance() && !IsDriverOutside()) SeatDriver();
}

// The first rows of a bus stand behind its front wheels.
void CarSeats::LeadThroughDoorway()
{
    constexpr float Rows[] = {1.75f, 2.75f}, Apart = 0.25f; // metres behind the driver; of two people from the middle
    Seat &first = seats[1], &second = seats[3];
    const Vector3 middle = Owner().ToLocal((first.door->Position() + second.door->Position()) / 2.0f);
    first.doorstep = {middle.x + BesideDoor.x, 0, middle.z + Apart};
    second.doorstep = {middle.x + BesideDoor.x, 0, middle.z - Apart};
    first.place.z = seats[0].place.z - Rows[0];
    second.place.z = seats[0].place.z - Rows[1];
}

void CarSeats::SeatDriver()
{
    if (driver && seats.front().IsFree()) ShowFigure(seats.front(), *driver);
}

CarSeats::Seat* CarSeats::SeatOf(Animator& person, bool maybeOnOtherSide)
{
    Seat* nearest = nullptr;
    const Vector3 from = Owner().ToLocal(person.Owner().Position());
    for (Seat& seat : seats)
    {
        if (seat.taker == &person) return &seat;
        if (!seat.IsFree() || seat.Side() * from.x < 0) continue;
        if (!nearest || glm::distance(seat.doorstep, from) < glm::distance(nearest->doorstep, from)) nearest = &seat;
    }
    if (!nearest && maybeOnOtherSide)
    {
        const auto free = std::ranges::find_if(seats, &Seat::IsFree);
        if (free != seats.end()) nearest = &*free;
    }
    if (nearest) nearest->taker = &person;
    return nearest;
}

Vector3 CarSeats::StepTo(const Seat& seat, Vector3 from) const
{
    constexpr float Room = 0.5f, Reached = 0.1f; // metres
    const float front = BodyBounds(Get<Cars>()).Max().z + Room, side = from.x * seat.Side();
    const bool isPastCorner = side > std::abs(seat.doorstep.x) - Reached;
    if (isPastCorner || (side > 0 && from.z < front - Reached)) return seat.doorstep;
    return {from.z < front - Reached ? from.x : seat.doorstep.x, 0, front};
}

void CarSeats::Sit(Animator& person)
{
    Seat* seat = SeatOf(person);
    if (!seat) return;
    ShowFigure(*seat, person.Owner());
    seat->isDoorOpen = false;
}

void CarSeats::Leave(const Animator& person)
{
    for (Seat& seat : seats)
        if (seat.taker == &person)
        {
            if (seat.figure) seat.figure->Destroy();
            seat.figure = nullptr;
            seat.taker = nullptr;
            seat.isDoorOpen = false;
        }
}

void CarSeats::ShowFigure(Seat& seat, const Object& like)
{
    const auto* look = like.Get<Person>();
    if (!look) return;
    const bool isAtWheel = &seat == &seats.front() && steeringWheel;
    if (isAtWheel) leans = 0;
    seat.figure = Instantiate(*resources::Load<Object>("People/Person"), &Owner(), [&](Object& figure) {
        figure.Get<Person>()->model = look->model;
        figure.Get<Animator>()->controller =
            resources::Load<AnimatorController>(isAtWheel ? "People/Drive" : "People/Ride");
        figure.Get<Person>()->farFigure = nullptr; // which would stand
        figure.Find("Far")->SetActive(false);
        figure.SetLocalPosition(seat.place);
        figure.SetLocalScale(like.LocalScale());
    });
    // A tall hat takes room below the roof: whoever wears one slides down in the seat.
    constexpr float Headroom = 0.32f; // metres above the neck
    const auto* head = seat.figure->Find("Hips/Chest/Head")->Get<MeshRenderer>();
    const ModelShape* shape = head && !isBus ? head->Shape() : nullptr;
    const float taller = shape ? shape->bounds.Max().y - Headroom : 0;
    if (taller > 0) seat.figure->SetLocalPosition(seat.place - Up * taller);
}

void CarSeats::Place(Object& person, const Seat& seat, bool isLeaving) const
{
    // Past the open door, and in between the pillars; in a bus by the aisle. The height goes with the hips of the animation.
    const float share = Eased(0.2f, 0.92f, seat.way);
    const Vector3 corner =
        isBus && seat.door ? Vector3(0, 0, seat.doorstep.z) : Vector3(seat.doorstep.x, 0, seat.place.z);
    Vector3 place = Lerp(Lerp(seat.doorstep, corner, share), Lerp(corner, seat.place, share), share);
    place.y = Lerp(seat.doorstep.y, seat.place.y, Eased(0.12f, 0.84f, seat.way));
    const float turn = (isLeaving ? 90 : -90) * seat.Side() * (1 - Eased(0, 0.45f, seat.way));
    person.SetPlace(Owner().ToWorld(place), Owner().Rotation() * AngleAxis(turn, Up));
}

bool CarSeats::IsToOpen(const Seat& seat) const
{
    return isBus ? seats[1].isDoorOpen || seats[3].isDoorOpen : seat.isDoorOpen;
}

void CarSeats::OnFrame()
{
    for (Seat& seat : seats)
    {
        const float goal = IsToOpen(seat) ? WidestOpening : 0;
        if (!seat.door || seat.opening == goal) continue;
        if (seat.opening == 0) PlayEffect(doorOpens);
        seat.opening = MoveToward(seat.opening, goal, DoorSpeed * time::Delta());
        const bool turnsAboutBack = isBus && &seat == &seats[3];
        seat.door->SetLocalAngles({0, (turnsAboutBack ? 1 : -1) * seat.Side() * seat.opening, 0});
        if (seat.opening == 0) PlayEffect(doorShuts);
    }
}

// ---- the driver's hands

void CarSeats::OnLateFrame()
{
    const auto& figure = seats.front().figure;
    if (!figure || !steeringWheel) return;
    constexpr float Reach = 0.2f; // metres that his eyes may lean forward alone, with his hands at the wheel
    const auto views = MyCarCamera::Instance();
    const float lean = views && OfPlayer() == this ? std::max(views->Leans() - Reach, 0.0f) : 0;
    figure->SetLocalPosition(figure->LocalPosition() + Forward * (lean - std::exchange(leans, lean)));
    constexpr float HeadSize = 0.4f; // metres
    const auto* view = CameraBrain::Foremost();
    const bool isInHead =
        view && view->isMounted && view->follow && glm::distance(view->follow->Position(), eyes->Position()) < HeadSize;
    figure->Find("Hips/Chest/Head")->SetActive(!isInHead);
    LeadHand(*figure, false);
    LeadHand(*figure, true);
}

void CarSeats::LeadHand(Object& figure, bool isRight) const
{
    constexpr float UpperArm = 0.27f, Forearm = 0.31f; // metres to the elbow, and from there to the palm
    constexpr float WidestTurn = 60;                   // degrees; further on the wheel slides through the hands
    const char* upperName = isRight ? "Hips/Chest/ArmRight" : "Hips/Chest/ArmLeft";
    Object* upper = figure.Find(upperName);
    Object* lower = upper->Children().front();

    const float size = figure.Scale().y, side = isRight ? 1.0f : -1.0f;
    const float turned = DeltaAngle(0, steeringWheel->LocalAngles().z);
    const Quaternion slid = AngleAxis(Clamp(turned, -WidestTurn, WidestTurn) - turned, Forward);
    const Vector3 rim = steeringWheel->ToWorld(slid * Vector3(0.18f * side, 0.03f, -0.02f));

    const Vector3 shoulder = upper->Position();
    const float reach = Clamp(glm::distance(shoulder, rim), 0.1f, (UpperArm + Forearm) * size * 0.999f);
    const Vector3 ahead = Normalized(rim - shoulder);
    const Vector3 down = Normalized(-Owner().Up() + Owner().Right() * side * 0.5f);
    const Vector3 aside = Normalized(down - ahead * glm::dot(down, ahead)); // where the elbow points
    const float a = UpperArm * size, b = Forearm * size;
    const float along = (a * a - b * b + reach * reach) / (2 * reach);
    const Vector3 elbow = shoulder + ahead * along + aside * std::sqrt(std::max(0.0f, a * a - along * along));
    upper->SetRotation(HangingRotation(elbow - shoulder, rim - elbow));
    lower->SetRotation(HangingRotation(rim - elbow, shoulder - elbow));
}

// ---- the states

static CarSeats::Seat* SeatOf(Animator& person)
{
    auto* seats = CarSeats::OfPlayer();
    return seats ? seats->SeatOf(person) : nullptr;
}

// Little by little, and upright.
static void TurnTo(Object& person, Vector3 point)
{
    constexpr float TurnTime = 0.12f; // seconds
    const Vector3 way = point - person.Position();
    person.SetRotation(
        glm::slerp(person.Rotation(), LookRotation({way.x, 0, way.z}), Clamp01(time::Delta() / TurnTime)));
}

void WalkingToSeat::OnEnter(Animator& person)
{
    person.SetBool("AtDoor", false);
    // A coupe that stands the wrong way round has no free door where people wait.
    auto* seats = CarSeats::OfPlayer();
    if (seats && drive::IsFree()) seats->SeatOf(person, true);
}

void WalkingToSeat::OnUpdate(Animator& person)
{
    const auto car = VehicleCharacterSettings::Instance();
    if (!car) return;
    const auto* seat = SeatOf(person);
    Object& walker = person.Owner();
    const Vector3 door = seat ? car->Owner().ToWorld(seat->doorstep) : car->DoorWorldPos(), from = walker.Position();
    Vector3 goal = seat ? car->Owner().ToWorld(CarSeats::OfPlayer()->StepTo(*seat, car->Owner().ToLocal(from))) : door;
    goal.y = from.y;
    if (glm::distance(goal, walker.Position()) > 0.3f) TurnTo(walker, goal);
    walker.SetPosition(MoveToward(walker.Position(), goal, StrideOf(person, speed)));
    person.SetBool("AtDoor", glm::distance(walker.Position(), {door.x, from.y, door.z}) < 0.02f);
    ground::Climb(walker, StrideOf(person, speed));
}

static bool IsOnRoad(Vector3 place)
{
    const auto* roads = city::RoadGraph::Current();
    const auto lane = roads ? roads->NearestLane(place) : city::LanePlace();
    return lane && lane.apart < roads->lanes[lane.lane].width / 2;
}

void WalkingAway::OnUpdate(Animator& person)
{
    constexpr float Ahead = 1.5f; // metres
    Object& walker = person.Owner();
    // Beside the traffic one keeps to the car.
    if (const auto car = VehicleCharacterSettings::Instance(); car && IsOnRoad(walker.ToWorld({0, 0, Ahead})))
        TurnTo(walker, walker.Position() + car->Owner().Forward());
    walker.SetPosition(walker.Position() + walker.Forward() * StrideOf(person, speed));
    ground::Climb(walker, StrideOf(person, speed));
}

void FacingCar::OnUpdate(Animator& person)
{
    if (const auto car = VehicleCharacterSettings::Instance()) TurnTo(person.Owner(), car->Owner().Position());
}

void TakingSeat::OnEnter(Animator& person)
{
    auto* seat = SeatOf(person);
    if (!seat) return;
    seat->doorstep = CarSeats::OfPlayer()->Owner().ToLocal(person.Owner().Position());
    seat->way = 0;
    seat->isDoorOpen = true;
}

void TakingSeat::OnUpdate(Animator& person)
{
    auto* seat = SeatOf(person);
    if (!seat) return;
    seat->way = std::min(1.0f, seat->way + time::Delta() * person.speed / seconds);
    CarSeats::OfPlayer()->Place(person.Owner(), *seat, false);
}

void TakingSeat::OnExit(Animator& person)
{
    if (auto* seats = CarSeats::OfPlayer()) seats->Sit(person);
}

void LeavingSeat::OnEnter(Animator& person)
{
    auto* seats = CarSeats::OfPlayer();
    auto* seat = SeatOf(person);
    if (!seat) return;
    // In free drive the passenger may have been sent to the other side, where the pavement is.
    if (drive::IsFree() && seats->Owner().ToLocal(person.Owner().Position()).x * seat->Side() < 0)
    {
        seats->Leave(person);
        if (!(seat = SeatOf(person))) return;
    }
    if (seat->figure) seat->figure->Destroy();
    seat->figure = nullptr;
    seat->way = 1;
    seat->isDoorOpen = true;
}

void LeavingSeat::OnUpdate(Animator& person)
{
    auto* seat = SeatOf(person);
    if (!seat) return;
    seat->way = std::max(0.0f, seat->way - time::Delta() * person.speed / seconds);
    CarSeats::OfPlayer()->Place(person.Owner(), *seat, true);
}

void LeavingSeat::OnExit(Animator& person)
{
    if (auto* seats = CarSeats::OfPlayer()) seats->Leave(person);
}
