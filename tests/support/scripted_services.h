// The outside services as a test wants them. At first all is well: the player is online, signs in when asked,
// and every advert is found and shown.
//
//     ScriptedServices services;                       // a member of the fixture, beside the running game
//     services.ads.hasAdverts = false;                 // none is found
//     services.ads.WatchVideo();                       // the video on the screen runs to its end and is closed
//     services.ads.CloseVideo();                       // it is closed before that: no reward
//     services.dialogs.Press("Retry");                 // in the alert that is open
//     EXPECT_EQ(services.analytics.Count("level_end"), 1);
//     engine::net::SetOnline(false);                   // no connection
//
// `answers = false` keeps the caller waiting until it is true again.
#pragma once

#include "engine/core/routine.h"
#include "engine/net/http.h"
#include "platform/analytics.h"
#include "platform/asset_packs.h"
#include "platform/attribution.h"
#include "platform/desktop/house_ads.h"
#include "platform/desktop/settings_files.h"
#include "platform/device_info.h"
#include "platform/game_services.h"
#include "platform/remote_values.h"
#include "platform/services.h"
#include "platform/system_dialogs.h"

#include <map>
#include <set>
#include <string>
#include <vector>

class ScriptedAds : public platform::HouseAds
{
public:
    bool hasAdverts = true, canShow = true;
    platform::HouseAd* onScreen = nullptr; // its placement says where it was asked for

    void WatchVideo();
    void CloseVideo();

    // What the game has told the service.
    bool consent = false, paused = false;
    std::string userId, appKey;

    void SetConsent(bool given) override { consent = given; }
    void SetUserId(std::string_view id) override { userId = id; }
    void SetPaused(bool now) override { paused = now; }
    void Start(std::string_view key, const std::vector<platform::AdFormat>& formats) override;

private:
    bool HasAdvert(platform::AdFormat) const override { return hasAdverts; }
    bool Open(platform::HouseAd& ad) override;
};

// Holds answers back while they are not wanted.
class Answering
{
public:
    bool answers = true;

protected:
    void Answer(std::function<void()> done) const;
};

class ScriptedAnalytics : public platform::AnalyticsService, public Answering
{
public:
    struct Event
    {
        std::string name;
        std::vector<platform::AnalyticsParameter> parameters;
        std::string Text(std::string_view parameter) const; // the first of that name, as text
    };
    std::string problem; // what is wrong with the device
    std::vector<Event> events;
    std::map<std::string, std::string, std::less<>> user; // its properties
    std::vector<std::string> crashLog;

    int Count(std::string_view event) const;
    const Event& Last(std::string_view event) const; // fails the test where there is none

    void Start(std::function<void(std::string)> done) override;
    void Log(std::string_view event, const std::vector<platform::AnalyticsParameter>& parameters) override;
    void SetUserProperty(std::string_view name, std::string_view value) override;
    void LogForCrash(std::string_view line) override { crashLog.emplace_back(line); }
};

class ScriptedRemoteValues : public platform::RemoteValueService, public Answering
{
public:
    std::map<std::string, std::string, std::less<>> values;
    platform::RemoteFetch::Result result = platform::RemoteFetch::Result::Done;
    double maxAge = 0; // as the game has asked
    int fetches = 0;

    engine::Routine Fetch(double maxAge) override;
    platform::RemoteFetch LastFetch() const override { return {result}; }
    void Activate() override {}
    std::string Text(std::string_view key) const override;
};

class ScriptedGameServices : public platform::GameService, public Answering
{
public:
    bool signedIn = false, signsIn = true, confirms = true;
    std::vector<std::string> reported; // achievements, in the order of the calls
    std::vector<std::string> opened;   // "achievements", or the id of a leaderboard

    bool IsSignedIn() const override { return signedIn; }
    void SignIn(std::function<void(bool)> done) override;
    void UnlockAchievement(std::string_view id, std::function<void(bool)> done) override;
    void ShowAchievements() override { opened.push_back("achievements"); }
    void ShowLeaderboard(std::string_view id) override { opened.emplace_back(id); }
};

class ScriptedDialogs : public platform::SystemDialogService
{
public:
    struct Alert
    {
        std::string title, message;
        std::vector<std::string> buttons;
        std::function<void(int)> done;
    };
    std::vector<Alert> alerts; // the open ones
    std::vector<std::string> toasts;
    std::map<std::string, bool, std::less<>> permissions;
    bool grants = true, shouldExplain = false;

    void Press(std::string_view button); // fails the test where the first alert has no such button

    void ShowAlert(std::string_view title, std::string_view message, const std::vector<std::string>& buttons,
                   std::function<void(int)> done) override;
    void ShowToast(std::string_view text) override { toasts.emplace_back(text); }
    bool HasPermission(std::string_view permission) const override;
    bool ShouldExplainPermission(std::string_view) const override { return shouldExplain; }
    void AskForPermission(std::string_view permission, std::function<void(bool)> done) override;
};

class ScriptedAttribution : public platform::AttributionService
{
public:
    platform::AttributionSetup setup;
    int starts = 0;
    std::vector<std::string> tracked; // tokens
    bool offline = false;
    std::string pushToken;

    void Start(const platform::AttributionSetup& with) override { setup = with, ++starts; }
    void Track(std::string_view token, const std::map<std::string, std::string>&) override
    {
        tracked.emplace_back(token);
    }
    void SetOffline(bool now) override { offline = now; }
    void SetPushToken(std::string_view token) override { pushToken = token; }
};

class ScriptedAssetPacks : public platform::AssetPackService
{
public:
    std::map<std::string, uint64_t, std::less<>> sizes; // the packs that the store knows
    std::set<std::string, std::less<>> downloaded;
    std::map<std::string, std::shared_ptr<platform::PackRetrieval>, std::less<>> retrievals; // for the test to move on
    bool acceptsMobileData = true, removes = true;

    bool IsDownloaded(std::string_view pack) const override { return downloaded.contains(pack); }
    void GetSize(std::string_view pack, std::function<void(std::optional<uint64_t>)> done) override;
    std::shared_ptr<platform::PackRetrieval> Retrieve(std::string_view pack) override;
    void Remove(std::string_view pack, std::function<void(bool)> done) override;
    void AskForMobileData(std::function<void(bool)> done) override;
};

struct ScriptedDevice : platform::DeviceInfo
{
    ScriptedDevice();
};

struct ScriptedServices
{
    ScriptedServices() { engine::net::SetOnline(true); }

    platform::Instead<platform::ServiceSettings, platform::SettingsFiles> settings; // those of the game
    platform::Instead<platform::DeviceInfo, ScriptedDevice> device;
    platform::Instead<platform::AdService, ScriptedAds> ads;
    platform::Instead<platform::AnalyticsService, ScriptedAnalytics> analytics;
    platform::Instead<platform::AssetPackService, ScriptedAssetPacks> assetPacks;
    platform::Instead<platform::AttributionService, ScriptedAttribution> attribution;
    platform::Instead<platform::SystemDialogService, ScriptedDialogs> dialogs;
    platform::Instead<platform::GameService, ScriptedGameServices> gameServices;
    platform::Instead<platform::RemoteValueService, ScriptedRemoteValues> remoteValues;
};
