#include "engine/core/event.h"

#include "engine/core/class_info.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/runtime.h"

namespace engine
{

void Wire::Call(const Value& raised) const
{
    Object* object = target ? target.Get() : path.empty() ? nullptr : FindObject(path);
    if (!object)
    {
        // A target that has been destroyed is no mistake; one that never came is.
        if (!path.empty()) log::Error("{} calls {} of \"{}\", which no loaded scene has", place, call, path);
        return;
    }
    const Value& value = constant ? with : raised;
    Tracked* receiver = Receiver(*object);
    if (!receiver)
        log::Error("{} calls {} of {}, which has no such component", place, call, object->Path());
    else if (!CallOperation(*receiver, std::string_view(call).substr(call.find('.') + 1), value))
        log::Error("{} calls {} of {}, which does not take {}", place, call, object->Path(), Describe(KindOf(value)));
}

Tracked* Wire::Receiver(Object& object) const
{
    const std::string_view name = std::string_view(call).substr(0, call.find('.'));
    if (name == "Object") return &object;
    const ClassInfo* wanted = classes::Find(name);
    for (const auto& component : object.Components())
        if (wanted && component->Class().DerivesFrom(*wanted)) return component.get();
    return nullptr;
}

void EventBase::CallWires(const Value& raised) const
{
    // A copy: the call may change the wiring or destroy what carries it.
    for (const Wire& wire : std::vector<Wire>(wires))
    {
        try
        {
            wire.Call(raised);
        }
        catch (const std::exception& error)
        {
            ReportException(wire.target.Get(), wire.call, error.what());
        }
    }
}

void EventBase::ReportFailure(const Tracked* owner, const char* what)
{
    const auto* component = dynamic_cast<const Component*>(owner);
    ReportException(component ? &component->Owner() : nullptr, "an event handler", what);
}

HandlerId EventBase::NextId()
{
    static HandlerId last = 0;
    return ++last;
}

}
