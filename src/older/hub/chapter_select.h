// The hub of the older game, the scene "ChapterSelect": lessons, free drive, races, night and seasons. While the player is in it,
// all ways home lead here.
#pragma once

#include "engine/ui/image.h"
#include "older/hub/older_menu.h"

class ChapterSelect : public OlderMenu
{
    COMPONENT(ChapterSelect)

public:
    static inline Ref<ChapterSelect> _inst; // the first one

    // ---- Ways on

    LoadsScene OpenChapter{"LevelSelect"}, OpenCampus{"ChapterSelect"}, OpenSeasons{"LevelSelect_Seasons"};
    LoadsScene SeasonsDriveNowCongrats{"LevelSelect_Seasons"}, ChallengeDriveNowCongrats{"LevelSelect_missions"},
        ChallengeDriveNowCongratsNight{"LevelSelect_night"};
    void BacktoIntro(); // leaves the older game
    void BacktoCampus() { BacktoIntro(); }

    Ref<Object> freeModeSelectPanel;
    HidesPopup BackFromFreeMode{freeModeSelectPanel};
    void DriveNowCongrats() { StartFreeMode(); }
    void StartFreeMode(std::string_view scene = {}); // whichever is asked for: the next screen has them all
    void StartFreeModeScene(int mode);
    Routine StartSceneCoFree() { return LoadSoon("LevelSelect_FreeMode"); }
    Routine LoadingScenes() { return LoadSoon("LevelSelect_missions"); }

    // ---- The garage, which waits until most cars are known

    Ref<Object> GarageLoadingPopup;
    void Garage();
    void CheckGarageLoadProgress();
    void CheckGarageLoadProgressCancel();

    // ---- Modes that the player opens

    Ref<Object> FreeDriveLockedPopUp, FreeDriveUnLockedPopUp, CongratsPopUp;
    UnlocksMode UnlockNowUnlocked{"IsFreeDriveUnlocked", FreeDriveLockedPopUp, FreeDriveUnLockedPopUp, CongratsPopUp};
    HidesPopup LaterLocked{FreeDriveLockedPopUp}, LaterUnlocked{FreeDriveUnLockedPopUp}, LaterCongrats{CongratsPopUp};

    Ref<Object> ChallengeLockedPopUp, ChallengeUnLockedPopUp, ChallengeCongratsPopUp;
    UnlocksMode ChallengeUnlockedNowUnlocked{"IsChallengesUnlocked", ChallengeLockedPopUp, ChallengeUnLockedPopUp,
                                             ChallengeCongratsPopUp};
    HidesPopup ChallegneLaterLocked{ChallengeLockedPopUp}, ChallengeLaterUnlocked{ChallengeUnLockedPopUp},
        ChallengeLaterCongrats{ChallengeCongratsPopUp};

    Ref<Object> NightLockedPopUp, NightUnLockedPopUp, NightCongratsPopUp;
    UnlocksMode ChallengeUnlockedNowUnlockedNight{"IsNightUnlocked", NightLockedPopUp, NightUnLockedPopUp,
                                                  NightCongratsPopUp};
    HidesPopup NightLaterLocked{NightLockedPopUp}, LaterUnlockedNight{NightUnLockedPopUp},
        ChallengeLaterUnlockedNight{NightUnLockedPopUp}, NightLaterCongrats{NightCongratsPopUp};

    Ref<Object> SeasonsLockedPopUp, SeasonsUnLockedPopUp, SeasonsCongratsPopUp;
    UnlocksMode SeasonsUnlockedNowUnlocked{"IsSeasonsUnlocked", SeasonsLockedPopUp, SeasonsUnLockedPopUp,
                                           SeasonsCongratsPopUp};
    HidesPopup SeasonsLaterLocked{SeasonsLockedPopUp}, LaterUnlockedSeasons{SeasonsUnLockedPopUp},
        SeasonsLaterCongrats{SeasonsCongratsPopUp};

    void StoreLocked();
    void ChallengeStoreLocked(int mode = 0); // races and night have one

    // ---- A newer version of the game

    Ref<Object> updateGamePopup;
    void ShowUpdatePopup(); // three times at most
    void UpdateNow();
    HidesPopup UpdateLater{updateGamePopup};

    // ---- Where the device is. A desktop needs no permission for that

    static inline bool HasAskedForPermission = false; // in this run
    Ref<Object> permissionPopup;
    Ref<Image> CharacterImginPermission;
    Ref<Sprite> happyFace; // "Char/NAME_happy" by the name of this object, where there is one
    void RequestPermission();
    void ShowNativePermissionPopup();

    // ---- Achievements, and six other games

    void OnGameCenter();
    Ref<Image> alsoPlayImg01, alsoPlayImg02, alsoPlayImg03, alsoPlayImg04, alsoPlayImg05, alsoPlayImg06;
    struct OpensGame
    {
        int number;
        void operator()() const;
    };
    OpensGame promoClick1{1}, promoClick2{2}, promoClick3{3}, promoClick4{4}, promoClick5{5}, promoClick6{6};

private:
    void OnCreate() override;
    void OnStart() override;
    void OfferPermission();
    void ShowOtherGames();

    std::vector<std::unique_ptr<Sprite>> pictures;
};
