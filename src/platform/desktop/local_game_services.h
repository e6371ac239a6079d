// Achievements of a player without an account. Signing in always works, and lasts.
#pragma once

#include "platform/game_services.h"

namespace platform
{

class LocalGameServices : public GameService
{
public:
    bool IsSignedIn() const override;
    void SignIn(std::function<void(bool)> done) override;
    void UnlockAchievement(std::string_view id, std::function<void(bool)> done) override;
    void ShowAchievements() override;
    void ShowLeaderboard(std::string_view id) override;
};

}
