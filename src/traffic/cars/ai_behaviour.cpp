#include "traffic/cars/ai_behaviour.h"

#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "economy/score_manager.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(AIBehaviour, isFrontDetector, isEmergencyVehicle, reason)
SCENE_OPERATIONS(AIBehaviour, StopCar)

namespace
{
// Zones of others on the road; those that stand still don't count.
bool IsCar(const Collider& other, bool onlyPlayer)
{
    return other.Body() && (other.Owner().HasTag("Car") || (!onlyPlayer && other.Owner().HasTag("ai")));
}
}

void AIBehaviour::CoreStart()
{
    myCar = Owner().GetInParents<SmartAICar>();
    CallLater("StopCar", 1);
}

// The car itself is the cause, so that it takes no other reason along when it wakes.
void AIBehaviour::StopCar()
{
    if (myCar) myCar->Hold(*myCar);
}

void AIBehaviour::WakeUp()
{
    if (myCar->HasArrived()) return;
    myCar->isActive = true;
    myCar->Release(*myCar);
}

void AIBehaviour::CoreUpdate()
{
    if (myCar && myCar->HasArrived()) StopCar();
}

void AIBehaviour::OnTriggerEnter(Collider& other)
{
    OnTriggerStay(other);
    if (!myCar || !isFrontDetector || !isEmergencyVehicle || !IsCar(other, true)) return;
    FinePlayer(reason);
}

void AIBehaviour::FinePlayer(const LocalisableText& reason)
{
    const int penalty = KRVGameConstants::RoadSignsCoinsPenalty;
    ScoreManager::UpdateCoinBalance(-penalty);
    drive::Fined(penalty);
    if (const auto hud = DrivingHud::Instance()) hud->ShowRewardPenaltyNotification(-penalty, Notice::Of(reason));
}

void AIBehaviour::OnTriggerStay(Collider& other)
{
    if (!myCar || !IsCar(other, isFrontDetector)) return;
    if (isFrontDetector)
        myCar->Hold(other);
    else
        WakeUp();
}

void AIBehaviour::OnTriggerExit(Collider& other)
{
    if (myCar && isFrontDetector) myCar->Release(other);
}
