#include "freedrive/stars/star_spawner.h"

#include "city/road_graph.h"
#include "core/state/neighbours.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "play/hud/ui_manager.h"
#include "play/level/game_play_manager.h"
#include "rules/player_car.h"

SCENE_FIELDS(StarSpawner, places, starToSpawn, bluprintSpawn)
SCENE_NEEDS(StarSpawner, starToSpawn, bluprintSpawn)
SCENE_FIELDS(StarPickup)

using namespace KRVGameConstants;

void StarSpawner::OnStart() { StartRoutine(Spawn()); }

Routine StarSpawner::Spawn()
{
    for (;;)
    {
        co_await Seconds(static_cast<float>(std::max(starRespawnTime.Get(), 1)));
        SpawnRandomStar();
    }
}

std::vector<Vector3> StarSpawner::PlacesAhead() const
{
    constexpr float Near = 10, Far = 80, Aside = 7, Above = 6, Apart = 5; // metres
    std::vector<Vector3> ahead;
    const Object* car = PlayerCar();
    if (!car) return ahead;
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const auto isOncoming = [&](Vector3 place) {
        const city::LanePlace lane = roads ? roads->NearestLane(place) : city::LanePlace();
        return lane && glm::dot(roads->WayOf(lane), car->Forward()) < 0;
    };
    std::ranges::copy_if(places, std::back_inserter(ahead), [&](Vector3 place) {
        const Vector3 from = car->ToLocal(place);
        return from.z > Near && from.z < Far && std::abs(from.x) < Aside && std::abs(from.y) < Above &&
               !isOncoming(place) && std::ranges::none_of(spawnedStars, [&](const auto& star) {
                   return star && glm::distance(star->Position(), place) < Apart;
               });
    });
    return ahead;
}

void StarSpawner::SpawnRandomStar()
{
    constexpr float Height = 1; // metres above the road
    constexpr float ShareOfBlueprints = 0.3f;
    const auto free = std::ranges::find_if(spawnedStars, [](const auto& star) { return !star; });
    if (neighbours.IsMissionActive() || free == spawnedStars.end()) return;
    const auto ahead = PlacesAhead();
    if (ahead.empty()) return;
    const Vector3 place = random::Pick(ahead);
    const auto road = physics::Raycast({place + Up, -Up});
    const bool isBlueprint = free == spawnedStars.begin() + 1 && random::Chance(ShareOfBlueprints);
    *free = Instantiate(isBlueprint ? *bluprintSpawn : *starToSpawn, (road ? road->point : place) + Up * Height,
                        PlayerCar()->Rotation()); // its picture looks at the driver
}

void StarPickup::OnStart() { DestroyLater(&Owner(), static_cast<float>(starSelfDestructTime)); }

void StarPickup::OnFrame()
{
    if (neighbours.IsMissionActive()) Owner().Destroy();
}

// Other cars drive over it.
void StarPickup::OnTriggerEnter(Collider& other)
{
    if (other.Owner().HasTag("ai")) return Owner().Destroy();
    if (!IsPlayerCar(other)) return;
    FreeDriveCoinValue = random::Int(freeDriveStartCoins, std::max(freeDriveStartCoins.Get(), freeDriveEndCoins - 1));
    PayOut({PriceOptions::COINS, FreeDriveCoinValue});
    coinsEarned_OpenWorld += FreeDriveCoinValue;
    earnedOnRoad += FreeDriveCoinValue;
    if (const auto level = GamePlayManager::Instance())
    {
        ++level->starCollectedInFreeDrive;
        level->totalFreeDriveCoinsEarned += FreeDriveCoinValue;
    }
    UIManager::PlayCoinAnimation();
    Owner().Destroy();
}
