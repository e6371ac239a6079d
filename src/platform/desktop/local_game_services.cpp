#include "platform/desktop/local_game_services.h"

#include "engine/storage/stored.h"
#include "platform/later.h"
#include "platform/settings.h"
#include "platform/system_dialogs.h"

namespace platform
{

namespace
{
const Stored<bool> signedIn{"GameServices.SignedIn", false};

Stored<bool> IsUnlocked(std::string_view achievement)
{
    return {"GameServices.Achievement." + std::string(achievement), false};
}
}

bool LocalGameServices::IsSignedIn() const { return signedIn; }

void LocalGameServices::SignIn(std::function<void(bool)> done)
{
    Later([done] {
        signedIn = true;
        if (done) done(true);
    });
}

void LocalGameServices::UnlockAchievement(std::string_view id, std::function<void(bool)> done)
{
    if (auto unlocked = IsUnlocked(id); signedIn && !unlocked)
    {
        unlocked = true;
        if (auto known = Settings().achievements.find(std::string(id)); known != Settings().achievements.end())
            SystemDialogs().ShowToast("Achievement: " + known->second.name);
    }
    AnswerLater(done, signedIn.Get());
}

void LocalGameServices::ShowAchievements()
{
    std::string list;
    for (const auto& [id, achievement] : Settings().achievements)
        list += fmt::format("{}{}: {}\n", IsUnlocked(id) ? "★ " : "", achievement.name, achievement.text);
    SystemDialogs().ShowAlert("Achievements", list);
}

void LocalGameServices::ShowLeaderboard(std::string_view)
{
    SystemDialogs().ShowAlert("Leaderboard", "You are the only driver here, and the best one.");
}

}
