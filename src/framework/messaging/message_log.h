// A record of what happened on a messenger, to find a lost message. It holds what is put into it:
//
//     MessageLogHandler handler{&MessageLog::Create()};
//     handler.AddLogEntry(MessageLogEntry::LogEntryType::Send, message.Name(), message.Text(), "from the garage");
#pragma once

#include "engine/core/event.h"
#include "engine/core/time.h"

#include <chrono>
#include <map>
#include <string>
#include <vector>

namespace framework
{

struct MessageLogEntry
{
    enum class LogEntryType { AddListener, RemoveListener, Send };
    LogEntryType Type;
    std::string MessageType, Contents, Message;
    std::chrono::system_clock::time_point Time = engine::time::Date();
};

class MessageLog
{
public:
    struct MessageStatistics
    {
        int MessageCount = 0, HandlerCount = 0;
    };
    std::vector<MessageLogEntry> LogEntries;
    std::map<std::string, MessageStatistics> Statistics; // by type of message
    Event<> LogEntryAdded;

    static MessageLog& Create(); // the one of this run

    void AddLogEntry(MessageLogEntry entry);
    void UpdateStatistics(const MessageLogEntry& entry);
    void Clear() { LogEntries.clear(); } // the statistics stay
};

struct MessageLogHandler
{
    MessageLog* Log = nullptr; // none: nothing is kept

    void AddLogEntry(MessageLogEntry::LogEntryType type, std::string messageType, std::string contents,
                     std::string message) const;
};

}
