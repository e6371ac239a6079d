// Achievements of a player without an account: whoever plays is signed in when asked.
#pragma once

#include "platform/game_services.h"

#include <set>
#include <string>

namespace platform
{

class LocalGameServices : public GameService
{
public:
    bool IsSignedIn() const override { return signedIn; }
    void SignIn(std::function<void(bool)> done) override;
    void UnlockAchievement(std::string_view id, std::function<void(bool)> done) override;
    void ShowAchievements() override;
    void ShowLeaderboard(std::string_view id) override;

private:
    bool signedIn = false;
    std::set<std::string, std::less<>> unlocked;
};

}
