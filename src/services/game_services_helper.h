// The player's account with the platform's game services, and the achievements there.
#pragma once

#include <string>
#include <string_view>

namespace GameServicesHelper
{

inline bool shouldShowAchievement = false; // the list opens as soon as a sign-in is done

void authenticate(); // may ask the player, once
bool isAuthenticated();
void openAchievements(); // after a sign-in where that is needed
void showAchievements(); // these two do nothing before the player has signed in
void showLeaderboard(std::string_view id);
// Reports it until the service has confirmed it once.
void UnlockAchievements(std::string id);

}
