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
SCENE_FIELDS(Tow_Trigger)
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

void Tow_Trigger::OnTriggerEnter(Collider& other)
{
    if (towed || !other.Owner().HasTag("Tow_car")) return;
    towed = other.Owner().GetInParents<RigidBody>();
    if (towed) bar = towed->Owner().ToLocal(last = Owner().Position());
}

// A rod without mass: its end of the towed car keeps up with the hook, and the car turns after it.
void Tow_Trigger::OnFixedStep()
{
    if (!towed || time::Delta() <= 0) return;
    constexpr float Close = 4, Soft = 0.25f; // of the gap in a second; of the missing speed in a step
    const Vector3 hook = Owner().Position(), end = towed->Owner().ToWorld(bar);
    Vector3 missing = (hook - last) / time::Delta() + (hook - end) * Close - towed->VelocityAt(end);
    missing.y = 0; // the road carries it
    towed->AddForceAt(missing * (towed->mass * Soft), end, ForceMode::Impulse);
    last = hook;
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
