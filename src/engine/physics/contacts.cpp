/*
 * Turns what meets in a physics step into hook calls. AddOverlap and AddTouch gather meetings in
 * `now`, keyed by the two parts' ids; Raise compares that map with `before` to tell Enter, Stay
 * and Exit apart, makes `now` the next `before`, and has Tell call the hooks on both sides. All of
 * a step's meetings must be added before Raise, since a pair that is absent from `now` counts as
 * parted.
 */
#include "engine/physics/contacts.h"

#include "engine/core/runtime.h"
#include "engine/physics/world.h"

namespace engine::physics
{

namespace
{
// The values index the four tables below, so all five keep the same order.
enum Stage { Enter, Stay, Exit };

constexpr Hook TriggerHooks[] = {Hook::OnTriggerEnter, Hook::OnTriggerStay, Hook::OnTriggerExit};
constexpr Hook TouchHooks[] = {Hook::OnCollisionEnter, Hook::OnCollisionStay, Hook::OnCollisionExit};
constexpr void (Component::*TriggerCalls[])(Collider&) = {&Component::OnTriggerEnter, &Component::OnTriggerStay,
                                                          &Component::OnTriggerExit};
constexpr void (Component::*TouchCalls[])(const Collision&) = {
    &Component::OnCollisionEnter, &Component::OnCollisionStay, &Component::OnCollisionExit};

constexpr HookSet AllOf(const Hook (&hooks)[3]) { return HookBit(hooks[0]) | HookBit(hooks[1]) | HookBit(hooks[2]); }

bool HasHook(const Object& object, HookSet hooks)
{
    return std::ranges::any_of(object.Components(), [&](auto& c) { return (c->Class().hooks & hooks) != 0; });
}

bool HasHook(const Part& part, HookSet hooks)
{
    return HasHook(part.collider.Owner(), hooks) ||
           (part.form.body && HasHook(part.form.body->component.Owner(), hooks));
}

// An object that an earlier call has switched off hears no more.
template <class T>
void CallAll(Object& object, Hook hook, void (Component::*call)(T&), T& about)
{
    // The count is taken once, so a component that a hook appends isn't called for this event.
    auto& components = object.Components();
    for (size_t i = 0, count = components.size(); i < count && object.IsActive(); ++i)
    {
        Component& component = *components[i];
        if (!(component.Class().hooks & HookBit(hook)) || !component.IsCreated()) continue;
        try
        {
            (component.*call)(about);
        }
        catch (const std::exception& error)
        {
            ReportException(&object, component.Class().name, error.what());
        }
    }
}

template <class Side, class T>
void CallBoth(const Side& side, Hook hook, void (Component::*call)(T&), T& about)
{
    Object& object = side.collider->Owner();
    CallAll(object, hook, call, about);
    // A body on the collider's own object has been reached by the first call; without the
    // comparison it would hear everything twice.
    if (side.body && &side.body->Owner() != &object) CallAll(side.body->Owner(), hook, call, about);
}
}

bool Contacts::IsHeard(const Part& a, const Part& b)
{
    const HookSet hooks = AllOf(a.form.isTrigger || b.form.isTrigger ? TriggerHooks : TouchHooks);
    return HasHook(a, hooks) || HasHook(b, hooks);
}

Contacts::Meeting& Contacts::Add(const Part& a, const Part& b, bool isTouch)
{
    auto side = [](const Part& part) {
        return Side{&part.collider, part.form.body ? &part.form.body->component : nullptr};
    };
    return now.try_emplace({a.id, b.id}, side(a), side(b), isTouch).first->second;
}

void Contacts::AddOverlap(const Part& a, const Part& b) { a.id < b.id ? Add(a, b, false) : Add(b, a, false); }

// Unlike AddOverlap it doesn't sort the two: the caller passes the smaller id first, else one pair
// could end up under two keys. For a further point of the same pair, the same Collision comes back
// with what it has gathered so far.
Collision& Contacts::AddTouch(const Part& a, const Part& b)
{
    Meeting& meeting = Add(a, b, true);
    meeting.touch.other = b.collider;
    meeting.touch.body = meeting.b.body;
    return meeting.touch;
}

void Contacts::Forget(const Part& part)
{
    for (auto& [ids, meeting] : before)
        if (ids.first == part.id || ids.second == part.id) meeting.isOver = true;
}

void Contacts::Raise()
{
    // A hook may switch colliders on and off: everything is settled before the first one runs.
    struct Event
    {
        const Meeting* meeting;
        Stage stage;
    };
    std::vector<Event> events;
    // Meetings marked by Forget go first, so that no Exit is raised through a collider pointer
    // that may be stale.
    std::erase_if(before, [](const auto& entry) { return entry.second.isOver; });
    for (auto& [ids, meeting] : before)
        if (!now.contains(ids)) events.push_back({&meeting, Exit});
    for (auto& [ids, meeting] : now) events.push_back({&meeting, before.contains(ids) ? Stay : Enter});
    // The events point into both maps. Moving a std::map keeps its entries where they are, so
    // those from `now` stay valid inside `before`, and `gone` keeps the old ones alive until the
    // last Exit is told.
    const Meetings gone = std::exchange(before, std::exchange(now, {}));
    for (const Event& event : events) Tell(*event.meeting, event.stage);
}

void Contacts::Tell(const Meeting& meeting, int stage)
{
    if (!meeting.isTouch)
    {
        CallBoth(meeting.a, TriggerHooks[stage], TriggerCalls[stage], *meeting.b.collider);
        CallBoth(meeting.b, TriggerHooks[stage], TriggerCalls[stage], *meeting.a.collider);
        return;
    }
    // A copy, because it is turned round for the second side while the kept meeting must still
    // read as `a` is told. If b falls on a at 3 m/s, a hears (0, -3, 0) and b hears (0, 3, 0).
    Collision touch = meeting.touch;
    if (stage == Exit) touch.points.clear(), touch.impulse = 0;
    CallBoth<Side, const Collision>(meeting.a, TouchHooks[stage], TouchCalls[stage], touch);
    touch.other = meeting.a.collider;
    touch.body = meeting.a.body;
    touch.relativeVelocity = -touch.relativeVelocity;
    for (ContactPoint& point : touch.points) point.normal = -point.normal;
    CallBoth<Side, const Collision>(meeting.b, TouchHooks[stage], TouchCalls[stage], touch);
}

}
