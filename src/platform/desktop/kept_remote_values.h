// Remote values from the address or the file that the settings name. Those fetched last are kept in the data
// folder.
#pragma once

#include "platform/remote_values.h"

#include <nlohmann/json.hpp>
#include <optional>

namespace platform
{

class KeptRemoteValues : public RemoteValueService
{
public:
    KeptRemoteValues();

    Routine Fetch(double maxAge) override;
    RemoteFetch LastFetch() const override { return lastFetch; }
    void Activate() override;
    std::string Text(std::string_view key) const override;

private:
    void Take(const std::optional<std::string>& answer);
    void Keep() const;

    RemoteFetch lastFetch;
    nlohmann::json fetched = nlohmann::json::object(), active = nlohmann::json::object();
};

}
