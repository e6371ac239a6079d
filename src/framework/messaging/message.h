// Messages: what one part of the game tells its listeners, without knowing them. See messenger.h.
//
//     struct LivesChangedMessage : ChangedMessage<int>
//     {
//         using ChangedMessage::ChangedMessage;
//     };
//
// A message carries its data by value; items and objects in it are references that may have gone when it
// arrives.
#pragma once

#include <string>
#include <utility>

namespace framework
{

class BaseMessage
{
public:
    enum class SendModeType {
        SendToAll,
        SendToFirst, // ends at the first listener that has handled it
    };
    SendModeType SendMode = SendModeType::SendToAll;

    virtual ~BaseMessage() = default;
    std::string Name() const; // of its class
};

// Something has another value than before. Derive one for each thing that changes.
template <class T>
class ChangedMessage : public BaseMessage
{
public:
    ChangedMessage(T now, T old) : New(std::move(now)), Old(std::move(old)) {}
    T New, Old;
};

// Sent in every frame while it has listeners.
class UpdateMessage : public BaseMessage
{
};

}
