// Gifts and crates, as players open them: what is shown is what the purse gains, whatever happens in between.

#include "core/state/cars.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/settings.h"
#include "economy/currency.h"
#include "economy/gifts/reward_system.h"
#include "engine/core/time.h"
#include "engine/storage/files.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "services/ad_helper.h"
#include "services/firebase_initialize.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"

using namespace KRVGameConstants;
using namespace std::chrono_literals;

namespace
{

class RewardsTest : public EngineTest
{
protected:
    using Balances = std::array<int, 3>; // coins, blueprints, keys

    ~RewardsTest() override
    {
        KRVFirebaseInitialize::FirebaseDependenciesChecked = false;
        time::SetDate({});
        net::SetOnline({});
    }

    // A new game, in the menu.
    void Begin()
    {
        preferences::DeleteAll();
        Restart();
        KRVGDPRPopupShown = true;
        KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
        scenes::Load("Main_Menu_Day");
        Seconds(0.2f);
        KRVAdHelper::Instance()->GDPRPopupFlow();
        Seconds(0.5f);
        Vip_car_Probability = 0;
        LevelsWon = 10;
        VIP_rewardsCount = 1;
    }
    void Press(const std::string& element)
    {
        ASSERT_TRUE(ui::Press(element)) << element;
        Frames(2);
    }
    void WatchVideo()
    {
        Seconds(0.2f);
        services.ads.WatchVideo();
        Seconds(0.2f);
    }
    void OpenRewards()
    {
        Press("/Menu/Rewards");
        Seconds(0.3f);
    }

    static Balances Owned()
    {
        return {CurrencyOf(PriceOptions::COINS)->Balance(), CurrencyOf(PriceOptions::BLUEPRINTS)->Balance(),
                CurrencyOf(PriceOptions::KEYS)->Balance()};
    }
    // Of somebody whose game is killed right now.
    static Balances OwnedAfterCrash()
    {
        const auto disk = std::filesystem::temp_directory_path() / fmt::format("crash-{}", getpid());
        std::filesystem::copy(files::DataFolder(), disk, std::filesystem::copy_options::recursive);

        preferences::Open(disk / "preferences.db");
        const Balances owned = Owned();

        preferences::Open(files::DataFolder() / "preferences.db");
        std::filesystem::remove_all(disk);
        return owned;
    }
    static int Number(const std::string& text) { return std::stoi(FindObject(text)->Get<Text>()->text); }

    ScriptedServices services;
};

}

TEST_F(RewardsTest, WhatIsShownIsWhatThePurseGains)
{
    const struct
    {
        const char *screen, *opens, *opened;
        bool isWaitedFor; // by all that is free
    } cases[] = {{"Rewards", "/Rewards/Gift/Boxes/Blue", "/Rewards/GiftOpened", true},
                 {"Rewards", "/Rewards/Free/Open", "/Rewards/FreeOpened", true},
                 {"Rewards", "/Rewards/Vip/Open", "/Rewards/VipOpened", false},
                 {"InterimScreen", "/Crates/Shown/Free/Open", "/Crates/Opened/Free", true},
                 {"InterimScreen", "/Crates/Shown/Vip/Open", "/Crates/Opened/Vip", false}};
    for (const auto& c : cases)
    {
        SCOPED_TRACE(std::string(c.screen) + c.opens);
        Begin();
        if (std::string_view(c.screen) == "Rewards")
            OpenRewards();
        else
            scenes::Load(c.screen);
        Seconds(0.5f);
        const Balances before = Owned();
        Press(c.opens);
        const Balances after = Owned();
        EXPECT_EQ(OwnedAfterCrash(), after);
        EXPECT_EQ(IS_FREE_REWARD_AVAILABLE(), !c.isWaitedFor);
        EXPECT_EQ(IS_VIP_REWARD_AVAILABLE(), c.isWaitedFor);

        Seconds(4.5f);
        const std::string opened = c.opened;
        const int prize = Number(opened + "/Prize/Amount/Count");
        int gained = 0, currencies = 0;
        for (size_t i = 0; i < after.size(); ++i) gained += after[i] - before[i], currencies += after[i] != before[i];
        EXPECT_EQ(gained, prize);
        EXPECT_EQ(currencies, 1);

        // And once more for a video.
        const char* offers[] = {"Coins", "BluePrints", "Keys"};
        for (size_t i = 0; i < after.size(); ++i)
        {
            const std::string offer = opened + "/Buttons/Offers/" + offers[i];
            if (!ui::IsShown(*FindObject(offer))) continue;
            Press(offer);
            Seconds(0.2f);
            services.ads.CloseVideo(); // too early
            Seconds(0.2f);
            EXPECT_EQ(Owned(), after);
            Press(offer);
            WatchVideo();
            Balances doubled = after;
            doubled[i] += prize;
            EXPECT_EQ(Owned(), doubled);
            EXPECT_EQ(OwnedAfterCrash(), doubled);
            EXPECT_FALSE(ui::IsShown(*FindObject(offer)));
        }
        Seconds(3);
        EXPECT_EQ(Number(opened + "/Prize/Amount/Count"), prize * 2);
        Press(opened + "/Buttons/Continue");
        EXPECT_FALSE(FindObject(opened)->IsActive());
    }
}
