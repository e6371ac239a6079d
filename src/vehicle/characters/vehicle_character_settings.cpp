#include "vehicle/characters/vehicle_character_settings.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/physics/physics.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/car_seats.h"
#include "vehicle/characters/character_manager.h"
#include "vehicle/characters/free_drive_passengers.h"
#include "vehicle/characters/in_game_character_settings.h"
#include "vehicle/characters/ps_character_animation_settings.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

using namespace KRVGameConstants;

SCENE_FIELDS(VehicleCharacterSettings, initialPos, distanceToDoor)
SCENE_OPERATIONS(VehicleCharacterSettings, InstantiateCharacterInGame, StartCharacterParkingEntryAnim,
                 StartCharacterExitAnim, CheckAfterAnim)

Ref<VehicleCharacterSettings> VehicleCharacterSettings::Instance()
{
    const auto level = LevelController::Instance();
    const Ref<VehicleCharacterSettings> driven =
        level && level->myCar ? level->myCar->Get<VehicleCharacterSettings>() : nullptr;
    return driven ? driven : Newest::Instance();
}

// ---- the places

// The side that the level, or the free drive, has chosen for getting in; a race has none, and keeps the authored one.
static VehicleSide StartSide()
{
    const auto sideOf = [](const auto& chooser) { return chooser ? chooser->StartVehicleSide : VehicleSide::LEFT; };
    switch (chapterMode)
    {
    case ChapterMode::Career: return sideOf(CharacterManager::Instance());
    case ChapterMode::FreeDrive: return sideOf(FreeDrivePassengers::Instance());
    default: return VehicleSide::RIGHT;
    }
}

Vector3 VehicleCharacterSettings::InitialPos() const
{
    Vector3 place = initialPos;
    if (const auto ground = physics::Raycast({Owner().ToWorld(initialPos), -Up}))
        place.y = Owner().ToLocal(ground->point).y;
    if (StartSide() == VehicleSide::LEFT) place.x = -place.x;
    return place;
}

// To the side where people get in, and so near that one sees who it is. Where a house stands in its place, it looks along the car.
static void LookAtDoor(const Object& car, float heading)
{
    constexpr Vector3 Away{0, 4.6f, -7}; // metres from the door
    constexpr float Clear = 3.4f;        // metres around it: houses have balconies and awnings
    const auto cameras = MyCarCamera::Instance();
    auto* top = cameras ? cameras->TopCamera() : nullptr;
    const auto* seats = car.Get<CarSeats>();
    if (!top || !seats) return;
    const float side = std::abs(heading) < 90 ? 1.0f : -1.0f;
    const Vector3 eyes = car.ToLocal(seats->eyes->Position()), door(side * std::abs(eyes.x) * 2, 1, eyes.z);
    const auto isAtHouse = [&](Vector3 place) {
        return std::ranges::any_of(physics::OverlapSphere(car.ToWorld(place), Clear, {}, physics::Triggers::Ignored),
                                   [](Collider* one) { return CastTo<BoxCollider>(one) && !one->Body(); });
    };
    Vector3 place;
    for (const float turn : {0, 15, 30, 40})
    {
        top->heading = heading + turn;
        place = door + AngleAxis(top->heading, Up) * Away;
        if (!isAtHouse(place)) break;
    }
    top->offset = AngleAxis(-top->heading, Up) * place;
    top->lookOffset = door;
}

Vector3 VehicleCharacterSettings::DoorPos() const
{
    const bool isRide = drive::IsFree() && OpenWorldVariables::isMissionActive && LevelController::Instance();
    if (isRide) LookAtDoor(Owner(), StartSide() == VehicleSide::RIGHT ? -45 : 135);
    const bool isDoorOnLeft = StartSide() == VehicleSide::RIGHT || (drive::IsFree() && !isRide);
    return InitialPos() + (isDoorOnLeft ? -Right : Right) * distanceToDoor;
}

// ---- the body

void VehicleCharacterSettings::OnCreate()
{
    Newest::OnCreate();
    MeasureBody();
}

void VehicleCharacterSettings::OnStart() { MeasureBody(); }

void VehicleCharacterSettings::MeasureBody()
{
    if (const auto* rig = Get<Cars>(); rig && rig->body) vehicleBound = rig->body->WorldBounds();
}

template <class F>
static std::shared_ptr<DynamicCarProperties> FindRecord(const std::string& carName, F&& asCompared)
{
    if (const auto catalogue = CarDynamicData::Instance())
        for (const auto& car : catalogue->SortedDynamicCars)
            if (asCompared(car->CarName) == asCompared(carName)) return car;
    return std::make_shared<DynamicCarProperties>();
}

std::shared_ptr<DynamicCarProperties> VehicleCharacterSettings::VehicleData() const
{
    const auto* rig = Get<Cars>();
    return FindRecord(rig ? rig->carName : "", std::identity());
}

std::shared_ptr<DynamicCarProperties> VehicleCharacterSettings::VehicleDataLevelEnd() const
{
    const auto* rig = Get<Cars>();
    const std::string name = rig ? rig->carName : "";
    log::Debug("myCar.carName : {}", name);
    return FindRecord(name, [](const std::string& text) { return text::ToUpper(text); });
}

// ---- the people of a lesson

void VehicleCharacterSettings::InstantiateCharacterInGame()
{
    const auto level = CharacterManager::Instance();
    if (!level || !level->InGameCharacter) return;
    Object& group = Instantiate(*level->InGameCharacter, &Owner());
    group.SetLocalScale(Vector3(1 / Owner().LocalScale().x));
    _characterManager = group.GetInChildren<InGameCharacterSettings>();
}

void VehicleCharacterSettings::StartCharacterEntryAnim(bool iscamera, float delayAnim)
{
    InGameCharacterSettings& group = *_characterManager;
    group.Group().SetActive(true);
    group.ToggleMesh(iscamera);
    group.SetStartEntryPositons();
    if (const auto views = MyCarCamera::Instance(); views && iscamera) views->WatchPassengers(true);
    if (iscamera) group.CallLater("StartCharacterCamera", delayAnim);
    group.StartRoutine(group.VehicleEnter(2 * delayAnim));
}

void VehicleCharacterSettings::StartCharacterParkingEntryAnim()
{
    InGameCharacterSettings& group = *_characterManager;
    group.Group().SetParent(&Owner());
    group.StartCharacterCamera();
    group.StartRoutine(group.VehicleEnter(0.2f));
}

void VehicleCharacterSettings::StartCharacterExitAnim()
{
    log::Debug("Character Exit anim");
    InGameCharacterSettings& group = *_characterManager;
    group.Group().SetActive(true);
    group.SetParkingEndPositions();
    group.StartCharacterCamera();
    group.StartRoutine(group.VehicleExit());
}

void VehicleCharacterSettings::CheckAfterAnim() { StartRoutine(CheckAfterAnimationEnd()); }

Routine VehicleCharacterSettings::CheckAfterAnimationEnd()
{
    log::Debug("CheckAfterAnimationEnd");
    co_await Seconds(1);
    const auto& spot = CharacterManager::Instance()->currentSettingsFromParking;
    if (spot && spot->parkType == ParkingType::EXIT && driveResult.Level_win_lose)
        co_return _characterManager->CallGameOver();
    _characterManager->StartCarCamera(1);
    _characterManager->ResetCharacter();
}
