// Hands messages to the listeners of their class.
//
//     bool LivesBar::OnLivesChanged(const LivesChangedMessage& message);
//
//     messenger.AddListener(this, &LivesBar::OnLivesChanged);
//     messenger.QueueMessage(LivesChangedMessage(2, 3));      // arrives with the next ProcessQueue
//     messenger.TriggerMessage(LivesChangedMessage(2, 3));    // arrives at once
//
// GameManager owns the game's messenger and empties its queue in every frame; reach it through GameManager's
// Safe calls, which also work while there is none.
#pragma once

#include "engine/core/ref.h"
#include "framework/messaging/message.h"

#include <deque>
#include <functional>
#include <memory>
#include <typeindex>
#include <unordered_map>

namespace framework
{

// Names one listener, to remove it by. 0 names none.
using ListenerId = int;

class Messenger
{
public:
    // The listener answers whether it has handled the message. It goes when its owner does.
    template <class M>
    ListenerId AddListener(Tracked* owner, std::function<bool(const M&)> listener);
    template <class T, class Base, class M>
    ListenerId AddListener(T* owner, bool (Base::*method)(const M&))
    {
        return AddListener<M>(owner, [owner, method](const M& message) { return (owner->*method)(message); });
    }
    void RemoveListener(ListenerId id);

    // False, and the message is dropped, where its class never had a listener.
    template <class M>
    bool QueueMessage(M message);
    // A listener that is added meanwhile gets the message too, unless its owner has heard it; one that is removed gets it no
    // more.
    bool TriggerMessage(const BaseMessage& message);
    // Delivers all that is queued, also what listeners queue meanwhile.
    void ProcessQueue();

private:
    struct Listener
    {
        Ref<Tracked> owner;
        std::function<bool(const BaseMessage&)> handle;
        ListenerId id; // 0 once it has been removed
        bool IsListening() const { return id != 0 && owner; }
    };
    struct Channel
    {
        std::deque<Listener> listeners; // a deque: they stay in place while others are added
        int deliveries = 0;             // under way
        void ForgetRemoved();
    };

    ListenerId Add(std::type_index message, Tracked* owner, std::function<bool(const BaseMessage&)> handle);

    std::unordered_map<std::type_index, Channel> channels; // by class of message
    std::deque<std::unique_ptr<BaseMessage>> queue;
    ListenerId lastId = 0;
};

template <class M>
ListenerId Messenger::AddListener(Tracked* owner, std::function<bool(const M&)> listener)
{
    return Add(typeid(M), owner, [listener = std::move(listener)](const BaseMessage& message) {
        return listener(static_cast<const M&>(message));
    });
}

template <class M>
bool Messenger::QueueMessage(M message)
{
    if (!channels.contains(typeid(M))) return false;
    queue.push_back(std::make_unique<M>(std::move(message)));
    return true;
}

}
