// An event whose handlers hear of it once. Those that a handler adds wait for the next time.
#pragma once

#include "engine/core/event.h"

#include <memory>

class OneShotEvent
{
public:
    void Add(Tracked* owner, std::function<void()> handler) { event->Add(owner, std::move(handler)); }
    void Clear() { event = std::make_shared<Event<>>(); }
    void operator()()
    {
        const auto now = event;
        Clear();
        (*now)();
    }

private:
    std::shared_ptr<Event<>> event = std::make_shared<Event<>>();
};
