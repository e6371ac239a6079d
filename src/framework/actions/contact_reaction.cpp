#include "framework/actions/contact_reaction.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "framework/items/level_manager.h"

namespace framework
{

SCENE_FIELDS(ContactReaction, CollidingTag, Interval, DisableAfterUse, OnlyWhenLevelRunning, ProcessWithin, RunInterval)

void ContactReaction::OnTriggerEnter(Collider& other) { ProcessEnter(other.Owner()); }
void ContactReaction::OnTriggerStay(Collider& other) { ProcessStay(other.Owner()); }
void ContactReaction::OnTriggerExit(Collider& other) { ProcessExit(other.Owner()); }
void ContactReaction::OnCollisionEnter(const Collision& collision) { ProcessEnter(collision.OtherObject()); }
void ContactReaction::OnCollisionStay(const Collision& collision) { ProcessStay(collision.OtherObject()); }
void ContactReaction::OnCollisionExit(const Collision& collision) { ProcessExit(collision.OtherObject()); }

bool ContactReaction::Counts(const Object& other) const
{
    if (isUsedUp || !other.HasTag(CollidingTag)) return false;
    return !OnlyWhenLevelRunning || (LevelManager::IsActive() && LevelManager::Instance()->IsLevelRunning());
}

void ContactReaction::ProcessEnter(Object& other)
{
    const double now = time::Now();
    if (!Counts(other) || now <= lastTriggerTime + Interval) return;
    lastTriggerTime = lastWithinTime = now;
    EnterOccurred(other);
    SwitchOff();
}

void ContactReaction::ProcessStay(Object& other)
{
    const double now = time::Now();
    if (!ProcessWithin || !Counts(other) || now <= lastWithinTime + RunInterval) return;
    lastWithinTime = now;
    StayOccurred(other);
}

void ContactReaction::ProcessExit(Object& other)
{
    if (Counts(other)) ExitOccurred(other);
}

void ContactReaction::SwitchOff()
{
    switch (DisableAfterUse)
    {
    case DisableAfterUseType::None: break;
    case DisableAfterUseType::ThisComponent:
        isUsedUp = true; // contacts reach disabled components too
        SetEnabled(false);
        break;
    case DisableAfterUseType::GameObject: Owner().SetActive(false); break;
    case DisableAfterUseType::Colliders:
        for (auto* collider : Owner().GetAll<Collider>()) collider->SetEnabled(false);
        break;
    }
}

}
