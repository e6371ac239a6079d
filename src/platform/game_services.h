// The player's account with the platform's game services: sign-in, achievements, leaderboards.
//
// Answers come in a later frame, never within the call.
#pragma once

#include <functional>
#include <string_view>

namespace platform
{

class GameService
{
public:
    virtual ~GameService() = default;

    virtual bool IsSignedIn() const = 0;
    // May ask the player, once.
    virtual void SignIn(std::function<void(bool signedIn)> done = {}) = 0;

    // Confirmed when the service has recorded it, also if it had before; refused while no player is signed in.
    virtual void UnlockAchievement(std::string_view id, std::function<void(bool confirmed)> done = {}) = 0;
    virtual void ShowAchievements() = 0;
    virtual void ShowLeaderboard(std::string_view id) = 0;
};

GameService& GameServices();

}
