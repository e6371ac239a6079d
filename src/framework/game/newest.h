// Components of which the newest that is alive counts: a later one takes over, and hands back when it goes. Or the oldest:
// a later one waits until it has gone.
//
//     class PopupCanvas : public Newest<PopupCanvas> { COMPONENT(PopupCanvas) };
//
//     PopupCanvas::Instance()
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

#include <algorithm>
#include <vector>

namespace framework
{

template <class T>
class Newest : public Component
{
public:
    static Ref<T> Instance()
    {
        while (!alive.empty() && !alive.back()) alive.pop_back();
        return alive.empty() ? Ref<T>() : alive.back();
    }

protected:
    // A class that overrides one of these calls it too.
    void OnCreate() override { alive.push_back(static_cast<T*>(this)); }
    void OnDestroy() override
    {
        std::erase_if(alive, [this](const Ref<T>& one) { return !one || one == this; });
    }

    static inline std::vector<Ref<T>> alive; // in the order in which they were created
};

template <class T>
class Oldest : public Newest<T>
{
public:
    static Ref<T> Instance()
    {
        const auto first = std::ranges::find_if(Newest<T>::alive, [](const Ref<T>& one) { return bool(one); });
        return first == Newest<T>::alive.end() ? Ref<T>() : *first;
    }
};

}
