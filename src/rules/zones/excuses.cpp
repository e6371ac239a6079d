#include "rules/zones/excuses.h"

#include "city/road_graph.h"
#include "rules/player_car.h"

SCENE_FIELDS(BackingUp)
SCENE_FIELDS(HillStart)
SCENE_FIELDS(OtherWay, detector)
SCENE_NEEDS(OtherWay, detector)
SCENE_FIELDS(LaneBeside, passed)
SCENE_FIELDS(TurnRestriction, isExitArea, oneWay)

// In reverse gear: whoever only brakes has still driven in.
bool BackingUp::Holds(VehicleControl& car) { return car.Backward || car.reverseGearActive; }

bool HillStart::Holds(VehicleControl& car)
{
    // The flag there is still to be stopped at: whoever has passed it may let the car roll back to it.
    constexpr float Near = 15; // metres
    const auto level = LevelController::Instance();
    const Object* goal = level ? level->currentParkingspot.Get() : nullptr;
    const bool isAwaited = goal && glm::distance(goal->Position(), Owner().Position()) < Near;
    return isAwaited || BackingUp::Holds(car) || ComesForward(Owner());
}

bool OtherWay::Holds(VehicleControl&) { return !detector->isActive; }

void LaneBeside::OnFixedStep()
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object *car = PlayerCar(), *situation = Owner().Parent();
    if (!roads || !car || !situation) return;
    const int lane = roads->NearestLane(car->Position(), car->Forward()).lane;
    const int closed = roads->NearestLane(situation->Position(), situation->Forward()).lane;
    if (lane == city::None || closed == city::None) return;
    const VehicleControl& blinkers = *LevelController::Instance()->myCar;
    wasBehind |= lane == closed;
    hasSignalledLeft |= blinkers.isLeftBlinkerOn;
    hasSignalledRight |= blinkers.isRightBlinkerOn;
    isFree = (roads->lanes[closed].left == lane && (hasSignalledLeft || !wasBehind)) ||
             (roads->lanes[closed].right == lane && (hasSignalledRight || !wasBehind));
}

bool LaneBeside::Holds(VehicleControl&)
{
    if (isFree) passed();
    return isFree;
}

void TurnRestriction::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    isActive = true;
    if (oneWay) oneWay->SetActive(true);
}

void TurnRestriction::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other) || !isExitArea || !Owner().Parent()) return;
    if (auto* detector = Owner().Parent()->Get<TurnRestriction>()) detector->isActive = false;
}
