/*
 * Brings people into a level in two ways. At the start each slot under the parent gets one person,
 * and slots near the focus are switched on. Apart from that, each frame compares the current road
 * graph with the one last filled: a change clears the crowd and builds another, otherwise the
 * living walkers are handed to the Bustle, which follows the focus.
 */
#include "traffic/people/smart_pedestrian_controller.h"

#include "city/front_door.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "traffic/driving/city_drivers.h"
#include "traffic/people/umbrella.h"

SCENE_FIELDS(SmartPedestrianController, pedestrianPrefabs, pedestrianParent, umbrella, number, seed)
SCENE_NEEDS(SmartPedestrianController, pedestrianPrefabs)

namespace
{
// Metres from the player.
constexpr float SlotsNear = 1000;

// Nearly everybody is asleep.
bool IsLate()
{
    // The night spans midnight, hence the "or" below: 23.5 and 5.9 are late, 6 is not. Without a
    // Daylight it counts as day.
    constexpr float Begins = 23, Ends = 6; // hours
    const Daylight* daylight = Daylight::Current();
    return daylight && (daylight->hour >= Begins || daylight->hour < Ends);
}

// Whether it hides a person who stands behind it: a house or a hill, but no lamp post, and nothing that may drive off.
bool Hides(const physics::Hit& hit)
{
    constexpr float Narrow = 3, Low = 2.2f; // metres
    if (!hit.collider || hit.collider->Body()) return false;
    // The extents are half sizes, so the limits are halved too. A wall along an axis, 10 metres
    // long and 1 thick, gives 0.5 against 1.5 and hides nobody.
    const Vector3 half = hit.collider->WorldBounds().extents;
    return std::min(half.x, half.z) > Narrow / 2 && half.y > Low / 2;
}

// Casts two rays from the camera, to points 0.6 metres to either side of the head. One that meets
// nothing that hides is enough, so a person just behind a corner already counts as seen.
bool IsSeen(Vector3 place)
{
    constexpr float Head = 1.6f, Side = 0.6f; // metres, to where a step ends the hiding
    const Camera* camera = Camera::Main();
    if (!camera || !camera->Sees({place + Up, Vector3(1)})) return false;
    const Vector3 eye = camera->Owner().Position(), aside = city::RightOf(Normalized(place - eye)) * Side;
    return std::ranges::any_of(std::array{-aside, aside}, [&](Vector3 side) {
        const Vector3 to = place + Up * Head + side - eye;
        const float away = glm::length(to);
        return std::ranges::none_of(physics::RaycastAll({eye, to / away}, away), Hides);
    });
}
}

void SmartPedestrianController::OnStart()
{
    chance = engine::random::Stream(seed);
    // Must come before the return below, as the city's crowd uses the list even without slots and
    // doesn't check for null.
    std::erase(pedestrianPrefabs, nullptr);
    if (pedestrianPrefabs.empty() || !pedestrianParent) return;
    for (Object* slot : std::vector(pedestrianParent->Children())) FillSlot(*slot);
    UpdatePedestrians();
}

// The last template only comes where it is the only one.
void SmartPedestrianController::FillSlot(Object& slot)
{
    // Three templates give 2, which leaves out the last; a single one gives max(0, 1) = 1.
    const size_t count = std::max<size_t>(pedestrianPrefabs.size() - 1, 1);
    Object& person = Instantiate(*pedestrianPrefabs[chance.Below(count)], &slot, [](Object& copy) {
        if (!copy.Get<SmartPedestrian>()) copy.Add<SmartPedestrian>();
    });
    for (const Object* child : slot.Children())
        if (child->Get<WaypointsContainer>() && !child->Children().empty())
            person.SetPosition(child->Children().front()->Position());
    pedestrians.emplace_back(slot);
}

void SmartPedestrianController::UpdatePedestrians()
{
    for (const Ref<Object>& slot : pedestrians)
        if (slot && glm::distance(slot->Position(), CityDrivers::Focus()) < SlotsNear) slot->SetActive(true);
}

// ---- The pavements of the city

void SmartPedestrianController::OnFrame()
{
    if (number <= 0 || pedestrianPrefabs.empty()) return;
    if (const auto* now = city::RoadGraph::Current(); now != roads) return FillCity(now);
    if (!bustle) return;
    // Listed anew each frame, as the pointers lead into components that may be gone by the next.
    bustle->people.clear();
    for (const auto& one : crowd)
        if (one) bustle->people.push_back(&one->walker);
    bustle->Follow(CityDrivers::Focus(), time::Delta());
}

void SmartPedestrianController::FillCity(const city::RoadGraph* city)
{
    Empty();
    // Noted before the returns below, so that a city without walkways isn't tried again in each
    // frame.
    roads = city;
    if (!city) return;
    const bool isRace = drive::IsRace(); // then all stay on the pavements
    traffic::Walkways ways = traffic::Walkways::Of(*city, !isRace);
    if (ways.ways.empty()) return;
    bustle = std::make_unique<traffic::Bustle>(std::move(ways), chance.Below(0));
    bustle->isSeen = IsSeen;
    for (const city::FrontDoor* door : city::FrontDoor::All())
        bustle->doors.push_back({door->Threshold(), door->Owner().Forward()});
    bustle->Follow(CityDrivers::Focus(), 0);
    // AddPerson needs the Bustle made above. The division drops the rest: late at night 20 people
    // become 3, and 5 become none.
    for (int i = 0; i < (IsLate() ? number / 6 : number); ++i) AddPerson(i);
}

// Detaches the walkers before the Bustle goes, which took over the walkways; Walking skips a
// walker without ways.
void SmartPedestrianController::Empty()
{
    for (const auto& one : std::exchange(crowd, {}))
        if (one)
        {
            one->walker.ways = nullptr; // the object may live a moment longer
            Destroy(&one->Owner());
        }
    bustle.reset();
}

SmartPedestrian& SmartPedestrianController::AddPerson(int which)
{
    // All of them come equally often.
    const Object& looks = *pedestrianPrefabs[which % pedestrianPrefabs.size()];
    SmartPedestrian* added = nullptr;
    Instantiate(looks, &Owner(), [&](Object& copy) {
        added = copy.Get<SmartPedestrian>();
        if (!added) added = &copy.Add<SmartPedestrian>();
        traffic::Walker& walker = added->walker;
        // Small people walk slower: a scale of 0.6 gives 0.69 to 0.9 metres per second.
        walker.pace = copy.LocalScale().y * chance.Float(1.15f, 1.5f);
        walker.looks = which % static_cast<int>(pedestrianPrefabs.size());
        bustle->Add(walker);
        copy.SetPosition(walker.position);
    });
    crowd.emplace_back(added);
    const bool likesRain = which % 5 == 0;
    if (umbrella && WetGround::Current() > 0 && !likesRain)
        Instantiate(*umbrella, &added->Owner()).Get<Umbrella>()->Choose(which);
    return *added;
}
