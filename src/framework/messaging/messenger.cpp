#include "framework/messaging/messenger.h"

#include "engine/core/runtime.h"

namespace framework
{

std::string BaseMessage::Name() const { return classes::NameOf(typeid(*this)); }

ListenerId Messenger::Add(std::type_index message, Tracked* owner, std::function<bool(const BaseMessage&)> handle)
{
    Channel& channel = channels[message];
    channel.ForgetRemoved();
    channel.listeners.push_back({owner, std::move(handle), ++lastId});
    return lastId;
}

void Messenger::RemoveListener(ListenerId id)
{
    if (id == 0) return;
    for (auto& [message, channel] : channels)
        for (Listener& listener : channel.listeners)
            if (listener.id == id) listener.id = 0;
}

void Messenger::Channel::ForgetRemoved()
{
    if (deliveries == 0) std::erase_if(listeners, [](const Listener& l) { return !l.IsListening(); });
}

bool Messenger::TriggerMessage(const BaseMessage& message)
{
    auto found = channels.find(typeid(message));
    if (found == channels.end()) return false;
    Channel& channel = found->second;
    ++channel.deliveries;
    const ListenerId newest = lastId;
    std::vector<const Listener*> missed; // those that went before their turn
    // A listener that was hidden and shown meanwhile listens anew, and has heard it already.
    auto hasHeard = [&](const Listener& added) {
        for (const Listener& earlier : channel.listeners)
        {
            if (&earlier == &added) return false;
            if (earlier.owner == added.owner && std::ranges::find(missed, &earlier) == missed.end()) return true;
        }
        return false;
    };
    for (size_t i = 0; i < channel.listeners.size(); ++i)
    {
        Listener& listener = channel.listeners[i];
        if (!listener.IsListening())
        {
            missed.push_back(&listener);
            continue;
        }
        if (listener.id > newest && hasHeard(listener)) continue;
        bool handled = false;
        try
        {
            handled = listener.handle(message);
        }
        catch (const std::exception& error)
        {
            ReportException(nullptr, "a listener for " + message.Name(), error.what());
        }
        if (handled && message.SendMode == BaseMessage::SendModeType::SendToFirst) break;
    }
    --channel.deliveries;
    channel.ForgetRemoved();
    return true;
}

void Messenger::ProcessQueue()
{
    while (!queue.empty())
    {
        std::unique_ptr<BaseMessage> message = std::move(queue.front());
        queue.pop_front();
        TriggerMessage(*message);
    }
}

}
