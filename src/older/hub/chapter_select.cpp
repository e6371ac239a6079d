/*
 * Leads from the older hub to its scenes, the garage, the store and web pages, and shows what the
 * hub asks on entry. Plain scene changes and popups are small objects in the header; what takes
 * more steps is here. On start the update popup is considered first, then the permission popup
 * gets its picture before it is offered, and the other games come last. The garage repeats its own
 * check by a delayed call until enough cars are known.
 */
#include "older/hub/chapter_select.h"

#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/net/http.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "platform/system_dialogs.h"
#include "services/game_services_helper.h"
#include "services/promotion/promotion.h"

SCENE_FIELDS(ChapterSelect, freeModeSelectPanel, GarageLoadingPopup, updateGamePopup, permissionPopup,
             CharacterImginPermission, happyFace, FreeDriveLockedPopUp, FreeDriveUnLockedPopUp, CongratsPopUp,
             ChallengeLockedPopUp, ChallengeUnLockedPopUp, ChallengeCongratsPopUp, NightLockedPopUp, NightUnLockedPopUp,
             NightCongratsPopUp, SeasonsLockedPopUp, SeasonsUnLockedPopUp, SeasonsCongratsPopUp, alsoPlayImg01,
             alsoPlayImg02, alsoPlayImg03, alsoPlayImg04, alsoPlayImg05, alsoPlayImg06)
SCENE_OPERATIONS(ChapterSelect, OpenChapter, OpenCampus, OpenSeasons, BacktoIntro, BacktoCampus, BackFromFreeMode,
                 DriveNowCongrats, StartFreeMode, StartFreeModeScene, StartSceneCoFree, LoadingScenes,
                 ChallengeDriveNowCongrats, ChallengeDriveNowCongratsNight, SeasonsDriveNowCongrats, Garage,
                 CheckGarageLoadProgress, CheckGarageLoadProgressCancel, ShowUpdatePopup, UpdateNow, UpdateLater,
                 RequestPermission, ShowNativePermissionPopup, OnGameCenter)
SCENE_OPERATIONS(ChapterSelect, UnlockNowUnlocked, LaterLocked, LaterUnlocked, LaterCongrats, StoreLocked,
                 ChallengeUnlockedNowUnlocked, ChallegneLaterLocked, ChallengeLaterUnlocked, ChallengeLaterCongrats,
                 ChallengeUnlockedNowUnlockedNight, NightLaterLocked, LaterUnlockedNight, ChallengeLaterUnlockedNight,
                 NightLaterCongrats, ChallengeStoreLocked, SeasonsUnlockedNowUnlocked, SeasonsLaterLocked,
                 LaterUnlockedSeasons, SeasonsLaterCongrats)
SCENE_OPERATIONS(ChapterSelect, promoClick1, promoClick2, promoClick3, promoClick4, promoClick5, promoClick6)

using namespace KRVGameConstants;

namespace
{

constexpr const char* Location = "android.permission.ACCESS_COARSE_LOCATION";

// False while the device is offline.
bool IsOnlineOrTold()
{
    // The alert is shown here, so callers just skip their work on false.
    if (!net::IsOnline()) ShowOfflineAlert();
    return net::IsOnline();
}

bool AreCarsKnown()
{
    // The count must exceed this: 34 cars still wait, 35 open the garage. Without the instance the
    // answer is no as well.
    constexpr size_t Enough = 34;
    const auto cars = CarDynamicData::Instance();
    return cars && cars->SortedDynamicCars.size() > Enough;
}

}

void ChapterSelect::OnCreate()
{
    // A later hub doesn't replace one that is set, but the scene's name below is stored each time.
    if (!_inst) _inst = this;
    OlderHub = Owner().Scene()->name;
}

void ChapterSelect::OnStart()
{
    OlderMenu::OnStart();
    ShowUpdatePopup();
    // Where no such picture exists, the one that the scene set stays.
    if (auto* face = resources::Load<Sprite>("Char/" + Owner().name + "_happy")) happyFace = face;
    if (CharacterImginPermission && happyFace) CharacterImginPermission->sprite = happyFace;
    OfferPermission();
    ShowOtherGames();
}

// ---- Ways on

void ChapterSelect::BacktoIntro()
{
    // Undoes what OnCreate stored; otherwise ways home would still lead to this hub.
    OlderHub.clear();
    scenes::Load("Intro");
}

void ChapterSelect::StartFreeMode(std::string_view)
{
    log::Info("added loading scene");
    StartRoutine(StartSceneCoFree());
}

void ChapterSelect::StartFreeModeScene(int)
{
    ShowLoading();
    StartFreeMode();
}

void ChapterSelect::StoreLocked()
{
    // Closes all three free drive popups, whichever is up, before the store opens.
    UnlockNowUnlocked.HideAll();
    OpenStore();
}

void ChapterSelect::ChallengeStoreLocked(int)
{
    ChallengeUnlockedNowUnlocked.HideAll();
    ChallengeUnlockedNowUnlockedNight.HideAll();
    OpenStore();
}

// ---- The garage

void ChapterSelect::Garage()
{
    // The same call shows the popup while cars are missing and hides it once they are known.
    Show(GarageLoadingPopup, !AreCarsKnown());
    if (AreCarsKnown()) return void(scenes::Load(SceneName::GARAGE));
    // Drops a check that is still waiting, so that repeated taps don't pile up several of them.
    CancelCall("CheckGarageLoadProgress");
    CallLater("CheckGarageLoadProgress", 1);
}

// Goes through the whole of Garage again, which either loads the scene or waits another second.
void ChapterSelect::CheckGarageLoadProgress() { Garage(); }

void ChapterSelect::CheckGarageLoadProgressCancel()
{
    // Without this the garage would still open by itself after the player had given up waiting.
    CancelCall("CheckGarageLoadProgress");
    Show(GarageLoadingPopup, false);
}

// ---- What the hub asks and tells

// Without a page there is nothing to lead to.
void ChapterSelect::ShowUpdatePopup()
{
    constexpr int Last = 2; // times that it was shown before
    // Counts of 0, 1 and 2 let the popup through, 3 doesn't. An app as new as the latest version,
    // or newer, has no need of it.
    if (RateUsLink().empty() || ApplicationVersion() >= LatestAppVersion || TimesUpdatePopupShown > Last) return;
    // Counted when it is shown, whatever the player answers.
    TimesUpdatePopupShown = TimesUpdatePopupShown + 1;
    Show(updateGamePopup, true);
}

void ChapterSelect::UpdateNow()
{
    app::OpenWebPage(RateUsLink());
    UpdateLater();
}

void ChapterSelect::OfferPermission()
{
    Stored<bool> wasAsked{"LocationPermissionAsked", false};
    auto& device = platform::SystemDialogs();
    if (device.HasPermission(Location)) return;
    // The first offer needs no more than a missing permission. After that it comes at most once in
    // a run, and only if the device says that an explanation is due.
    if (wasAsked.IsSet() && (HasAskedForPermission || !device.ShouldExplainPermission(Location))) return;
    // The stored mark outlasts the run, the static one ends with it. Both are set on showing,
    // before any answer.
    wasAsked = HasAskedForPermission = true;
    Show(permissionPopup, true);
}

void ChapterSelect::RequestPermission()
{
    Show(permissionPopup, false);
    // The device's own dialog follows half a second after the popup is hidden.
    CallLater("ShowNativePermissionPopup", 0.5f);
}

void ChapterSelect::ShowNativePermissionPopup() { platform::SystemDialogs().AskForPermission(Location); }

void ChapterSelect::OnGameCenter()
{
    if (IsOnlineOrTold()) GameServicesHelper::openAchievements();
}

// All six, or none.
void ChapterSelect::ShowOtherGames()
{
    // Places count from 0 and pictures from 1, so the last place, 5, takes picture 6.
    const Ref<Image> places[] = {alsoPlayImg01, alsoPlayImg02, alsoPlayImg03,
                                 alsoPlayImg04, alsoPlayImg05, alsoPlayImg06};
    // `pictures` owns the sprites while the images get bare pointers, so it has to keep them for
    // as long as they are shown. Growing the vector doesn't move the sprites themselves.
    if (!promotion::MoreGames.Has(promotion::MoreGamesCount)) return;
    for (int i = 0; i < promotion::MoreGamesCount; ++i)
        if (auto picture = promotion::MoreGames.Picture(i + 1); picture && places[i])
            places[i]->sprite = pictures.emplace_back(std::move(picture)).get();
}

void ChapterSelect::OpensGame::operator()() const
{
    if (IsOnlineOrTold()) app::OpenWebPage(promotion::MoreGames.Link(number).Get());
}
