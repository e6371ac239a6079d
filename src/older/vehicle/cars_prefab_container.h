// Keep templates of cars at hand through all scenes.
#pragma once

#include "framework/game/singleton.h"

class CarsPrefabContainer : public SingletonPersistant<CarsPrefabContainer>
{
    COMPONENT(CarsPrefabContainer)

public:
    std::vector<Ref<Object>> allCars;
};

// Those that are downloaded.
class CarsPrefabContainerBundle : public SingletonPersistant<CarsPrefabContainerBundle>
{
    COMPONENT(CarsPrefabContainerBundle)

public:
    bool lockedBuild = false, deleteData = false;
    std::vector<Ref<Object>> allCars;
};
