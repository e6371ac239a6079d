// Gifts, cards and coins of older versions.

#include "core/state/remote_values.h"
#include "economy/score_manager.h"
#include "economy/scratch/scratch_cards.h"
#include "engine/ui/box.h"
#include "engine/ui/interface.h"
#include "older/menus/menu_button_animator.h"
#include "older/rewards/coin_flow.h"
#include "older/rewards/reveal_helpers.h"
#include "older/rewards/scratch_card_ui.h"
#include "older/rewards/unlock_manager.h"
#include "support/engine_test.h"
#include "support/purse_test.h"

using namespace std::chrono_literals;

namespace
{

class OlderScratchCard : public EngineTest
{
protected:
    OlderScratchCard()
    {
        time::SetDate(dates::FromIsoText("2026-12-24T19:00:00").value());
        Open();
    }
    void Open()
    {
        scenes::Load("ScratchCard");
        Seconds(1.5f);
    }
    static ScratchCardUI& Card() { return *FindComponent<ScratchCardUI>(); }
    static void Rub(float share)
    {
        auto& foil = *Card().scratchCardInstance->Find("Foil")->Get<ScratchCover>();
        const Rect area = foil.Get<Box>()->Area();
        for (float y = 0; y < share; y += 0.05f)
            foil.Rub({area.x, area.y + y * area.height}, {area.x + area.width, area.y + y * area.height});
        foil.progressed(foil.Progress());
    }
    ScriptedServices services;
};

}

TEST_F(OlderScratchCard, PaysOnceAndTheNextOneComesAfterTheWaitOfAGift)
{
    const int before = ScoreManager::GetCoinBalance() + 1000 * ScoreManager::GetBluePrintsBalance();
    const auto won = [&] {
        return ScoreManager::GetCoinBalance() + 1000 * ScoreManager::GetBluePrintsBalance() - before;
    };
    Rub(0.4f);
    EXPECT_EQ(won(), 0);
    const std::string prize = Card().prizeWon;
    Open(); // whoever turns back finds the same card
    EXPECT_EQ(Card().prizeWon, prize);
    while (Card().prizeWon == "0") Rub(1), Card().CreateScratchCard(); // one more card
    const int worth = std::atoi(Card().prizeWon.c_str());
    Rub(0.9f);
    Rub(1);
    EXPECT_TRUE(won() == worth || won() == 1000 * worth) << won();
    EXPECT_TRUE(ui::Shows("Congrats you have won " + std::to_string(worth)));
    EXPECT_EQ(Card().ScratchCardsAvailable, 0);

    Card().CreateScratchCard();
    Open();
    EXPECT_FALSE(Card().scratchCardInstance);
    const auto half = std::chrono::minutes(static_cast<int>(KRVGameConstants::RewardInterval * 30));
    time::SetDate(time::Date() + half);
    Seconds(1.5f);
    EXPECT_EQ(Card().ScratchCardsAvailable, 0);
    time::SetDate(time::Date() + half);
    Seconds(1.5f);
    EXPECT_EQ(Card().ScratchCardsAvailable, 1);
    ASSERT_TRUE(ui::Press("/Scratch/Side/Again"));
    Seconds(0.2f);
    EXPECT_TRUE(Card().scratchCardInstance);
}

TEST_F(OlderScratchCard, FourSpotsUncoverAPlaceAndThreePlacesTheCard)
{
    int uncovered = 0;
    ScratchMessage("PrizeReveal").Add(&Card(), [&](const std::string&) { ++uncovered; });
    Object& place = *Card().scratchCardInstance->Find("Places")->Children().front();
    for (const int spot : {1, 1, 2, 3, 4, 4})
    {
        EXPECT_EQ(uncovered, 0);
        auto& under = *place.Find(fmt::format("Spot{}", spot));
        static_cast<Component*>(under.Get<PointerOverScript>())->OnPointerEnter({});
        if (spot == 4) break;
    }
    EXPECT_EQ(uncovered, 1);
}

using OlderRewards = EngineTest;

TEST_F(OlderRewards, CoinsCountUpByTenAndAPurchaseSaysHowItEnded)
{
    scenes::Load("ScratchCard"); // which has the services
    Frames(4);
    ScoreManager::SetCoinBalance(500);
    Object& purse = CreateObject("Purse");
    auto& shown = purse.Add<Text>();
    auto& flow = purse.Add<CoinFlow>();
    flow.TotalCoinsDisplay = &shown;
    Frames(2);
    flow.StartEarnedCoinAnimation(25);
    std::string numbers;
    for (int i = 0; i < 4; ++i) numbers += shown.text + " ", Frames(1);
    EXPECT_EQ(numbers, "485 495 500 500 ");

    auto& button = CreateObject("Price").Add<CurrencyPurchaseButton>();
    auto& icon = button.Owner().Add<engine::Image>();
    button.icon = &icon;
    button.updateButtonStatus = true;
    button.price = 3;
    std::string told;
    button.OnPurchaseComplete.Add(&button, [&](bool isSuccess) { told += isSuccess ? "yes " : "no "; });
    button.PurchaseResult(false);
    button.VideoPurchaseResult(true, 2);
    EXPECT_TRUE(icon.IsEnabled()) << "that was another price";
    button.VideoPurchaseResult(true, 3);
    EXPECT_FALSE(icon.IsEnabled());
    EXPECT_EQ(told, "no yes yes ");
}

TEST_F(OlderRewards, APrizeMakesTheBarsGoAndTheyComeBackWithIt)
{
    Object& bar = CreateObject("Bar");
    bar.Add<Box>();
    bar.tag = "topbar";
    Object &panel = CreateObject("Panel"), &box = CreateObject("Box", &panel), &prize = CreateObject("Prize");
    prize.SetActive(false);
    box.Add<DisableRewardObject>().StopExtra();
    EXPECT_FALSE(bar.IsActive());
    auto& opening = box.Add<EnableRewardObject>();
    opening.RewardDisplay = &prize;
    ASSERT_TRUE(CallOperation(opening, "DisplayReward"));
    Seconds(0.9f);
    EXPECT_FALSE(prize.IsActive());
    Seconds(0.2f);
    EXPECT_TRUE(prize.IsActive() && bar.IsActive());
    EXPECT_FALSE(panel.IsSwitchedOn());
}

TEST_F(OlderRewards, KnowHowManyStarsTheNextCarNeeds)
{
    auto& cars = CreateObject("Cars").Add<CarAndLevelUnlockManager>();
    EXPECT_EQ(cars.GetNextHigherStars(5), 10000);
    cars.carStars = {30, 10, 20};
    for (const auto& [stars, lower, higher] : {std::tuple(5, 0, 10), std::tuple(20, 20, 30), std::tuple(30, 30, 10000)})
    {
        EXPECT_EQ(cars.GetNextLowerStars(stars), lower);
        EXPECT_EQ(cars.GetNextHigherStars(stars), higher);
    }
    Object& tab = CreateObject("Tab");
    tab.Add<Box>().size = {200, 80};
    auto& higher = tab.Add<MenuButtonAnimator>();
    higher.height = 120;
    higher.SetHeight();
    EXPECT_EQ(tab.Get<Box>()->Size(), Vector2(200, 120));
    higher.Reset();
    EXPECT_EQ(tab.Get<Box>()->Size(), Vector2(200, 80));
}

TEST_F(OlderRewards, WhatTheTurningPartOfACoinCallsReachesTheCoin)
{
    Object& coin = CreateObject("Coin");
    auto& flipper = coin.Add<CoinFlipper>();
    std::string shown;
    flipper.A_Shown.Add(&flipper, [&] { shown += "three "; });
    flipper.B_Shown.Add(&flipper, [&] { shown += "two "; });
    const auto& part = CreateObject("Turning", &coin).Add<Redirector>();
    for (const char* name : {"Showing_A", "Showing_B", "Unknown", "TimerDone"}) part.CallFunction(name);
    EXPECT_EQ(shown, "three two ");
    CreateObject("Alone").Add<Redirector>().CallFunction("Showing_A");
    EXPECT_EQ(shown, "three two ");
}

// Beside today's card.
TEST_F(PurseTest, AnOlderPanelShowsWhatACardHasWonAndWhatAVideoBrings)
{
    scratch_cards::prizeDrawn = "Coins2";
    Instantiate(*resources::Load<Object>("UI/Rewards/ScratchCard"));
    auto& panel = CreateObject("Older").Add<RewardUIManager>();
    for (auto* part : {&panel.scratchTextPanel, &panel.scratchWonPanel, &panel.FreeScratchWonPanel,
                       &panel.DoubleCoinsButton, &panel.DoubleBPButton, &panel.scratchAgainButton})
        *part = CreateObject("Part");
    panel.rewardCountText = CreateObject("Count").Add<Text>();
    Frames(3);
    EXPECT_FALSE(panel.scratchWonPanel->IsActive());

    const auto card = ScratchCardManagerUI::Instance();
    card->ActivateScratchCard();
    Seconds(0.5f);
    const Balances before = Owned();
    card->OnEraseProgress(1);
    Seconds(5);
    EXPECT_TRUE(panel.scratchWonPanel->IsActive());
    EXPECT_FALSE(panel.scratchTextPanel->IsActive() || panel.FreeScratchWonPanel->IsActive());
    EXPECT_TRUE(panel.DoubleCoinsButton->IsActive());
    EXPECT_FALSE(panel.DoubleBPButton->IsActive());
    EXPECT_EQ(panel.rewardCountText->text, "100");

    panel.WatchVideoToDoubleCoins();
    WatchVideo();
    EXPECT_EQ(Owned()[0], before[0] + 200);
    EXPECT_EQ(panel.rewardCountText->text, "200");
    EXPECT_FALSE(panel.DoubleCoinsButton->IsActive()) << "once";
}
