/*
 * Leads the group of passengers through a ride. OnCreate gathers their animators and home places,
 * on which the other methods rely; coroutines then set animator parameters to send people in or
 * out, and the animation states answer through GettingIn and GettingOut. GettingIn sets off a
 * chain of delayed calls: the camera returns to the car, the driver is seated, the car starts, and
 * the display follows. While isWaitingAtPark is set, OnFrame keeps the people turned towards the
 * door.
 */
#include "vehicle/characters/in_game_character_settings.h"

#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/car_seats.h"
#include "vehicle/characters/character_manager.h"
#include "vehicle/characters/character_toggle_mesh.h"
#include "vehicle/characters/ground_probe.h"
#include "vehicle/characters/ps_character_animation_settings.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

#include <set>

using namespace KRVGameConstants;

SCENE_FIELDS(CharacterGroups, chars)
SCENE_FIELDS(InGameCharacterSettings, isRandomNoCharacters, staying, charGroups)
SCENE_OPERATIONS(InGameCharacterSettings, EnableAnimators, ResetAnimators, ToggleMesh, SetRandomChars,
                 SetCharacterParent, StartCharacterCamera, StartCarCamera, ShowArrow, ShowHUD, ResetCharacterDelayed,
                 ResetCharacter, LevelEnd, CallGameOver, LoadNextPoints)

void InGameCharacterSettings::OnCreate()
{
    Newest::OnCreate();
    InitialiseCharacter();
}

void InGameCharacterSettings::InitialiseCharacter()
{
    for (Animator* one : Owner().GetAllInChildren<Animator>())
    {
        Characters.emplace_back(one);
        // Noted before anybody moves, as ResetAnimators brings people back to these places.
        places[one] = {one->Owner().LocalPosition(), one->Owner().LocalRotation()};
    }
    log::Debug("Add collider {}", Characters.size());
    if (!isRandomNoCharacters) return;
    // Where one stays at home, the next takes that place, and comes along.
    for (size_t i = 2; i < Characters.size(); ++i)
        if (random::Int(0, 1) == 0)
        {
            // The first two people are never dropped, and no two neighbours are. Of four, at least
            // three come: if number 2 stays at home, number 3 slides into its place and the loop
            // ends.
            Characters[i]->Owner().SetActive(false);
            Characters.erase(Characters.begin() + static_cast<std::ptrdiff_t>(i));
        }
}

void InGameCharacterSettings::OnStart()
{
    SetStartEntryPositons();
    EnableAnimators(false);
    // The animators rest until this routine wakes them half a second later and takes the positions
    // anew.
    StartRoutine(EnableCharacters());
}

// The car has come to rest by then.
Routine InGameCharacterSettings::EnableCharacters()
{
    co_await Seconds(0.5f);
    EnableAnimators(true);
    SetStartEntryPositons();
}

void InGameCharacterSettings::OnFrame()
{
    // The accelerator, or a finger on the screen, makes them hurry.
    const bool isUrged = input::Axis("Vertical") > 0 || !input::Touches().empty();
    // This is the playback speed of the animation, so urging doubles it for everyone, whatever
    // they are doing.
    for (const auto& one : Characters) one->speed = isUrged ? 2 : 1;

    const auto car = VehicleCharacterSettings::Instance();
    if (!isWaitingAtPark || !car) return;
    const Vector3 door = car->DoorWorldPos();
    // The target lies at the person's own height, so people turn without leaning towards the door.
    for (const auto& one : Characters) one->Owner().LookAt({door.x, one->Owner().Position().y, door.z});
}

Vector3 InGameCharacterSettings::GetCharacterPosition() const { return Characters.front()->Owner().Position(); }

void InGameCharacterSettings::SetCharacterParent()
{
    // Moves the object two levels above the first person under the car, so the whole group rides
    // along. Needs at least one person, and a car.
    Characters.front()->Owner().Parent()->Parent()->SetParent(&VehicleCharacterSettings::Instance()->Owner());
}

// CharacterGettingOut counts up to this number to know when the last one has begun: three people
// with one staying make 2.
int InGameCharacterSettings::Leaving() const { return static_cast<int>(Characters.size() - staying.size()); }

void InGameCharacterSettings::EnableAnimators(bool flag)
{
    for (const auto& one : Characters) one->SetEnabled(flag);
}

void InGameCharacterSettings::ResetAnimators()
{
    for (const auto& one : Characters)
    {
        Object& person = one->Owner();
        if (!person.IsActive()) continue;
        one->SetBool("Enter", false);
        one->SetBool("GetOut", false);
        one->Rewind();
        // Gives up the seat before the person goes home, or it would still count as taken and
        // SeatOf would hand the same one out again.
        if (auto* seats = CarSeats::OfPlayer()) seats->Leave(*one);
        const Place& place = places[one.Get()];
        person.SetLocalPosition(place.position);
        person.SetLocalRotation(place.rotation);
    }
}

void InGameCharacterSettings::ToggleMesh(bool show)
{
    for (const auto& one : Characters)
        if (auto* meshes = one->Get<QPTScripts::CharacterToggleMesh>()) meshes->ToggleCharacter(show);
    if (const auto level = LevelController::Instance())
        level->timeToStartGame = static_cast<int>(time::SinceSceneLoad());
}

// ---- where they stand

void InGameCharacterSettings::SetStartEntryPositons()
{
    const auto car = VehicleCharacterSettings::Instance();
    if (!car) return;
    Group().SetLocalPosition(car->InitialPos());
    for (const auto& one : Characters) ground::Climb(one->Owner(), 1); // some stand on the pavement
}

void InGameCharacterSettings::SetEntryPositionFromParking(Vector3 point)
{
    isWaitingAtPark = true;
    // Leaves its parent first, so that the point and the level rotation hold in the world. The
    // reset comes last and puts people back at their places within the group.
    Group().SetParent(nullptr);
    Group().SetPlace(point, Quaternion(1, 0, 0, 0));
    Group().SetActive(true);
    ToggleMesh(true);
    ResetAnimators();
}

Vector3 InGameCharacterSettings::ExitPositonFromParking() const
{
    // A tenth of a metre is added on each axis, height included.
    return VehicleCharacterSettings::Instance()->DoorPos() + Vector3(0.1f);
}

void InGameCharacterSettings::SetParkingEndPositions()
{
    constexpr float Gap = 0.25f; // metres from one to the next
    const auto& level = CharacterManager::Instance();
    PSCharacterAnimationSettings& spot = *level->currentSettingsFromParking;
    const Vector3 exit = spot.EntryExitPos();
    Owner().SetLocalPosition(Vector3(0));
    Group().SetLocalPosition(ExitPositonFromParking());
    for (size_t i = 0; i < Characters.size(); ++i)
    {
        // The first stands at the door itself, the third half a metre from it.
        const float shift = Gap * static_cast<float>(i);
        Object& person = Characters[i]->Owner();
        person.SetLocalPosition(Forward * shift);
        // With the back to where they will go: they climb out backwards.
        const Vector3 away = person.Position() - exit - Vector3(shift, 0, shift);
        person.LookAt(person.Position() + Vector3(away.x, 0, away.z));
    }
    // If the goal lies on the other side than the one they got in by, the door's place is mirrored
    // across the car: x = -0.8 becomes 0.8. Only the group moves, so the gaps and the directions
    // set above remain.
    if (spot.Entry_Exit_side != level->StartVehicleSide)
        Group().SetLocalPosition(ExitPositonFromParking() * Vector3(-1, 1, 1));
}

// ---- getting in and out

Routine InGameCharacterSettings::VehicleEnter(float delay)
{
    // Set during the delay, so that people watch the door. It is cleared once they set off, or
    // OnFrame would go on turning them against the walk.
    isWaitingAtPark = true;
    co_await Seconds(delay);
    for (const auto& one : Characters)
    {
        if (!one->Owner().IsActive()) continue;
        one->SetTrigger("EnterCar");
        one->SetFloat("Speed", 0.2f);
    }
    isWaitingAtPark = false;
}

Routine InGameCharacterSettings::VehicleExit()
{
    co_await Seconds(0.2f);
    for (size_t i = 0; i < Characters.size(); ++i)
    {
        if (!Characters[i]->Owner().IsActive() || std::ranges::count(staying, Characters[i])) continue;
        // People climb out one after another: the first at 0.5 seconds, the second at 0.8, the
        // third at 1.1. Those who stay or are switched off cost no time, as they are skipped
        // before the wait.
        co_await Seconds(0.3f);
        Characters[i]->SetBool("GetOut", true);
    }
}

void InGameCharacterSettings::GettingIn()
{
    isWaitingAtPark = false;
    log::Debug("Character getting in");
    // Undoes any turn of the group, while the people in it keep their own.
    Group().SetLocalRotation(Quaternion(1, 0, 0, 0));
    StartCarCamera(0.5f);
}

void InGameCharacterSettings::GettingOut() { log::Debug("Character getting out"); }

// ---- before and after

void InGameCharacterSettings::StartCharacterCamera()
{
    if (const auto views = MyCarCamera::Instance()) views->WatchPassengers(true);
    if (const auto hud = DrivingHud::Instance(); hud && hud->onScreenUIPanel) hud->onScreenUIPanel->SetActive(false);
    if (const auto level = LevelController::Instance()) level->ShowCompass(false);
}

void InGameCharacterSettings::StartCarCamera(float delay)
{
    log::Debug("StartCarCam");
    // The switch back to the car happens in ShowArrow, after the delay; until then the view stays
    // as it is.
    CallLater("ShowArrow", delay);
}

void InGameCharacterSettings::ShowArrow()
{
    log::Debug("ShowArrow");
    if (const auto views = MyCarCamera::Instance()) views->WatchPassengers(false);
    // The driver is seated before the engine starts, so the car doesn't set off with an empty
    // seat.
    if (auto* seats = CarSeats::OfPlayer()) seats->SeatDriver();
    const auto car = VehicleCharacterSettings::Instance();
    if (auto* control = car ? car->Get<VehicleControl>() : nullptr) control->StartVehicle();
    // After GettingIn the display thus comes 2.5 seconds later: 0.5 until this method and 2 more.
    CallLater("ShowHUD", 2);
}

void InGameCharacterSettings::ShowHUD()
{
    log::Debug("Showing HUD");
    const auto level = LevelController::Instance();
    // They come when it begins; and it may have ended since.
    if (level && (level->currentGameState == AllGameStates::WAITING || !level->IsUndecided())) return;
    if (const auto hud = DrivingHud::Instance(); hud && hud->onScreenUIPanel) hud->onScreenUIPanel->SetActive(true);
    // Free drive gets its controls back here, but no compass.
    if (level && !drive::IsFree()) level->ShowCompass(true);
}

void InGameCharacterSettings::ResetCharacterDelayed(float duration) { CallLater("ResetCharacter", duration); }

void InGameCharacterSettings::ResetCharacter()
{
    // Stops the animators and begins the half-second wait anew, as at the start. The group is
    // hidden meanwhile, and its people are sent back to their places.
    EnableAnimators(false);
    StartRoutine(EnableCharacters());
    Owner().SetLocalPosition(Vector3(0));
    Owner().SetLocalAngles({0, -90, 0});
    ToggleMesh(false);
    ResetAnimators();
}

void InGameCharacterSettings::LevelEnd(float delay_GameOver) { CallLater("CallGameOver", delay_GameOver); }

// Passes through one more delayed call of zero seconds before the next scene is loaded.
void InGameCharacterSettings::CallGameOver() { CallLater("LoadNextPoints", 0); }

void InGameCharacterSettings::LoadNextPoints() { scenes::Load(SceneName::INTERIMSCREEN); }

// ---- who they are

void InGameCharacterSettings::SetRandomChars()
{
    for (const auto& [chars] : charGroups)
    {
        // A group with a single person has no choice to make and stays as it is. In the others
        // everybody is switched off first, so exactly one remains.
        if (chars.size() < 2) continue;
        for (const auto& one : chars) one->SetActive(false);
        random::Pick(chars)->SetActive(true);
    }
}

// Whether what `nameOf` answers for each active character differs; empty answers don't count.
template <class F>
static bool AllDiffer(const std::vector<CharacterGroups>& groups, F&& nameOf)
{
    std::set<std::string> names;
    for (const auto& [chars] : groups)
        for (const auto& one : chars)
            if (one->IsActive())
                if (const std::string name = nameOf(*one); !name.empty() && !names.insert(name).second) return false;
    return true;
}

bool InGameCharacterSettings::AreCharactersUnique() const
{
    // Compares the names of the objects, so two copies of the same person under different names
    // count as different.
    return AllDiffer(charGroups, [](const Object& one) { return one.name; });
}

bool InGameCharacterSettings::AreClothesUnique() const
{
    return AllDiffer(charGroups, [](const Object& one) -> std::string {
        // Somebody with none of these tags gives an empty answer, and so can't clash with anyone.
        const bool isMale = one.HasTag("MaleGroup1") || one.HasTag("MaleGroup2");
        const bool isFemale = one.HasTag("FemaleGroup1") || one.HasTag("FemaleGroup2");
        const auto* mesh = isMale || isFemale ? one.GetInChildren<MeshRenderer>() : nullptr;
        if (!mesh || !mesh->SharedMaterial()) return "";
        const bool isHair = isFemale && mesh->SharedMaterial()->name.find("female_hair") != std::string::npos;
        // The flag serves as an index: where the first material is hair, the clothes are taken
        // from material 1, otherwise from material 0.
        const Material* clothes = mesh->SharedMaterial(isHair);
        return clothes ? clothes->name : "";
    });
}
