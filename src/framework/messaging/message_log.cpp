#include "framework/messaging/message_log.h"

namespace framework
{

MessageLog& MessageLog::Create()
{
    static MessageLog log;
    return log;
}

void MessageLog::AddLogEntry(MessageLogEntry entry)
{
    UpdateStatistics(entry);
    LogEntries.push_back(std::move(entry));
    LogEntryAdded();
}

void MessageLog::UpdateStatistics(const MessageLogEntry& entry)
{
    MessageStatistics& statistics = Statistics[entry.MessageType];
    switch (entry.Type)
    {
    case MessageLogEntry::LogEntryType::AddListener: ++statistics.HandlerCount; break;
    case MessageLogEntry::LogEntryType::RemoveListener: --statistics.HandlerCount; break;
    case MessageLogEntry::LogEntryType::Send: ++statistics.MessageCount; break;
    }
}

void MessageLogHandler::AddLogEntry(MessageLogEntry::LogEntryType type, std::string messageType, std::string contents,
                                    std::string message) const
{
    if (Log) Log->AddLogEntry({type, std::move(messageType), std::move(contents), std::move(message)});
}

}
