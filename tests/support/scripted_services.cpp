#include "support/scripted_services.h"

#include "platform/later.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

using namespace platform;

// ---- adverts

void ScriptedAds::Start(std::string_view key, const std::vector<AdFormat>& formats)
{
    appKey = key;
    HouseAds::Start(key, formats);
}

bool ScriptedAds::Open(HouseAd& ad)
{
    if (canShow) onScreen = &ad;
    return canShow;
}

void ScriptedAds::WatchVideo()
{
    ASSERT_TRUE(onScreen) << "no advert is on the screen";
    onScreen->Watched();
    CloseVideo();
}

void ScriptedAds::CloseVideo()
{
    ASSERT_TRUE(onScreen) << "no advert is on the screen";
    std::exchange(onScreen, nullptr)->Close();
}

// ---- answers

void Answering::Answer(std::function<void()> done) const
{
    auto wait = [](const Answering& service, std::function<void()> done) -> engine::Routine {
        co_await engine::Until([&service] { return service.answers; });
        if (done) done();
    };
    engine::Detach(wait(*this, std::move(done)));
}

// ---- analytics

std::string ScriptedAnalytics::Event::Text(std::string_view parameter) const
{
    for (const AnalyticsParameter& p : parameters)
        if (p.name == parameter) return std::visit([](auto& value) { return fmt::format("{}", value); }, p.value);
    return {};
}

int ScriptedAnalytics::Count(std::string_view event) const
{
    return static_cast<int>(std::ranges::count(events, event, &Event::name));
}

const ScriptedAnalytics::Event& ScriptedAnalytics::Last(std::string_view event) const
{
    static const Event none;
    const auto found = std::find_if(events.rbegin(), events.rend(), [&](const Event& e) { return e.name == event; });
    if (found != events.rend()) return *found;
    ADD_FAILURE() << "no event " << event << " was logged";
    return none;
}

void ScriptedAnalytics::Start(std::function<void(std::string)> done)
{
    Answer([this, done] { done(problem); });
}

void ScriptedAnalytics::Log(std::string_view event, const std::vector<AnalyticsParameter>& parameters)
{
    events.push_back({std::string(event), parameters});
}

void ScriptedAnalytics::SetUserProperty(std::string_view name, std::string_view value)
{
    user.insert_or_assign(std::string(name), value);
}

// ---- remote values

engine::Routine ScriptedRemoteValues::Fetch(double age)
{
    maxAge = age;
    ++fetches;
    co_await engine::Until([this] { return answers; });
}

std::string ScriptedRemoteValues::Text(std::string_view key) const
{
    const auto value = values.find(key);
    return value == values.end() ? "" : value->second;
}

// ---- game services

void ScriptedGameServices::SignIn(std::function<void(bool)> done)
{
    Answer([this, done] {
        signedIn = signsIn;
        if (done) done(signedIn);
    });
}

void ScriptedGameServices::UnlockAchievement(std::string_view id, std::function<void(bool)> done)
{
    reported.emplace_back(id);
    Answer([done, confirmed = signedIn && confirms] {
        if (done) done(confirmed);
    });
}

// ---- dialogs

void ScriptedDialogs::Press(std::string_view button)
{
    ASSERT_FALSE(alerts.empty()) << "no alert is open";
    const Alert alert = alerts.front();
    const auto found = std::ranges::find(alert.buttons, button);
    ASSERT_NE(found, alert.buttons.end()) << fmt::format("the alert has only {}", alert.buttons);
    alerts.erase(alerts.begin());
    if (alert.done) alert.done(static_cast<int>(found - alert.buttons.begin()));
}

void ScriptedDialogs::ShowAlert(std::string_view title, std::string_view message,
                                const std::vector<std::string>& buttons, std::function<void(int)> done)
{
    alerts.push_back({std::string(title), std::string(message), buttons, std::move(done)});
}

bool ScriptedDialogs::HasPermission(std::string_view permission) const
{
    const auto found = permissions.find(permission);
    return found != permissions.end() && found->second;
}

void ScriptedDialogs::AskForPermission(std::string_view permission, std::function<void(bool)> done)
{
    permissions[std::string(permission)] = grants;
    AnswerLater(done, grants);
}

// ---- asset packs

void ScriptedAssetPacks::GetSize(std::string_view pack, std::function<void(std::optional<uint64_t>)> done)
{
    const auto size = sizes.find(pack);
    AnswerLater(done, size == sizes.end() ? std::nullopt : std::optional(size->second));
}

std::shared_ptr<PackRetrieval> ScriptedAssetPacks::Retrieve(std::string_view pack)
{
    return retrievals[std::string(pack)] = std::make_shared<PackRetrieval>();
}

void ScriptedAssetPacks::Remove(std::string_view pack, std::function<void(bool)> done)
{
    if (removes) downloaded.erase(std::string(pack));
    AnswerLater(done, removes);
}

void ScriptedAssetPacks::AskForMobileData(std::function<void(bool)> done) { AnswerLater(done, acceptsMobileData); }

// ---- the device

ScriptedDevice::ScriptedDevice()
{
    model = "Test device";
    systemVersion = 30;
    memory = 4096;
    graphicsMemory = 2048;
    advertisingId = "11111111-2222-3333-4444-555555555555";
}
