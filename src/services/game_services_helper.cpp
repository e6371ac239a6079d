#include "services/game_services_helper.h"

#include "core/state/neighbours.h"
#include "engine/storage/preferences.h"
#include "platform/game_services.h"

using platform::GameServices;

namespace
{
void Unlock(std::string_view id) { GameServicesHelper::UnlockAchievements(std::string(id)); }

ANSWERS(UnlockAchievement, Unlock)
}

namespace GameServicesHelper
{

void authenticate()
{
    GameServices().SignIn([](bool) {
        if (shouldShowAchievement) showAchievements();
    });
}

bool isAuthenticated() { return GameServices().IsSignedIn(); }

void openAchievements()
{
    if (isAuthenticated()) return showAchievements();
    shouldShowAchievement = true;
    authenticate();
}

void showAchievements()
{
    if (isAuthenticated()) GameServices().ShowAchievements();
}

void showLeaderboard(std::string_view id)
{
    if (isAuthenticated()) GameServices().ShowLeaderboard(id);
}

void UnlockAchievements(std::string id)
{
    if (preferences::Has(id) || !isAuthenticated()) return;
    GameServices().UnlockAchievement(id, [id](bool confirmed) {
        if (!confirmed) return;
        preferences::SetInt(id, 1);
        preferences::Save();
    });
}

}
