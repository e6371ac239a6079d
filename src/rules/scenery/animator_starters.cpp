#include "rules/scenery/animator_starters.h"

#include "rules/player_car.h"

SCENE_FIELDS(AnimatorStarter)
SCENE_FIELDS(Train_Trigger, allTrainAnimators)
SCENE_FIELDS(FallingRocks_Trigger, allFallingRocksAnimators)
SCENE_FIELDS(OpenBridge_Trigger, allBridgeAnimators)
SCENE_FIELDS(Flaggers_Trigger, allFlaggerAnimators)
SCENE_FIELDS(BusStopTrigger, stop1, stop2, tailLights, colliderBus)
SCENE_OPERATIONS(BusStopTrigger, DisableTailLights)

void AnimatorStarter::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    for (const auto& animator : All())
        if (animator) animator->SetEnabled(true);
}

void OpenBridge_Trigger::OnStart()
{
    if (!allBridgeAnimators.empty()) return;
    if (Object* bridge = FindObjectWithTag("Drawbridge")) allBridgeAnimators.push_back(bridge->Get<Animator>());
}

// A second try brings another one of these, and finds the bridge down again.
void OpenBridge_Trigger::OnDestroy()
{
    for (const auto& bridge : allBridgeAnimators)
        if (bridge && bridge->IsEnabled()) bridge->Rewind(), bridge->SetEnabled(false);
}

void BusStopTrigger::OnTriggerEnter(Collider& other)
{
    constexpr float PullsOut = 10; // seconds
    if (!IsPlayerCar(other)) return;
    AnimatorStarter::OnTriggerEnter(other);
    if (tailLights) tailLights->SetActive(true);
    if (colliderBus) colliderBus->SetActive(true);
    CallLater("DisableTailLights", PullsOut);
    Ref(Get<BoxCollider>())->SetEnabled(false);
}

void BusStopTrigger::DisableTailLights()
{
    if (tailLights) tailLights->SetActive(false);
}
