/*
 * Fetches car and scene bundles from a content server and hands cars over as templates. OnStart
 * listens to the asset handler and initialises it; success loads the cars downloaded earlier,
 * failure tries again after a pause. Later requests go through a BundleRequestProcessor, which
 * gets callbacks for success and failure and, for some, a popup. A download of all cars can run in
 * the background: isBackgroundWanted holds the wish, garageBackgroundDownloadRequest the work, so
 * that LoadCars can interrupt it and take it up again.
 */
#include "content/asset_bundle_download_manager.h"

#include "content/bundle_request_processor.h"
#include "content/bundles/asset_handler.h"
#include "content/transfer/download_manager.h"
#include "core/open_screens.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/room_settings.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "framework/dialogs/dialog_manager.h"
#include "platform/settings.h"
#include "services/firebase_helper.h"
#include "services/firebase_remote_config.h"

SCENE_FIELDS(AssetBundleDownloadManager)
SCENE_OPERATIONS(AssetBundleDownloadManager, DownloadCars, LoadScene, StopDownloads)

using namespace KRVGameConstants;

namespace
{

using Manager = AssetBundleDownloadManager;

// Empty for a game that has no server: then it ships with all cars.
std::string ContentNetwork()
{
    // An address in AssetBundleURL goes before the one built from the platform's settings.
    if (const std::string fetched = AssetBundleURL; !fetched.empty()) return fetched;
    return platform::Settings().content.empty() ? "" : ContentAddress("/content/yvb/Android/v3_4/live");
}

Object* Template(const std::string& carName) { return resources::Load<Object>("CarsPrefab/" + carName); }

IDownloadPopup* NewPopup(const char* name)
{
    // Null if the dialog can't be made, so callers have to check before they set its handlers.
    auto* dialog = DialogManager::Create(name);
    return dialog ? dialog->Get<IDownloadPopup>() : nullptr;
}

// What players do about downloads.
void CountDownload(const char* action, const std::string& button = "")
{
    AnalyticsEvent("display_assets_download_wall")
        .With("action", action)
        .WithAny("button_name", button)
        .With("source", "catalogue")
        .With("session_count", SessionCounter.Get())
        .Send();
}

// A bundle may lack its car, or hold a broken one: then it has to come anew.
void DiscardBroken(const std::string& carName)
{
    AssetHandler& handler = AssetHandler::Instance();
    // Both conditions are needed: without a template but also without a loaded bundle, the car
    // just hasn't been loaded yet, and there is nothing to discard.
    if (!Template(carName) && handler.LoadedBundleOf(carName)) handler.Discard(carName);
}

// False if the template is still missing although its bundle has arrived. The callers pass this on
// to the request processor as the result of their callback.
bool HandOver(const std::string& carName, const Manager::CarLoaded& loaded)
{
    DiscardBroken(carName);
    Object* prefab = Template(carName);
    if (prefab && loaded) loaded(*prefab);
    return prefab;
}

}

// ---- Start

void AssetBundleDownloadManager::OnStart()
{
    // The listeners come before Initialise, so that an answer given at once would reach them too.
    AssetHandler::Instance().OnInitialized.Add(this, &AssetBundleDownloadManager::TakeDownloadedCars);
    AssetHandler::Instance().OnInitializationFailed.Add(this, &AssetBundleDownloadManager::StartFailed);
    KRVFirebaseRemoteConfig::OnFirebaseRemoteDataFetched.Add(this, &AssetBundleDownloadManager::TakeAddress);
    Initialise(); // the cars that are here need no server
}

// The studio may have named another one.
void AssetBundleDownloadManager::TakeAddress()
{
    // With a delivery agent in place, only the base address is exchanged; without one,
    // initialisation starts with the address that holds now.
    if (AssetHandler::Instance().DeliveryAgent())
        DownloadManager::Instance().SetRemoteBaseUrl(ContentNetwork());
    else
        Initialise();
}

void AssetBundleDownloadManager::Initialise()
{
    const std::string address = ContentNetwork();
    // Without a server the handler isn't initialised, so no event will come to reset the count; it
    // has to happen here.
    if (address.empty())
        awaited = 0;
    else
        AssetHandler::Instance().Initialize(address);
}

// The game knows them from then on as if they had come with it.
void AssetBundleDownloadManager::TakeDownloadedCars()
{
    AssetHandler& handler = AssetHandler::Instance();
    awaited = 0;
    for (const std::string& car : handler.AssetNames(DLC_CARS_PACKAGE))
    {
        if (!handler.IsAssetDownloaded(car)) continue;
        // Counted before Send, since a request that ends at once would otherwise lower the count
        // first. Both outcomes lower it, so one damaged car can't hold up the start: three
        // downloaded cars take it to 3 and, one by one, back to 0.
        ++awaited;
        const auto request = handler.LoadAssetRequest(car);
        request->OnCompleted.Add(this, [this](const BundlePointer&) { --awaited; });
        request->OnFailed.Add(this, [this](const std::string&) { --awaited; }); // a damaged one
        request->Send();
    }
    AttemptToStartDownloadingContent();
    GoOnInBackground();
}

// A game that ships without the list of its bundles has to ask how much there is, and begins with one car.
void AssetBundleDownloadManager::AttemptToStartDownloadingContent()
{
    constexpr const char* FirstCar = "sq_hbk_003";
    if (AssetHandler::Instance().Config()->ManifestLocation() != BundlePackageConfig::REMOTE) return;
    // The size itself isn't used; its arrival is the signal to fetch the first car.
    GetSizeOfDownloadContent(DLC_CARS_PACKAGE, [](int64_t) { DownloadCar(FirstCar); }, {});
}

void AssetBundleDownloadManager::StartFailed()
{
    constexpr float LongestPause = 300;
    awaited = 0;
    if (!AssetHandler::Instance().Config()) return; // nothing that will be better later
    // What the routine needs comes as parameters, which a coroutine keeps in its frame; captures
    // would be gone with the lambda when StartFailed returns. The Ref tells after the wait whether
    // the manager still exists.
    const auto again = [](Ref<AssetBundleDownloadManager> self, float pause) -> Routine {
        co_await WaitForInternet(pause);
        if (self) self->Initialise();
    };
    Detach(again(this, pause));
    // Counts for the next failure, as the routine above already has its own copy. The pause
    // doubles up to the limit: after 200 comes 300, not 400.
    pause = std::min(pause * 2, LongestPause);
}

// ---- Cars

bool AssetBundleDownloadManager::IsCarDownloaded(const std::string& carName) { return Template(carName); }

void AssetBundleDownloadManager::LoadCarAsset(const std::string& carName, CarLoaded OnCarAssetLoaded,
                                              LoadFailed OnLoadFailed)
{
    const auto load = [](std::string car, CarLoaded loaded, LoadFailed failed) -> Routine {
        // Even a car that is already here is handed over a frame later, after the caller has gone
        // on.
        co_await NextFrame();
        // The start may be loading this very car from an earlier download, so it is looked for
        // again afterwards, before anything is requested.
        if (!Template(car)) co_await Until([] { return !IsStarting(); });
        if (Object* prefab = Template(car)) co_return loaded(*prefab);
        DiscardBroken(car);
        const auto request = AssetHandler::Instance().LoadAssetRequest(car);
        // Copies the name and the callback, because the routine ends before a download does.
        const auto handOver = [=](const BundlePointer&) { return HandOver(car, loaded); };
        BundleRequestProcessor().ProcessDownloadRequest(request, handOver, failed);
    };
    Detach(load(carName, std::move(OnCarAssetLoaded), std::move(OnLoadFailed)));
}

// Loads all the named cars but hands over just the first, so the list must not be empty. The
// others are loaded along with it.
void AssetBundleDownloadManager::LoadCars(const std::vector<std::string>& carNames, CarLoaded OnCarsLoaded,
                                          LoadFailed OnLoadFailed)
{
    PauseBackground();
    auto* popup = NewPopup("DownloadCarPopup");
    if (popup)
    {
        // Players who don't want to cancel after all start the same load again, with the same
        // callbacks and a new popup. The answer is counted only while the garage is open.
        popup->OnDownloadCancelNoPressed = [=] {
            LoadCars(carNames, OnCarsLoaded, OnLoadFailed);
            if (OpenScreens::Has(GameScreen::Garage)) CountDownload("tap", "no");
        };
        popup->OnDownloadCancelYesPressed = [=] {
            if (OnLoadFailed) OnLoadFailed();
            CountDownload("tap", "yes");
        };
    }
    CountDownload("start");
    DiscardBroken(carNames.front());
    BundleRequestProcessor(std::make_shared<DownloadPopupHandler>(popup))
        .ProcessBatchDownloadRequest(
            AssetHandler::Instance().LoadAssetPackRequest(carNames),
            [=](const Bundles&) {
                // Bundles that arrive without a usable first car aren't counted as completed, and
                // the processor learns of it by the result. The background download goes on either
                // way. The manager is looked up anew, since it may have gone in the meantime.
                const bool isHere = HandOver(carNames.front(), OnCarsLoaded);
                if (isHere) CountDownload("completed");
                if (const auto manager = Instance()) manager->GoOnInBackground();
                return isHere;
            },
            OnLoadFailed);
}

// Fetches a car ahead of its use: no popup, no callback, and no look at whether the bundle really
// holds the car. A failure isn't reported to the caller.
void AssetBundleDownloadManager::DownloadCar(const std::string& name)
{
    if (Template(name)) return;
    BundleRequestProcessor(std::make_shared<DownloadPopupHandler>())
        .ProcessDownloadRequest(AssetHandler::Instance().LoadAssetRequest(name),
                                [](const BundlePointer&) { return true; }, {});
}

void AssetBundleDownloadManager::LoadScenes(const std::vector<std::string>& sceneNames,
                                            std::function<void()> OnSceneBundleLoaded,
                                            LoadFailed OnSceneBundleLoadFailed)
{
    // Arrival is enough here; unlike cars, the scenes aren't checked for being usable.
    const auto loaded = [=](const Bundles&) {
        if (OnSceneBundleLoaded) OnSceneBundleLoaded();
        return true;
    };
    const auto request = AssetHandler::Instance().LoadAssetPackRequest(sceneNames);
    BundleRequestProcessor().ProcessBatchDownloadRequest(request, loaded, OnSceneBundleLoadFailed);
}

void AssetBundleDownloadManager::LoadScene(const std::string& sceneName)
{
    LoadScenes(
        {sceneName}, [=] { log::Info("Loaded : {}", sceneName); },
        [=] { log::Error("{}Bundle not downloaded", sceneName); });
}

void AssetBundleDownloadManager::GetSizeOfDownloadContent(const std::string& contentName,
                                                          std::function<void(int64_t)> OnContentSizeReceived,
                                                          LoadFailed OnFailed)
{
    // Holds copies of the arguments, so that it can repeat the whole call long after this one has
    // returned, each time with a new popup.
    const auto retry = [=] { GetSizeOfDownloadContent(contentName, OnContentSizeReceived, OnFailed); };
    const auto handler = std::make_shared<DownloadPopupHandlerWithRetry>(NewPopup("FetchDownloadSizePopup"), retry);
    const auto request = AssetHandler::Instance().LoadBundlePackRequest(contentName);
    BundleRequestProcessor(handler).ProcessContentLengthRequest(request, OnContentSizeReceived, OnFailed);
}

// Works in two steps, each with its own popup: first the size is asked for, then the download
// starts and gets that size. A retry in the second step begins again with the size.
void AssetBundleDownloadManager::StartDownloadingContent(const std::string& contentName,
                                                         std::function<void()> OnDownloadComplete,
                                                         LoadFailed OnDownloadFailed)
{
    PauseBackground();
    const auto retry = [=] { StartDownloadingContent(contentName, OnDownloadComplete, OnDownloadFailed); };
    const auto download = [=](int64_t size) {
        const auto handler = std::make_shared<DownloadPopupHandlerWithRetry>(NewPopup("DownloadWallPopup"), retry);
        const auto done = [=](const Bundles&) {
            if (OnDownloadComplete) OnDownloadComplete();
            return true;
        };
        const auto request = AssetHandler::Instance().LoadBundlePackRequest(contentName);
        BundleRequestProcessor(handler).ProcessBatchDownloadRequest(request, done, OnDownloadFailed, size);
    };
    GetSizeOfDownloadContent(contentName, download, OnDownloadFailed);
}

void AssetBundleDownloadManager::StartBackgroundDownloadingDLCCars()
{
    const auto manager = Instance();
    if (!manager) return;
    // The wish is kept even if the handler isn't ready and GoOnInBackground does nothing yet;
    // TakeDownloadedCars calls that again once it is.
    manager->isBackgroundWanted = true;
    manager->GoOnInBackground();
}

void AssetBundleDownloadManager::StopBackgroundDownloadingDLCCars()
{
    // Taking back the wish is what sets this apart from a pause: a LoadCars that finishes later
    // would otherwise start the download again.
    if (const auto manager = Instance()) manager->isBackgroundWanted = false;
    PauseBackground();
}

void AssetBundleDownloadManager::GoOnInBackground()
{
    if (!isBackgroundWanted || !AssetHandler::Instance().IsInitialised()) return;
    // Makes a new request each time instead of resuming the stopped one, and keeps it so that
    // PauseBackground can reach it.
    garageBackgroundDownloadRequest = AssetHandler::Instance().LoadBundlePackRequest(DLC_CARS_PACKAGE);
    garageBackgroundDownloadRequest->Send();
}

void AssetBundleDownloadManager::PauseBackground()
{
    const auto manager = Instance();
    // There is no request until the background download has first been started.
    if (manager && manager->garageBackgroundDownloadRequest) manager->garageBackgroundDownloadRequest->Stop();
}

void AssetBundleDownloadManager::StopDownloads() { AssetHandler::Instance().StopDownload(); }

void AssetBundleDownloadManager::DeleteAssetBundleCache()
{
    // Also before anything was started.
    if (DownloadManager::Instance().Initialize()) DownloadManager::Instance().ClearAllCache();
}
