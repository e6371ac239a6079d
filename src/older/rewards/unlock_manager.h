// How many stars opened older cars, from one to the next. Cars and levels open by themselves today.
#pragma once

#include "engine/ui/sprite.h"
#include "framework/game/singleton.h"

struct carUnlockStats
{
    std::string minPlayerPrefs, maxPlayerPrefs; // keys: where they are stored, this car's limits are too
    int carNumber = 0;
};

class CarAndLevelUnlockManager : public framework::SingletonPersistant<CarAndLevelUnlockManager>
{
    COMPONENT(CarAndLevelUnlockManager)

public:
    Ref<engine::Sprite> notificationSprite;
    std::string subHeader;
    std::vector<Ref<engine::Sprite>> allLevelSprites, allCarSprites;
    std::vector<Vector3> minMaxStarForCars; // least and most stars
    std::vector<carUnlockStats> carStats;
    std::vector<int> carStars = std::vector<int>(32);

    int GetLatestUnlockedCar() const { return carStats.empty() ? 0 : carStats.front().carNumber; }
    int GetLatestUnlockedCar2() const { return 0; }
    void CheckIfLevelIsAlreadyUnlocked() const;
    void CheckIfCarIsAlreadyUnlocked() { subHeader.clear(); }
    int GetNextLowerStars(int curStars) const; // 0: none opens with so few
    int GetNextHigherStars(int curStars) const;

private:
    void OnStart() override;
    void OnFrame() override;
};
