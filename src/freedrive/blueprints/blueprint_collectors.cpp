#include "freedrive/blueprints/blueprint_collectors.h"

#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "engine/core/field_types.h"
#include "play/hud/ui_manager.h"
#include "rules/player_car.h"

SCENE_FIELDS(BlueprintCollector)
SCENE_OPERATIONS(BlueprintCollector, CollectBluePrint)
SCENE_FIELDS(CarSpecificBluePrintCollector, carCode, bluePrintIndex, blueprintData)
SCENE_NEEDS(CarSpecificBluePrintCollector, blueprintData)
SCENE_OPERATIONS(CarSpecificBluePrintCollector, CollectBlueprint)
SCENE_FIELDS(BluePrintsParent, bpParent)
SCENE_NEEDS(BluePrintsParent, bpParent)

using namespace KRVGameConstants;

// ---- The currency

void BlueprintCollector::OnStart()
{
    if (drive::IsFree()) DestroyLater(&Owner(), static_cast<float>(starSelfDestructTime));
}

void BlueprintCollector::OnFrame()
{
    if (neighbours.IsMissionActive()) Owner().Destroy();
}

// A star that lies in the same place goes; the player's car picks it up.
void BlueprintCollector::OnTriggerEnter(Collider& other)
{
    if (other.Owner().HasTag("Star"))
        (other.Owner().Parent() ? *other.Owner().Parent() : other.Owner()).Destroy();
    else if (IsPlayerCar(other))
        CollectBluePrint();
}

void BlueprintCollector::CollectBluePrint()
{
    PayOut({PriceOptions::BLUEPRINTS, 1});
    drive::FoundBluePrint();
    if (drive::IsFree()) ++bluePrintsEarned_Openworld;
    UIManager::PlayBpAnimation();
    Owner().Destroy();
}

// ---- Those of one car

static Stored<bool> IsBluePrintFound(const std::string& car, int index)
{
    return {fmt::format("{}_bp_{}", car, index), false};
}

void CarSpecificBluePrintCollector::OnStart()
{
    found.Add(this, &CarSpecificBluePrintCollector::HideIfFound);
    HideIfFound();
}

void CarSpecificBluePrintCollector::HideIfFound()
{
    if (IsCarUnlocked(carCode) || IsBluePrintFound(carCode, bluePrintIndex).IsSet()) Owner().SetActive(false);
}

void CarSpecificBluePrintCollector::OnTriggerEnter(Collider& other)
{
    if (IsPlayerCar(other)) CollectBlueprint();
}

void CarSpecificBluePrintCollector::CollectBlueprint()
{
    Stored<bool> isFound = IsBluePrintFound(carCode, bluePrintIndex);
    if (IsCarUnlocked(carCode) || isFound) return;
    {
        const preferences::Together find;
        Stored<int> count = BluePrintsOf(carCode);
        const int needed = blueprintData->CountForKey(carCode);
        isFound = true;
        count = count + 1;
        RareBluePrintsCollected = RareBluePrintsCollected + 1;
        if (needed > 0 && count >= needed) UnlockCar(carCode);
    }
    drive::FoundCarPart();
    found(carCode);
}

void BluePrintsParent::OnFrame()
{
    const bool isRide =
        neighbours.IsMissionActive() || OpenWorldVariables::isMissionActive; // until the passenger has paid
    if (drive::IsFree()) bpParent->SetActive(!isRide);
}
