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
        if (!path.empty()) log::Error("an event calls {} of \"{}\", which no loaded scene has", call, path);
        return;
    }
    size_t dot = call.find('.');
    std::string_view className = std::string_view(call).substr(0, dot),
                     operation = std::string_view(call).substr(dot + 1);
    const ClassInfo* wanted = classes::Find(className);
    Tracked* receiver = nullptr;
    if (className == "Object")
        receiver = object;
    else
        for (const auto& component : object->Components())
            if (wanted && component->Class().DerivesFrom(*wanted))
            {
                receiver = component.get();
                break;
            }
    if (!receiver)
        log::Error("an event calls {} of {}, which has no such component", call, object->Path());
    else if (!CallOperation(*receiver, operation, constant ? with : raised))
        log::Error("an event calls {} of {}, which has no such operation for this value", call, object->Path());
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

void EventBase::ReportFailure(const char* what) { ReportException(nullptr, "an event handler", what); }

HandlerId EventBase::NextId()
{
    static HandlerId last = 0;
    return ++last;
}

}
