// Events: handlers from code, and calls that scene files wire by name.
//
//     engine::Event<int> changed;
//     changed.Add(this, &Dial::Turn);              // goes with `this`
//     changed.Add(this, [this](int to) { ... });
//     changed(3);
//
// Handlers run in the order in which they were added, the same one twice if added twice. A raise walks the handlers
// as they were when it began, so a handler may add, remove or clear. What scene files wire is kept apart: Clear leaves
// it alone.
#pragma once

#include "engine/core/ref.h"
#include "engine/core/value.h"

#include <cstring>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

class Object;

// A call that scene data wires to an event: an operation of a component, by name.
struct Wire
{
    Ref<Object> target;
    std::string path; // where the target stands when it may come with a later scene
    std::string call; // "Class.Operation"
    Value with;
    bool constant = false;          // `with` is passed in place of the event's own value
    std::string place = "an event"; // where it was written, for messages

    void Call(const Value& raised) const;
    // What it calls on the target: the object itself or a component. None where it has no such component.
    Tracked* Receiver(Object& object) const;
};

// Names one handler, to remove it by.
using HandlerId = int;

class EventBase
{
public:
    std::vector<Wire> wires;

protected:
    void CallWires(const Value& raised) const;
    static void ReportFailure(const Tracked* owner, const char* what);
    static HandlerId NextId();
};

template <class... Args>
class Event : public EventBase
{
public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
    // A copy takes the wiring only: handlers belong to the event that they were added to.
    Event(const Event& other) : EventBase(other) {}
    Event& operator=(const Event& other)
    {
        wires = other.wires;
        return *this;
    }

    // The handler goes when its owner does.
    HandlerId Add(Tracked* owner, Handler handler) { return Insert(owner, {}, std::move(handler)); }
    template <class T, class Base, class R, class... Taken>
    requires std::is_base_of_v<Base, T> HandlerId Add(T* owner, R (Base::*method)(Taken...))
    {
        return Insert(owner, Key(method), [owner, method](Args... args) { CallMethod(owner, method, args...); });
    }
    // A plain function has no owner.
    HandlerId Add(void (*function)(Args...)) { return Insert(nullptr, Key(function), function); }

    // Take out one such handler, the one added first.
    template <class T, class Base, class R, class... Taken>
    requires std::is_base_of_v<Base, T>
    void Remove(T* owner, R (Base::*method)(Taken...))
    {
        RemoveFirst([&, key = Key(method)](const Entry& e) { return e.owner.Get() == owner && e.key == key; });
    }
    void Remove(void (*function)(Args...))
    {
        RemoveFirst([key = Key(function)](const Entry& e) { return !e.owned && e.key == key; });
    }
    void Remove(HandlerId id)
    {
        RemoveFirst([id](const Entry& e) { return e.id == id; });
    }
    void RemoveAllOf(const Tracked* owner)
    {
        Change([&](auto& list) { std::erase_if(list, [&](const Entry& e) { return e.owner.Get() == owner; }); });
    }
    // Removes every handler that code has added.
    void Clear() { entries.reset(); }

    bool HasHandlers() const
    {
        if (entries)
            for (const Entry& entry : *entries)
                if (!entry.owned || entry.owner) return true;
        return false;
    }

    void operator()(Args... args) const
    {
        if (!wires.empty())
        {
            if constexpr (sizeof...(Args) > 0)
                CallWires(ToValue(std::get<0>(std::forward_as_tuple(args...))));
            else
                CallWires({});
        }
        if (std::shared_ptr<const std::vector<Entry>> snapshot = entries)
            for (const Entry& entry : *snapshot)
            {
                if (entry.owned && !entry.owner) continue;
                try
                {
                    entry.handler(args...);
                }
                catch (const std::exception& error)
                {
                    ReportFailure(entry.owner, error.what());
                }
            }
    }

private:
    struct Entry
    {
        Ref<Tracked> owner;
        bool owned;
        std::string key; // tells equal handlers; empty for closures
        Handler handler;
        HandlerId id;
    };

    template <class F>
    static std::string Key(F function)
    {
        return std::string(reinterpret_cast<const char*>(&function), sizeof function);
    }

    // A handler may take fewer values than the event raises.
    template <class T, class Base, class R, class... Taken>
    static void CallMethod(T* owner, R (Base::*method)(Taken...), Args... args)
    {
        if constexpr (sizeof...(Taken) == 0)
            (owner->*method)();
        else
            (owner->*method)(args...);
    }

    HandlerId Insert(Tracked* owner, std::string key, Handler handler)
    {
        HandlerId id = NextId();
        Change([&](auto& list) {
            std::erase_if(list, [](const Entry& e) { return e.owned && !e.owner; });
            list.push_back({owner, owner != nullptr, std::move(key), std::move(handler), id});
        });
        return id;
    }

    template <class Test>
    void RemoveFirst(Test test)
    {
        Change([&](auto& list) {
            for (auto it = list.begin(); it != list.end(); ++it)
                if (test(*it)) return void(list.erase(it));
        });
    }

    // Changes a copy while a raise still walks the list.
    template <class Edit>
    void Change(Edit edit)
    {
        if (!entries)
            entries = std::make_shared<std::vector<Entry>>();
        else if (entries.use_count() > 1)
            entries = std::make_shared<std::vector<Entry>>(*entries);
        edit(*entries);
    }

    std::shared_ptr<std::vector<Entry>> entries;
};

}
