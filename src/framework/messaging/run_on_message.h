// Base of components that do something when a message comes.
//
//     class LivesBar : public RunOnMessage<LivesChangedMessage>
//     {
//         COMPONENT(LivesBar)
//         bool RunMethod(const LivesChangedMessage& message) override;
//     };
//
// Several messages may be named, with a RunMethod for each. A class that overrides one of the hooks below
// calls the base's too.
#pragma once

#include "engine/core/component.h"
#include "framework/game/game_manager.h"

namespace framework
{

template <class M>
class MessageRunner
{
public:
    // Answers whether the message has been handled.
    virtual bool RunMethod(const M& message) = 0;

protected:
    ~MessageRunner() = default;
};

template <class... Messages>
class RunOnMessage : public Component, public MessageRunner<Messages>...
{
protected:
    enum class SubscribeTypeOptions {
        AwakeDestroy,
        StartDestroy,
        EnableDisable,
    };
    // From when to when it listens. Set it in the constructor.
    SubscribeTypeOptions SubscribeType = SubscribeTypeOptions::EnableDisable;

    void OnCreate() override { SubscribeAt(SubscribeTypeOptions::AwakeDestroy); }
    void OnStart() override { SubscribeAt(SubscribeTypeOptions::StartDestroy); }
    void OnEnable() override { SubscribeAt(SubscribeTypeOptions::EnableDisable); }
    void OnDisable() override
    {
        if (SubscribeType == SubscribeTypeOptions::EnableDisable)
            for (ListenerId& listener : listeners) GameManager::SafeRemoveListener(std::exchange(listener, 0));
    }

private:
    void SubscribeAt(SubscribeTypeOptions now)
    {
        if (SubscribeType == now)
            listeners = {GameManager::SafeAddListener(this, &MessageRunner<Messages>::RunMethod)...};
    }

    std::array<ListenerId, sizeof...(Messages)> listeners{};
};

}
