// Put cars on show by their ids: in menus, on the screens of results and offers, out of crates.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

#include <functional>
#include <string>

class CarSpawner : public Component
{
public:
    Ref<Object> spawnpoint; // where cars stand; none: at this object

    using CarSpawned = std::function<void(Object& car)>;
    // At once, or later for a car that must be downloaded: then it needs the spawner to be there still.
    void InstantiateVehiclePrefab(const std::string& name, CarSpawned OnCarSpawned);

    Ref<Object> carToDisplay; // the last one that was downloaded

protected:
    Object* SpawnPackaged(const std::string& name);
    virtual Object& Place(const Object& carprefab, const std::string& name);
};

// Begins with the player's own car. Its nose stands where that of a small car would, however long it is. While it is still to be
// downloaded, another one stands there.
class CarSpawnerMainMenu : public CarSpawner
{
    COMPONENT(CarSpawnerMainMenu)

public:
    bool tellsOfStandIn = false; // once a run
    float farther = 0;           // metres, for each that a car is higher than a van: a title would cover it

private:
    void OnStart() override;
    Routine Await(std::string own);
    void Show(const Object& prefab);
    void Tell(const std::string& own, const std::string& notice);

    Ref<Object> shown;
    static inline bool hasTold = false;
};

// Small cars are shown larger where there is no spawn point.
class InstantiateVehicle : public CarSpawner
{
    COMPONENT(InstantiateVehicle)

public:
    using CarSpawner::InstantiateVehiclePrefab;
    Object* InstantiateVehiclePrefab(const std::string& name); // none for a car that must be downloaded

private:
    Object& Place(const Object& carprefab, const std::string& name) override;
};
