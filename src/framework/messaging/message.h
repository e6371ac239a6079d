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

#include "engine/core/enum_names.h"
#include "engine/core/math.h"

#include <fmt/format.h>
#include <string>
#include <utility>

namespace framework
{

// A value in the text of a message. What is no number or text has an overload of its own beside it.
template <class T>
auto AsLogged(const T& value)
{
    if constexpr (std::is_same_v<T, bool>)
        return std::string_view(value ? "True" : "False");
    else if constexpr (std::is_enum_v<T>)
        return engine::EnumName(value);
    else
        return value;
}

inline std::string AsLogged(engine::Vector2 size) { return fmt::format("({}, {})", size.x, size.y); }

class BaseMessage
{
public:
    enum class SendModeType {
        SendToAll,
        SendToFirst, // ends at the first listener that has handled it
    };
    SendModeType SendMode = SendModeType::SendToAll;

    virtual ~BaseMessage() = default;
    // For logs: its class, and what it says.
    virtual std::string Name() const;
    virtual std::string Text() const { return ""; }

protected:
    template <class... Values>
    static std::string Tell(std::string_view format, const Values&... values)
    {
        return fmt::format(fmt::runtime(format), AsLogged(values)...);
    }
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
