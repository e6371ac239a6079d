// The level selects of the older game: lessons, night, seasons, fog, snow, races, and the free drive by day, at dusk, by night, in
// fog and in snow. Each is a scene of its own. What begins there ends in an older level end.
#pragma once

#include "older/levels/drives.h"
#include "older/levels/level_menu.h"

class LevelSelect : public LevelMenu
{
    COMPONENT(LevelSelect)

public:
    std::string levelEnd = "LevelEnd"; // the scene in which its lessons end

    Ref<Text> LightText;
    Ref<Object> noInternetPopup, LightButton;

    void StartLevel(const std::string& levelNo); // "Level_7"
    void LightOnOff();                           // "Day" or "Dusk"

    // ---- Free drive: 1 by day, 2 at dusk, 3 by night; 4 and 5 lead to the screens for fog and snow

    static inline int& FreeDriveRestartNumber = older_drives::freeDrive; // the last one that was chosen
    int ownFreeDrive = 0;                                                // of a screen that has one
    void OpenFreeDrive(int DriveMode);
    Routine StartFreeDrive_Day() { return StartFreeDrive(); }
    Routine StartFreeDrive_Dusk() { return StartFreeDrive(); }
    Routine StartFreeDrive_Night() { return StartFreeDrive(); }

    Ref<Object> fogLockedPopUp, fogUnlockedPopUp, fogCongratsPopUp;
    UnlocksMode FogUnlocked{"IsFogUnlocked", fogLockedPopUp, fogUnlockedPopUp, fogCongratsPopUp};
    HidesPopup FogLaterLocked{fogLockedPopUp}, FogLater{fogUnlockedPopUp}, FogCongratsLater{fogCongratsPopUp};
    LoadsScene FogCongratsTryNow{"LevelSelect_fog"};
    AddsScene FogOpenStore{"Store"};

    Ref<Object> snowLockedPopUp, snowUnlockedPopUp, snowCongratsPopUp;
    UnlocksMode SnowUnlocked{"IsSnowUnlocked", snowLockedPopUp, snowUnlockedPopUp, snowCongratsPopUp};
    HidesPopup SnowLaterLocked{snowLockedPopUp}, SnowLater{snowUnlockedPopUp}, SnowCongratsLater{snowCongratsPopUp};
    LoadsScene SnowCongratsTryNow{"LevelSelect_snow"};
    void SnowOpenStore();

    void OpenFog() {} // these two do nothing
    void OpenSnow() {}

    // ---- Ways on

    LoadsScene BackButton{"ChapterSelect"}, BackFromSeasons{"LevelSelect_Seasons"},
        BackToFreeMode{"LevelSelect_FreeMode"}, GarageBtn{"Garage"};
    AddsScene SettingsBtn{"Settings"};

private:
    void OnCreate() override;
    void OnStart() override;
    Routine StartSoon(int levelNoRelative, ChapterMode chapter);
    Routine StartFreeDrive();
};
