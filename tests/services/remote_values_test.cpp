#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/reward_data.h"
#include "platform/desktop/kept_remote_values.h"
#include "races/race_mode.h"
#include "services/firebase_initialize.h"
#include "services/firebase_remote_config.h"
#include "services/remote_keys.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"

using namespace KRVGameConstants;

class RemoteConfigTest : public EngineTest
{
protected:
    RemoteConfigTest()
    {
        for (std::string_view key : RemoteKeys()) services.remoteValues.values[std::string(key)] = "7";
        services.remoteValues.values["UnlockFreeDrive_coins"] = "900";
    }
    // Starts the reader, and notes what it raises.
    std::vector<std::string> Run()
    {
        std::vector<std::string> raised;
        KRVFirebaseRemoteConfig::OnFirebaseRemoteConfigDataFetched.Add(nullptr, [&] { raised.push_back("applied"); });
        KRVFirebaseRemoteConfig::OnFirebaseRemoteDataFetched.Add(
            nullptr, [&](const std::string&) { raised.push_back("fetched"); });
        KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
        CreateObject("Reader").Add<KRVFirebaseRemoteConfig>();
        Frames(10);
        KRVFirebaseRemoteConfig::OnFirebaseRemoteConfigDataFetched.Clear();
        KRVFirebaseRemoteConfig::OnFirebaseRemoteDataFetched.Clear();
        return raised;
    }
    ScriptedServices services;
};

TEST_F(RemoteConfigTest, ValuesGoWhereTheGameReadsThem)
{
    auto& values = services.remoteValues.values;
    AdditionalGiveAwayCoins = 300;
    values["DefaultCoins_balance"] = "200"; // never lowered
    values["reward_interval"] = "54000";
    values["interim_screen_upsell_order"] = "a,b,,c";
    values["asset_bundle_url"] = "";
    values["passenger_missions_fare"] = "20";
    values["passenger_fare_multiplier"] = "3";
    values["rewardvideo_keys_data"] = R"({"R": 9, "T": 30.7})";
    values["racemode_2_prize_coins"] = "1234";
    AssetBundleURL = "https://old.example";
    EXPECT_EQ(Run(), (std::vector<std::string>{"applied", "fetched"}));
    EXPECT_TRUE(KRVFirebaseRemoteConfig::isFirebaseRemoteDataFetched);

    EXPECT_EQ(AdditionalGiveAwayCoins, 300);
    EXPECT_EQ(RewardInterval, 15);
    EXPECT_EQ(InterimScreenAnalyticsUpsellOrder, (std::vector<std::string>{"a", "b", "", "c"}));
    EXPECT_EQ(AssetBundleURL, "https://old.example");
    EXPECT_EQ(MissionVariables::ActualFareAmount, 20) << "by the multiplier of before";
    EXPECT_EQ(ChapterUnlockCoins(ChapterMode::FreeDrive), 900);
    EXPECT_EQ(resources::Load<RaceMode>("RaceMode/RaceMode_2")->PrizeValue(), 1234);
    const auto* keys = resources::Load<FreeReward>("FreeRewardData/FreeReward_KEYS");
    EXPECT_EQ(keys->RewardAmount(), 9);
    EXPECT_EQ(keys->Interval(), 30);
    EXPECT_EQ(keys->VideosRequired(), keys->videosRequired);
}

TEST_F(RemoteConfigTest, ABrokenValueCostsItselfAlone)
{
    services.remoteValues.values["vip_coins_probability"] = "40.5";
    log::Capture log;
    const float before = Vip_coins_Probability;
    EXPECT_EQ(Run(), (std::vector<std::string>{"applied", "fetched"}));
    EXPECT_TRUE(log.Contains("vip_coins_probability"));
    EXPECT_EQ(Vip_coins_Probability, before);
    EXPECT_EQ(Vip_keys_Probability, 7);
    EXPECT_EQ(Vip_car_Probability, 7);
}

TEST_F(RemoteConfigTest, SomeValuesNeedANetwork)
{
    net::SetOnline(false);
    CarsDynamicData = "old";
    EXPECT_EQ(Run().size(), 2);
    EXPECT_EQ(CarsDynamicData, "old");
    EXPECT_EQ(PogoFrequency, 7);
}

// With the values that the game ships, on its first start.
TEST_F(RemoteConfigTest, ShippedValuesAreWhole)
{
    platform::Instead<platform::RemoteValueService, platform::KeptRemoteValues> shipped;
    log::Capture log;
    EXPECT_EQ(Run(), (std::vector<std::string>{"applied", "fetched"}));
    EXPECT_EQ(log.Count(log::Level::Error), 0);
    EXPECT_EQ(DefaultBPBalance, 6);
    EXPECT_EQ(PogoFrequency, 2000);
}
