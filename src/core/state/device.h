// What the game asks the device, and the notice that there is no connection.
#pragma once

#include <string>

namespace engine
{
class Sprite;
}

namespace KRVGameConstants
{

int GetQualityLevel(); // 0, 1 or 2, by the device's memory
inline constexpr const char* Version = "3.8";
float ApplicationVersion();

std::string GetLocaleCode(); // "en_US"
// The same, as it was when the run first asked.
const std::string& CurrentLocale();
Sprite* CurrentFlag(); // none where there are no flags

std::string RateUsLink();      // the game's page in the store
std::string dynamicDataLink(); // the address of the first values

inline bool isOnePlus = false; // a screen of 20:9, or nearly so

bool IsMissionActive(); // a passenger is on the way
void ShowNoInternetPopup();
void ShowOfflineAlert(); // the same in the name of the device

}
