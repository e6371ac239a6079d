#include "framework/actions/contact_reaction.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "framework/items/level_manager.h"

namespace framework
{

SCENE_FIELDS(ContactReaction, CollidingTag, Interval, DisableAfterUse, OnlyWhenLevelRunning, ProcessWithin, RunInterval)

void ContactReaction::OnTriggerEnter(Collider& other) { ProcessEnter(&other, other.Owner()); }
void ContactReaction::OnTriggerStay(Collider& other) { ProcessStay(&other, other.Owner()); }
void ContactReaction::OnTriggerExit(Collider& other) { ProcessExit(&other, other.Owner()); }
void ContactReaction::OnCollisionEnter(const Collision& c) { ProcessEnter(c.other, c.OtherObject()); }
void ContactReaction::OnCollisionStay(const Collision& c) { ProcessStay(c.other, c.OtherObject()); }
void ContactReaction::OnCollisionExit(const Collision& c) { ProcessExit(c.other, c.OtherObject()); }

// ---- What touches

namespace
{
const Object& BodyOf(const Collider& collider)
{
    const RigidBody* body = collider.Body();
    return body ? body->Owner() : collider.Owner();
}
}

ContactReaction::Touch* ContactReaction::Find(const Collider* collider)
{
    auto found = std::ranges::find(touches, collider, [](const Touch& touch) { return touch.collider.Get(); });
    return found == touches.end() ? nullptr : &*found;
}

bool ContactReaction::IsTouchedBy(const Object& body)
{
    constexpr double LongestSilence = time::LongestFrame + 2 * time::PhysicsStep; // of one that still touches
    std::erase_if(touches, [](const Touch& touch) {
        return touch.count == 0 || !touch.collider || !touch.collider->IsRunning() ||
               time::Now() - touch.seen > LongestSilence;
    });
    return std::ranges::any_of(touches, [&](const Touch& touch) { return &BodyOf(*touch.collider) == &body; });
}

// ---- what it does

bool ContactReaction::Counts(const Object& other) const
{
    if (isUsedUp || !other.HasTag(CollidingTag)) return false;
    return !OnlyWhenLevelRunning || (LevelManager::IsActive() && LevelManager::Instance()->IsLevelRunning());
}

void ContactReaction::ProcessEnter(Collider* collider, Object& other)
{
    if (!collider || !other.HasTag(CollidingTag)) return;
    const double now = time::Now();
    const bool isInside = IsTouchedBy(BodyOf(*collider));
    if (Touch* touch = Find(collider))
        *touch = {collider, touch->count + 1, now};
    else
        touches.push_back({collider, 1, now});
    if (isInside || !Counts(other) || now <= lastTriggerTime + Interval) return;
    lastTriggerTime = lastWithinTime = now;
    if (Run(Phase::Enter, other)) EnterOccurred(other);
    SwitchOff();
}

void ContactReaction::ProcessStay(Collider* collider, Object& other)
{
    const double now = time::Now();
    if (Touch* touch = Find(collider)) touch->seen = now;
    if (!ProcessWithin || !Counts(other) || now <= lastWithinTime + RunInterval) return;
    lastWithinTime = now;
    if (Run(Phase::Within, other)) StayOccurred(other);
}

void ContactReaction::ProcessExit(Collider* collider, Object& other)
{
    if (Touch* touch = Find(collider)) --touch->count;
    if (!collider || IsTouchedBy(BodyOf(*collider))) return;
    if (Counts(other) && Run(Phase::Exit, other)) ExitOccurred(other);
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
