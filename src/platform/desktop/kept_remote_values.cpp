#include "platform/desktop/kept_remote_values.h"

#include "engine/core/assets.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/net/http.h"
#include "engine/net/untrusted_json.h"
#include "engine/storage/files.h"
#include "platform/settings.h"

namespace platform
{

using std::chrono::duration, std::chrono::system_clock;

namespace
{
constexpr int TooManyRequests = 429;
constexpr std::chrono::hours ThrottleTime{1};

std::filesystem::path KeptFile() { return files::DataFolder() / "remote_values.json"; }
}

KeptRemoteValues::KeptRemoteValues()
{
    auto kept = net::ParseUntrustedJson(files::Read(KeptFile()).value_or(""));
    if (!kept || !kept->is_object()) return;
    // What is broken in it is as good as none, and leaves the rest alone.
    if (auto& values = (*kept)["fetched"]; values.is_object()) fetched = std::move(values);
    if (auto& values = (*kept)["active"]; values.is_object()) active = std::move(values);
    if (const auto& time = (*kept)["time"]; time.is_number_integer())
        lastFetch.time = std::min(system_clock::from_time_t(time), time::Date());
}

Routine KeptRemoteValues::Fetch(double maxAge)
{
    const auto now = time::Date();
    const std::string source = Settings().remoteValues;
    lastFetch.result = RemoteFetch::Result::Pending;
    co_await NextFrame();
    if (now < lastFetch.throttledUntil)
        lastFetch.result = RemoteFetch::Result::Throttled;
    else if (now >= lastFetch.time && now - lastFetch.time < duration<double>(maxAge))
        lastFetch.result = RemoteFetch::Result::Done;
    else if (!source.starts_with("http"))
        Take(files::Read(resources::AssetFolder() / "settings" / source));
    else if (const net::Response answer = co_await net::Get(source, 60))
        Take(answer.body);
    else if (answer.status == TooManyRequests)
    {
        lastFetch.result = RemoteFetch::Result::Throttled;
        lastFetch.throttledUntil = now + ThrottleTime;
    }
    else
        Take({});
}

void KeptRemoteValues::Take(const std::optional<std::string>& answer)
{
    auto values = net::ParseUntrustedJson(answer.value_or(""));
    if (!values || !values->is_object())
    {
        log::Warning("no remote values from {}", Settings().remoteValues);
        lastFetch.result = RemoteFetch::Result::Failed;
        return;
    }
    fetched = std::move(*values);
    lastFetch = {RemoteFetch::Result::Done, time::Date()};
    Keep();
}

void KeptRemoteValues::Activate()
{
    active = fetched;
    Keep();
}

void KeptRemoteValues::Keep() const
{
    files::WriteCache( // they may arrive while somebody drives
        KeptFile(),
        nlohmann::json{{"time", system_clock::to_time_t(lastFetch.time)}, {"fetched", fetched}, {"active", active}}
            .dump(1));
}

std::string KeptRemoteValues::Text(std::string_view key) const
{
    const auto value = active.find(key);
    if (value == active.end()) return {};
    return value->is_string() ? value->get<std::string>() : value->dump();
}

}
