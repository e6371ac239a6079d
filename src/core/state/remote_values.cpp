#include "core/state/remote_values.h"

#include "core/state/progress.h"
#include "framework/items/game_item_manager.h"
#include "platform/settings.h"

namespace KRVGameConstants
{

constexpr int LastOfTheFirstLevels = 3;

int InterstitialTimer()
{
    const Level* level = SelectedOf<Level>();
    const bool isFirst = isDynamicInterstitialTimer == 1 && level && level->Number <= LastOfTheFirstLevels;
    return isFirst ? InterstitialTimer_FTUE : InterstitialTimer_Default;
}

int IsInGameBannerOn()
{
    if (isNightScene()) return IsInGameBannerNight;
    return drive::IsRace() ? IsInGameBannerMultiplayer : IsInGameBanner;
}

std::string ContentAddress(std::string_view path) { return platform::Settings().content + std::string(path); }

}
