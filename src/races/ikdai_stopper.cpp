#include "races/ikdai_stopper.h"

#include "core/state/drive_result.h"
#include "core/state/remote_values.h"
#include "engine/core/time.h"
#include "races/rival_points.h"

SCENE_FIELDS(IKDAI_Stopper)
SCENE_OPERATIONS(IKDAI_Stopper, StopAICar, StartAICar)

void IKDAI_Stopper::OnCreate() { myTriggerCar = Owner().GetInParents<OpponentDriver>(); }

void IKDAI_Stopper::OnTriggerEnter(Collider& other)
{
    if (!myTriggerCar) return;
    if (auto* zone = other.Owner().Get<MultiplayerAICarFollowSigns>())
    {
        stopZone = zone;
        if (zone->stopCar)
        {
            zone->OnStopOver.Remove(this, &IKDAI_Stopper::StartAICar); // of an earlier zone
            zone->OnStopOver.Add(this, &IKDAI_Stopper::StartAICar);
            StopAICar();
        }
        zone->Pass();
    }
    if (auto* zone = other.Owner().Get<MultiplayerAICarFollowSpeedLimit>())
    {
        speedLimitZone = zone;
        if (zone->isEndPoint)
            Finish();
        else
            myTriggerCar->SetTopSpeed(zone->speedLimit);
        if (zone->followSign) EarnForRule(KRVGameConstants::RoadSignsPoints);
    }
    if (other.Owner().HasTag("TrafficCar"))
    {
        myTriggerCar->canStop = true;
        myTriggerCar->Hold(other);
    }
}

void IKDAI_Stopper::Finish()
{
    myTriggerCar->settings = {.resetWhenStuck = false, .resetToRoute = false};
    drive::RivalArrived();
    myTriggerCar->DriveToEndPoint();
}

void IKDAI_Stopper::OnTriggerExit(Collider& other)
{
    if (!myTriggerCar) return;
    if (other.Owner().HasTag("TrafficCar"))
    {
        myTriggerCar->Release(other);
        myTriggerCar->canStop = myTriggerCar->IsHeld();
    }
    if (speedLimitZone && !speedLimitZone->isEndPoint && &speedLimitZone->Owner() == &other.Owner())
        myTriggerCar->ResetTopSpeed();
}

void IKDAI_Stopper::StopAICar()
{
    if (!myTriggerCar) return;
    myTriggerCar->canStop = true;
    myTriggerCar->StopDriving();
    if (stopZone && stopZone->delay > 0) CallLater("StartAICar", stopZone->delay);
}

void IKDAI_Stopper::StartAICar()
{
    if (stopZone) stopZone->OnStopOver.Remove(this, &IKDAI_Stopper::StartAICar);
    if (!myTriggerCar) return;
    myTriggerCar->StartDriving();
    myTriggerCar->canStop = myTriggerCar->IsHeld();
}

void IKDAI_Stopper::OnDisable()
{
    if (!myTriggerCar) return;
    myTriggerCar->ResetTopSpeed();
    myTriggerCar->settings = {};
}
