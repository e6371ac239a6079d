#include "framework/messaging/message_log.h"

namespace framework
{

void MessageLog::AddLogEntry(MessageLogEntry entry)
{
    MessageStatistics& statistics = Statistics[entry.MessageType];
    switch (entry.Type)
    {
    case MessageLogEntry::LogEntryType::AddListener: ++statistics.HandlerCount; break;
    case MessageLogEntry::LogEntryType::RemoveListener: --statistics.HandlerCount; break;
    case MessageLogEntry::LogEntryType::Send: ++statistics.MessageCount; break;
    }
    LogEntries.push_back(std::move(entry));
    LogEntryAdded();
}

}
