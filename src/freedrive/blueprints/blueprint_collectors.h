// Blueprints on the road of the free drive. Common ones are a currency; others belong to one car each, which is not for sale:
// enough of them bring the car. All of them go out of the way of a passenger's trip.
#pragma once

#include "engine/core/event.h"
#include "engine/physics/collider.h"
#include "garage/blueprints/blueprint_data.h"

class BlueprintCollector : public Component
{
    COMPONENT(BlueprintCollector)

public:
    void CollectBluePrint();

private:
    void OnStart() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
};

class CarSpecificBluePrintCollector : public Component
{
    COMPONENT(CarSpecificBluePrintCollector)

public:
    std::string carCode;    // the car's id
    int bluePrintIndex = 0; // among those of the car: each is found once
    Ref<BlueprintDataSO> blueprintData;

    void CollectBlueprint();

    static inline Event<std::string> found; // one of this car

private:
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void HideIfFound();
};

class BluePrintsParent : public Component
{
    COMPONENT(BluePrintsParent)

public:
    Ref<Object> bpParent;

private:
    void OnFrame() override;
};
