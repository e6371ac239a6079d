#include "traffic/people/smart_pedestrian_controller.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/render/light.h"
#include "traffic/people/umbrella.h"

SCENE_FIELDS(SmartPedestrianController, pedestrianPrefabs, pedestrianParent, umbrella, number, seed)
SCENE_NEEDS(SmartPedestrianController, pedestrianPrefabs)

namespace
{
// Metres from the player.
constexpr float SlotsNear = 1000;
constexpr float Horizon = Crowd::Sight + 20; // beyond it people are needed elsewhere
constexpr float Doorstep = 8;                // nobody appears closer than that
constexpr float Journey = 60;                // in one frame: the player has been put somewhere else
}

void SmartPedestrianController::OnStart()
{
    chance = engine::random::Stream(seed);
    std::erase(pedestrianPrefabs, nullptr);
    if (pedestrianPrefabs.empty() || !pedestrianParent) return;
    for (Object* slot : std::vector(pedestrianParent->Children())) FillSlot(*slot);
    UpdatePedestrians();
}

// The last template only comes where it is the only one.
void SmartPedestrianController::FillSlot(Object& slot)
{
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
        if (slot && glm::distance(slot->Position(), Crowd::Focus()) < SlotsNear) slot->SetActive(true);
}

// ---- The pavements of the city

void SmartPedestrianController::OnFrame()
{
    if (number <= 0 || pedestrianPrefabs.empty()) return;
    const Vector3 last = std::exchange(focus, Crowd::Focus());
    if (const auto* roads = city::RoadGraph::Current(); roads != ways.roads) return FillCity(roads);
    if (crowd.empty()) return;
    if (glm::distance(last, focus) > Journey)
    {
        for (const auto& one : crowd) PutSomewhere(one->walker, Doorstep, Crowd::Sight);
        return;
    }
    // A few in each frame: whoever has been left behind comes again farther on.
    constexpr size_t Each = 8;
    const Vector3 heading = focus - last;
    for (size_t i = 0; i < std::min(Each, crowd.size()); ++i)
        if (SmartPedestrian* one = crowd[turn++ % crowd.size()];
            one && glm::distance(one->walker.position, focus) > Horizon)
            PutSomewhere(one->walker, Crowd::Sight, Horizon, heading);
}

void SmartPedestrianController::FillCity(const city::RoadGraph* roads)
{
    for (const auto& one : std::exchange(crowd, {}))
        if (one) Destroy(&one->Owner());
    const bool isRace = KRVGameConstants::gameMode == GameMode::Challenge; // then all stay on the pavements
    ways = roads ? traffic::Walkways::Of(*roads, !isRace) : traffic::Walkways();
    around.clear();
    if (ways.ways.empty()) return;
    for (int i = 0; i < number; ++i) AddPerson(i);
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
        walker.pace = copy.LocalScale().y * chance.Float(1.15f, 1.5f);
        walker.side = chance.Float(0.1f, 0.55f);
        walker.chance = static_cast<uint32_t>(chance.Below(0));
        if (!PutSomewhere(walker, Doorstep, Crowd::Sight))
            walker.Enter(ways, which % static_cast<int>(ways.ways.size()), false, 0);
        copy.SetPosition(walker.position);
    });
    crowd.emplace_back(added);
    const bool likesRain = which % 5 == 0;
    if (umbrella && WetGround::Current() > 0 && !likesRain)
        Instantiate(*umbrella, &added->Owner()).Get<Umbrella>()->Choose(which);
    return *added;
}

// Many walk where many streets meet, as around the market; few out in the fields.
float SmartPedestrianController::Bustle(Vector3 place) const
{
    constexpr float Near = 150, Usual = 5; // metres, junctions
    const auto near = std::ranges::count_if(ways.roads->junctions, [&](const city::Junction& junction) {
        return glm::distance(junction.position, place) < Near;
    });
    return std::clamp(static_cast<float>(near) / Usual, 0.2f, 1.5f);
}

void SmartPedestrianController::FindWays()
{
    searched = focus;
    around.clear();
    float length = 0;
    for (int i = 0; i < std::ssize(ways.ways); ++i)
    {
        const traffic::Walkway& way = ways.ways[i];
        if (way.IsOverRoad() ||
            glm::distance(way.line.At(way.line.Length() / 2), focus) > Horizon + way.line.Length() / 2)
            continue;
        around.emplace_back(length += way.line.Length() * Bustle(way.line.At(way.line.Length() / 2)), i);
    }
}

// Where few streets are, as at the gates of the city, few people walk: else they would never let a car over a crossing.
bool SmartPedestrianController::IsCrowded() const
{
    constexpr float Room = 15; // metres of pavement for each
    const auto here = std::ranges::count_if(
        crowd, [&](const auto& one) { return one && glm::distance(one->walker.position, focus) < Horizon; });
    return static_cast<float>(here) * Room > around.back().first;
}

// Anywhere on the pavements that is so far from the player, and rather where he is heading. False where there is no room.
bool SmartPedestrianController::PutSomewhere(traffic::Walker& walker, float nearest, float farthest, Vector3 heading)
{
    constexpr float Moved = 15; // metres
    constexpr int Tries = 24, Choices = 2;
    if (around.empty() || glm::distance(searched, focus) > Moved) FindWays();
    if (around.empty() || IsCrowded()) return false;
    struct
    {
        int way = city::None;
        float at = 0, ahead = 0;
    } best;
    int found = 0;
    for (int i = 0; i < Tries && found < Choices; ++i)
    {
        const float metres = chance.Float(0, around.back().first);
        const int way = std::ranges::lower_bound(around, metres, {}, &std::pair<float, int>::first)->second;
        const float length = ways.ways[way].line.Length(), at = chance.Float(0, length);
        const Vector3 to = ways.ways[way].line.At(at) - focus;
        const float distance = glm::length(to);
        if (distance < nearest || distance > farthest) continue;
        ++found;
        if (const float ahead = glm::dot(to, heading); best.way == city::None || ahead > best.ahead)
            best = {way, at, ahead};
    }
    if (best.way == city::None) return false;
    const bool back = chance.Below(2) == 0;
    walker.Enter(ways, best.way, back, back ? ways.ways[best.way].line.Length() - best.at : best.at);
    return true;
}

void SmartPedestrianController::OnDestroy()
{
    for (const auto& one : crowd)
        if (one) one->walker.ways = nullptr; // they may live a moment longer
}
