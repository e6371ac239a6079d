// Which cars the player is offered, at what price, and that nobody pays without getting one.

#include "core/state/economy.h"
#include "economy/score_manager.h"
#include "garage/car_deal.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/offers/car_upsell_manager.h"
#include "garage/offers/car_upsell_system.h"
#include "support/game_test.h"
#include "support/killed_at_any_write.h"

using namespace KRVGameConstants;
using CarUpsellSystem::NextOffer;

namespace
{

class OffersTest : public GameTest
{
protected:
    // Cars with their prices; 0: coins don't buy it.
    void Catalogue(const std::vector<std::pair<const char*, int>>& cars)
    {
        std::string list;
        for (const auto& [name, price] : cars)
            list += fmt::format(R"({}{{"Name": "{}", "IsTD": 1, "TDAds_Val": 1, "U_Coin": {}, "Coin_Val": {}}})",
                                list.empty() ? "" : ", ", name, price > 0 ? 1 : 0, price);
        Write("resources/Cars.json", fmt::format(R"({{"Cardata": [{}]}})", list));
        Write("resources/CarData.asset.json", R"({"type": "CarData", "txtCD": "Cars"})");
        Write("resources/GameConfiguration.asset.json",
              R"({"type": "GameConfiguration", "PlayerCounterConfiguration": [{"Name": "Coins", "Save": "Always"}]})");
        WriteScene(
            "Show",
            R"({"components": [{"type": "GameManager"}, {"type": "CarDynamicData", "localCarDataSO": "CarData"}]})");
        LoadScene("Show");
        IsCarUnlocked(DefaultCar) = true;
    }
    static std::string Offer()
    {
        const auto car = NextOffer();
        return fmt::format("{} {}", car ? car->CarName : "-", EnumName(CarUpsellSystem::CarUpsellState.Get()));
    }
    // "car for price of full price"
    static std::string Cars(int coins)
    {
        std::string cars;
        for (const auto& offer : CarUpsellManager::SelectCars(coins))
            cars += fmt::format("{} {}/{} ", offer.car->CarName, offer.carPurchasePrice, offer.originalPrice);
        return cars;
    }
    static void Win(int times)
    {
        for (int i = 0; i < times; ++i) CarUpsellManager::CountWin();
    }
};

}

TEST_F(OffersTest, ACarStaysOnOfferWhileThePlayerLikesIt)
{
    Catalogue({{DefaultCar, 0}, {"ts_spt_008", 900}, {"ts_suv_004", 500}, {"ts_con_012", 0}});
    ScoreManager::SetCoinBalance(300);
    EXPECT_EQ(Offer(), "ts_spt_008 TEST_DRIVE"); // the player's own is passed over
    CarUpsellSystem::isInterestShownInCarUpsell = true;
    EXPECT_EQ(Offer(), "ts_spt_008 COINS");
    EXPECT_EQ(Offer(), "ts_spt_008 RESET");
    EXPECT_EQ(Offer(), "ts_spt_008 TEST_DRIVE");
    CarUpsellSystem::isInteracted = true;
    EXPECT_EQ(Offer(), "ts_suv_004 TEST_DRIVE"); // it was shown often enough
    EXPECT_EQ(CarUpsellSystem::prevCarUpsellState, CarUpsellStatus::TEST_DRIVE);
    EXPECT_FALSE(CarUpsellSystem::isInteracted);
    EXPECT_EQ(Offer(), "ts_con_012 TEST_DRIVE");
    CarUpsellSystem::isInterestShownInCarUpsell = true;
    EXPECT_EQ(Offer(), "ts_con_012 TEST_DRIVE"); // coins don't buy it
    EXPECT_EQ(Offer(), "ts_spt_008 TEST_DRIVE"); // the list is a ring
    CarUpsellSystem::isInterestShownInCarUpsell = true;
    ScoreManager::SetCoinBalance(299);
    EXPECT_EQ(Offer(), "ts_spt_008 COINS");
    EXPECT_EQ(Offer(), "ts_suv_004 TEST_DRIVE"); // 900 coins are out of reach, and named only once

    for (const char* car : {"ts_spt_008", "ts_suv_004", "ts_con_012"}) IsCarUnlocked(car) = true;
    CurrentCar = "ts_suv_004";
    EXPECT_EQ(Offer(), "ts_con_012 NONE"); // nothing is left but to drive another of those at home
    EXPECT_EQ(Offer(), std::string(DefaultCar) + " NONE");
}

TEST_F(OffersTest, WithNothingToOfferTheWalkEnds)
{
    Catalogue({{DefaultCar, 0}});
    EXPECT_EQ(Offer(), std::string(DefaultCar) + " NONE");
}

TEST_F(OffersTest, EveryFifthWinBringsThreeCarsThatHeCanPay)
{
    const std::vector<std::pair<const char*, int>> cars{{DefaultCar, 0},      {"ts_suv_004", 1000},
                                                        {"ts_spt_008", 2500}, {"ua_mus_001", 5000},
                                                        {"sq_spt_001", 5000}, {"ts_vin_002", 0}};
    Catalogue(cars);
    Win(4);
    EXPECT_EQ(Cars(3000), "");
    Win(1);
    EXPECT_EQ(Cars(3000), "ua_mus_001 2500/5000 ts_spt_008 1000/2500 ts_suv_004 1000/1000 ");
    EXPECT_EQ(Cars(3000), ""); // the wins count anew
    Win(9);
    EXPECT_EQ(Cars(6000),
              "sq_spt_001 2500/5000 ts_spt_008 1000/2500 ts_suv_004 1000/1000 "); // one that was not shown yet
    Win(5);
    EXPECT_EQ(Cars(6000), "ua_mus_001 2500/5000 ts_spt_008 1000/2500 ts_suv_004 1000/1000 ");
    Win(5);
    EXPECT_EQ(Cars(1500), ""); // enough for the cheapest only
    Win(5);
    IsCarUnlocked("ts_suv_004") = true;
    EXPECT_EQ(Cars(6000), ""); // two are no choice
}

TEST_F(OffersTest, SavesTellWhichCarsWereShown)
{
    constexpr const char* Key = "CarUpsellData";
    Catalogue(
        {{DefaultCar, 0}, {"ts_suv_004", 1000}, {"ts_spt_008", 2500}, {"ua_mus_001", 5000}, {"sq_spt_001", 5000}});
    Win(5);
    EXPECT_TRUE(Cars(3000).starts_with("ua_mus_001"));
    const std::string saved = preferences::GetText(Key);
    EXPECT_TRUE(saved.starts_with(
        R"({"categoryData":[{"CarPrice":1000,"DiscountCarPrice":1000,"carList":[{"CarName":"ts_suv_004","CarPrice":1000,)"
        R"("CarUnlocked":false,"CarAssetbundle":false,"CarAssetbundleDownloaded":false,"CarShown":true,"Speed":)"))
        << saved;

    CarUpsellManager::BeginAnew();
    Win(5);
    EXPECT_TRUE(Cars(3000).starts_with("ua_mus_001"));
    for (const auto& [save, first] : {std::pair(saved.c_str(), "sq_spt_001"),
                                      {R"({"categoryData":[{"CarPrice":1000},7]})", "ua_mus_001"},
                                      {"[", "ua_mus_001"}})
    {
        preferences::SetText(Key, save);
        Win(5);
        EXPECT_TRUE(Cars(3000).starts_with(first)) << save;
    }
}

TEST_F(OffersTest, WhoIsKilledWhilePayingHasHisCoinsOrTheCar)
{
    Catalogue({{DefaultCar, 0}, {"ts_suv_004", 1000}, {"ts_spt_008", 2500}, {"ua_mus_001", 5000}});
    ScoreManager::SetCoinBalance(3000);
    Win(5);
    const auto offers = CarUpsellManager::SelectCars(3000);
    ASSERT_EQ(offers.size(), 3u);

    int unpaid = 0, bought = 0;
    KilledAtAnyWrite(
        [&] {
            EXPECT_TRUE(BuyCar(*offers[0].car, Amount{PriceOptions::COINS, 2500}, "levelend"));
            EXPECT_FALSE(BuyCar(*offers[0].car, Amount{PriceOptions::COINS, 2500}, "levelend")); // a second tap
            EXPECT_FALSE(BuyCar(*offers[1].car, Amount{PriceOptions::COINS, 1000}, "levelend")); // too dear by now
            EXPECT_EQ(ScoreManager::GetCoinBalance(), 500);
            EXPECT_FALSE(IsCarUnlocked("ts_spt_008"));
        },
        [&] {
            const bool isHis = IsCarUnlocked("ua_mus_001");
            EXPECT_EQ(ScoreManager::GetCoinBalance(), isHis ? 500 : 3000);
            ++(isHis ? bought : unpaid);
        });
    EXPECT_GT(bought, 0);
    EXPECT_GT(unpaid, 0);
}
