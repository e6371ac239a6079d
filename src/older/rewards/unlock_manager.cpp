#include "older/rewards/unlock_manager.h"

#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/storage/preferences.h"

SCENE_FIELDS(carUnlockStats, minPlayerPrefs, maxPlayerPrefs, carNumber)
SCENE_FIELDS(CarAndLevelUnlockManager, notificationSprite, subHeader, allLevelSprites, allCarSprites, minMaxStarForCars,
             carStats, carStars)
SCENE_OPERATIONS(CarAndLevelUnlockManager, GetLatestUnlockedCar, GetLatestUnlockedCar2, CheckIfLevelIsAlreadyUnlocked,
                 CheckIfCarIsAlreadyUnlocked, GetNextLowerStars, GetNextHigherStars)

void CarAndLevelUnlockManager::OnStart()
{
    minMaxStarForCars.resize(std::max(minMaxStarForCars.size(), carStats.size()));
    for (size_t car = 0; car < carStats.size(); ++car)
    {
        const auto stored = [](size_t number) { return preferences::GetInt(fmt::format("unlock_car_{}", number)); };
        Vector3& limits = minMaxStarForCars[car];
        if (preferences::Has(carStats[car].minPlayerPrefs)) limits.x = static_cast<float>(stored(car + 1));
        if (preferences::Has(carStats[car].maxPlayerPrefs)) limits.y = static_cast<float>(stored(car + 2));
    }
}

void CarAndLevelUnlockManager::OnFrame()
{
    if (app::IsDevelopmentEditor() && input::WasKeyPressed("M")) log::Info("{}", GetLatestUnlockedCar2());
}

void CarAndLevelUnlockManager::CheckIfLevelIsAlreadyUnlocked() const { preferences::Save(); }

int CarAndLevelUnlockManager::GetNextLowerStars(int curStars) const
{
    int next = 0;
    for (const int stars : carStars)
        if (stars <= curStars) next = std::max(next, stars);
    return next;
}

int CarAndLevelUnlockManager::GetNextHigherStars(int curStars) const
{
    int next = 10000; // more than there are
    for (const int stars : carStars)
        if (stars > curStars) next = std::min(next, stars);
    return next;
}
