// Numbers and texts that the studio sets from afar: prices, rewards, switches.
//
//     co_await RemoteValues().Fetch(30);
//     RemoteValues().Activate();
//     int coins = RemoteValues().Int("DefaultCoins_balance");
#pragma once

#include "engine/core/routine.h"

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

namespace platform
{

// How the last fetch went.
struct RemoteFetch
{
    enum class Result {
        None,
        Pending,
        Done,
        Failed,
        Throttled // the service has had enough of us until `throttledUntil`
    };
    Result result = Result::None;
    std::chrono::system_clock::time_point time; // of the last one that was done
    std::chrono::system_clock::time_point throttledUntil;
};

class RemoteValueService
{
public:
    virtual ~RemoteValueService() = default;

    // Gets the present values, unless those at hand are younger than maxAge (seconds). LastFetch tells how it
    // went.
    virtual Routine Fetch(double maxAge) = 0;
    virtual RemoteFetch LastFetch() const = 0;
    // From now on the game reads what was fetched last, in later runs too.
    virtual void Activate() = 0;

    // Empty for a key without a value.
    virtual std::string Text(std::string_view key) const = 0;
    // These throw std::invalid_argument where the text is empty or no such number.
    int64_t Int(std::string_view key) const;
    double Float(std::string_view key) const;
};

RemoteValueService& RemoteValues();

}
