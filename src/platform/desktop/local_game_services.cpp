#include "platform/desktop/local_game_services.h"

#include "engine/core/log.h"
#include "platform/later.h"

namespace platform
{

void LocalGameServices::SignIn(std::function<void(bool)> done)
{
    Later(
        [this, done]
        {
            signedIn = true;
            if (done) done(true);
        });
}

void LocalGameServices::UnlockAchievement(std::string_view id, std::function<void(bool)> done)
{
    if (signedIn) unlocked.emplace(id);
    if (done) Later([done, confirmed = signedIn] { done(confirmed); });
}

void LocalGameServices::ShowAchievements()
{
    engine::log::Info("{} achievements", unlocked.size());
}

void LocalGameServices::ShowLeaderboard(std::string_view id)
{
    engine::log::Info("leaderboard {}", id);
}

}
