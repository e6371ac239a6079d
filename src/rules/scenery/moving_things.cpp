#include "rules/scenery/moving_things.h"

#include "engine/core/time.h"
#include "engine/storage/preferences.h"
#include "rules/player_car.h"

SCENE_FIELDS(RockFall)
SCENE_FIELDS(RockFallTrigger)
SCENE_FIELDS(Gateentry, atStartOpen, isRight)
SCENE_OPERATIONS(Gateentry, toggleGate)
SCENE_FIELDS(ToggleGates, gates)
SCENE_FIELDS(GatePassScript, exitpass, autoOpen, isEntryStopper)
SCENE_NEEDS(GatePassScript, exitpass)
SCENE_FIELDS(Key, myNumber, speed)

void RockFall::Release(const Object& comer)
{
    auto* body = Get<RigidBody>();
    if (body && comer.HasTag("Car")) body->isKinematic = false;
}

void RockFallTrigger::OnTriggerEnter(Collider& other)
{
    if (auto* rock = Owner().Parent() ? Owner().Parent()->Get<RockFall>() : nullptr) rock->Release(other.Owner());
}

void Gateentry::toggleGate() { Play(!atStartOpen); }

void Gateentry::Play(bool open)
{
    const char* closed = isRight ? "close" : "closeleft";
    Ref(Get<Animator>())->Play(open ? isRight ? "openright" : "openleft" : closed);
}

void ToggleGates::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    for (const auto& gate : gates) gate->toggleGate();
}

void GatePassScript::OnStart() { exitpass->Play(isEntryStopper ? "idel2" : "idel"); }

void GatePassScript::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    exitpass->Play(autoOpen && isEntryStopper ? "Entry_Stoper_Animation" : "Exit_Stoper_Animation");
    if (!autoOpen) Owner().Destroy();
}

void GatePassScript::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other) && autoOpen) OnStart();
}

void Key::OnStart()
{
    if (preferences::GetInt(Name()) == 1) Owner().Destroy();
}

void Key::OnFrame()
{
    Owner().SetLocalRotation(Owner().LocalRotation() * AngleAxis(speed * time::Delta(), engine::Up));
}

void Key::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    preferences::SetInt(Name(), 1);
    preferences::Save();
    Owner().Destroy();
}
