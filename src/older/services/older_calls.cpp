/*
 * Signs the player in, reports rewarded videos, names devices and puts the popups of a first
 * download in order. SignIn asks the game services, whose answer goes through AuthHandle to one of
 * the two event functions; offline it shows an alert instead, and Retry leads back to SignIn
 * through SignInHandler. What should follow a success waits in shouldShowAchievement meanwhile.
 * The other functions stand alone; RvRetention alone among them keeps a number of its own from one
 * call to the next.
 */
#include "older/services/older_calls.h"

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/net/http.h"
#include "engine/storage/stored.h"
#include "engine/ui/canvas.h"
#include "levels/migration/handle_update_scenario.h"
#include "platform/game_services.h"
#include "platform/system_dialogs.h"
#include "services/firebase_helper.h"
#include "services/game_services_helper.h"
#include "ui/popups/download_popups.h"

SCENE_FIELDS(CanvasGroupHandler)
SCENE_OPERATIONS(CanvasGroupHandler, SetAlpha)
SCENE_FIELDS(ShowDownloadCancelPopup)
SCENE_FIELDS(LoadOldCareerdata)
SCENE_OPERATIONS(LoadOldCareerdata, LoadCareerData)

// ---- Signing in

void GameServicesHelper::SignIn(bool achSignal, bool, const std::string&)
{
    if (!net::IsOnline())
    {
        // The wish for achievements goes along with the alert, as nothing has been stored yet when
        // the player presses Retry.
        const auto answered = [achSignal](int button) { SignInHandler(achSignal, button); };
        return platform::SystemDialogs().ShowAlert("Google+ sign in", "Unable to Connect to the Internet",
                                                   {"OK!", "Retry"}, answered);
    }
    // Stored before the request, since AuthHandle learns only whether it worked and not what the
    // player wanted.
    shouldShowAchievement = achSignal;
    if (!isAuthenticated()) platform::GameServices().SignIn(AuthHandle);
}

void GameServicesHelper::SignInHandler(bool achSignal, int button)
{
    // The place of "Retry" among the alert's buttons, counted from 0: the two must change
    // together.
    constexpr int Retry = 1;
    if (button == Retry) SignIn(achSignal);
}

void GameServicesHelper::SignInHandlerNew(int) {}

void GameServicesHelper::AuthHandle(bool signedIn)
{
    signedIn ? authenticationSucceededEvent() : authenticationFailedEvent(""); // the service doesn't say why
}

void GameServicesHelper::authenticationSucceededEvent()
{
    if (shouldShowAchievement) showAchievements();
}

// Only a caller that knows the reason gets anything done here: the empty text from AuthHandle
// matches neither test.
void GameServicesHelper::authenticationFailedEvent(const std::string& error)
{
    if (error == "Canceled")
    {
        preferences::SetInt("StopAutoSignIn", 1);
        preferences::Save();
    }
    if (error.find("SERVICE_VERSION_UPDATE_REQUIRED") != error.npos)
        platform::SystemDialogs().ShowAlert(
            "Update Google Play Services",
            "Unfortunately your Google Play Services App is not updated. Please update it with "
            "the latest version and restart the game.",
            {"Update Now"}, SignInHandlerNew);
}

// ---- Videos

void KRVFirebaseEventsManager::RvRetention(int count)
{
    static Stored<int> videosCount_Firebase{"videosCount_Firebase", 0}; // told last
    // Once 100 has been told, the stored number ends the reports for good.
    if (videosCount_Firebase >= 100) return;
    // Each step hangs on the one before: 10 is stored, then 20 matches 10 + 10, and so on, while
    // 15 or 30 would be passed over. The 5 is told without being stored, so the number moves in
    // tens.
    const bool isNext = count == 10 || (count >= 6 && count == videosCount_Firebase + 10);
    if (count != 5 && !isNext) return;
    if (isNext) videosCount_Firebase = count;
    AnalyticsEvent(fmt::format("rv_{}", count)).With("action", "video").Send();
}

// ---- Devices

std::string GetSimplifiedDeviceName(const std::string& model)
{
    struct Family
    {
        std::string_view line;
        // Both ends count.
        int first, last; // of its models
        const char* name;
    };
    constexpr Family Families[]{
        {"iPad1,", 1, 1, "ipad 1"},           {"iPad2,", 1, 4, "ipad 2"},      {"iPad2,", 5, 7, "ipad mini"},
        {"iPad3,", 1, 3, "ipad 3"},           {"iPad3,", 4, 6, "ipad 4"},      {"iPad4,", 1, 3, "ipad air"},
        {"iPad4,", 4, 6, "ipad mini 2"},      {"iPad4,", 7, 9, "ipad mini 3"}, {"iPad5,", 1, 2, "ipad mini 4"},
        {"iPad5,", 3, 4, "ipad air 2"},       {"iPhone3,", 1, 3, "iphone 4"},  {"iPhone4,", 1, 1, "iphone 4s"},
        {"iPhone5,", 1, 2, "iphone 5"},       {"iPhone5,", 3, 4, "iphone 5c"}, {"iPhone6,", 1, 2, "iphone 5s"},
        {"iPhone7,", 1, 1, "iphone 6 plus"},  {"iPhone7,", 2, 2, "iphone 6"},  {"iPhone8,", 1, 1, "iphone 6s"},
        {"iPhone8,", 2, 2, "iphone 6s plus"}, {"iPhone8,", 4, 4, "iphone se"}, {"iPod5,", 1, 1, "ipod touch 5g"},
        {"iPod7,", 1, 1, "ipod touch 6g"}};
    // Whole names are compared, so "iPad2,6" fails against 1 to 4 of the first "iPad2," family,
    // matches at 6 in the next and gives "ipad mini", while "iPad2,10" stays unknown.
    for (const Family& family : Families)
        for (int number = family.first; number <= family.last; ++number)
            if (model == fmt::format("{}{}", family.line, number)) return family.name;
    return "unknown";
}

// ---- The first download

void CanvasGroupHandler::SetAlpha()
{
    constexpr int Above = 112, Below = 0;
    if (!KRVGameConstants::isNewUser) return;
    // A popup that isn't there, or has no canvas, is passed over, so callers needn't test for it.
    const auto raise = [](const Component* popup, int order) {
        if (auto* canvas = popup ? popup->Owner().GetInChildren<Canvas>(true) : nullptr) canvas->order = order;
    };
    const auto* size = FindComponent<ShowFetchDownloadSizePopup>();
    const auto popups = FindComponents<ShowDownloadWallPopup>();
    // The size window may be in this list too, so it is left out by its address; what remains is
    // the window of the download itself.
    const auto wall = std::ranges::find_if(popups, [&](const auto* popup) { return popup != size; });
    const bool isUnderWay = wall != popups.end();
    raise(size, isUnderWay ? Below : Above);
    // While only the size is being asked for, nothing is reported: the event belongs to the
    // download's window.
    if (!isUnderWay) return;
    raise(*wall, Above);
    AnalyticsEvent("display_assets_download_wall")
        .With("action", "shown")
        .With("source", "game_intro_screen")
        .With("session_count", KRVGameConstants::SessionCounter.Get())
        .Send();
}

void ShowDownloadCancelPopup::OnCreate()
{
    DialogInstance::OnCreate();
    instance = this;
}

// ---- Older saves

void LoadOldCareerdata::LoadCareerData() { old_career::CountRaces(); }
