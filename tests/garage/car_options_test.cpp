// What the player has chosen, bought and still to pay of what can be changed on a car.

#include "garage/customise/looks_offer.h"

#include "core/once.h"
#include "core/open_screens.h"
#include "economy/score_manager.h"
#include "engine/render/mesh_renderer.h"
#include "services/firebase_initialize.h"
#include "support/game_test.h"
#include "support/killed_at_any_write.h"
#include "support/scripted_services.h"

#include <nlohmann/json.hpp>

using enum CustomiseOptions;
using namespace KRVGameConstants;

// Runs the game with its own counters and a purse of 500 coins and 2 keys. All prices and expected
// balances in these tests are reckoned from these two numbers.
class CarOptionsTest : public GameTest
{
protected:
    CarOptionsTest()
    {
        // The configuration is written before Start, and the balances are set only after it. Coins
        // and Keys, the two counters marked to be saved always, are what the purchases below
        // spend.
        Write("resources/GameConfiguration.asset.json",
              R"({"type": "GameConfiguration", "PlayerCounterConfiguration": [
                  {"Name": "Coins", "Save": "Always"}, {"Name": "Lives"}, {"Name": "Health"}, {"Name": "Keys", "Save": "Always"}]})");
        Start();
        CreateObject("Statistics").Add<KRVFirebaseInitialize>();
        Frames(2);
        ScoreManager::SetCoinBalance(500);
        ScoreManager::SetKeysBalance(2);
    }

    // Makes a new object on each call, but always for the name "jam", under which the choices are
    // saved. That is why a second call after a restart can show what was kept. V is the number of
    // videos, C the price in coins and K in keys; an option with V at 0 and no other price is
    // free, such as the first colour and the only spoiler. There are no neons.
    static CarOptions Car()
    {
        return CarOptions(std::make_shared<DynamicCarProperties>(nlohmann::json::parse(R"({
            "Name": "jam", "No": 3, "Cust_Op": 15, "U_Ad": 1, "Ad_Val": 2, "IsTD": 1,
            "ColorPrc": [{"V": 0, "Col": "FF0000FF"}, {"V": 0, "C": 100, "Col": "00FF00FF"}, {"V": 3, "Col": "0000FFFF"}],
            "DecalPrc": [{"V": 3, "C": 500, "Lab": 1}, {"V": 0, "K": 3}],
            "RimPrc": [{"V": 0, "C": 200}, {"V": 0, "C": 300}, {"V": 0, "K": 2}],
            "SplrPrc": [{"V": 0}]})")));
    }

    // Members are built before the body of the constructor runs, so the services are in place
    // before Start.
    ScriptedServices services;
};

TEST_F(CarOptionsTest, ACarWearsOneOptionOfAKindAndOnePaint)
{
    const CarOptions car = Car();
    // An untouched car has its first paint, and -1 stands for nothing chosen in the other kinds.
    // The first paint does not count as a choice.
    for (const OptionKind& each : OptionKinds) EXPECT_EQ(car.Chosen(each.kind), each.kind == COLORS ? 0 : -1);
    EXPECT_FALSE(car.IsAnyChosen());

    // Paint and decal exclude each other, while rims are independent of both. Choosing decal 0
    // turns the colour to -1, and choosing colour 1 turns the decal to -1, but rim 1 stays through
    // all of it.
    car.Choose(RIMS, 1);
    car.Choose(DECALS, 0);
    EXPECT_EQ(fmt::format("{} {} {}", car.Chosen(COLORS), car.Chosen(DECALS), car.Chosen(RIMS)), "-1 0 1");
    car.Choose(COLORS, 1);
    EXPECT_EQ(fmt::format("{} {}", car.Chosen(COLORS), car.Chosen(DECALS)), "1 -1");
    car.Choose(DECALS, 1);
    car.Reset(DECALS); // what was below it shows again
    EXPECT_EQ(fmt::format("{} {}", car.Chosen(COLORS), car.Chosen(DECALS)), "1 -1");

    // After the restart a new object is asked, so the answers can only come from what was saved.
    Restart();
    EXPECT_EQ(fmt::format("{} {}", Car().Chosen(COLORS), Car().Chosen(RIMS)), "1 1");
    EXPECT_TRUE(Car().IsAnyChosen());
    // Saves of all versions know these.
    EXPECT_EQ(preferences::GetInt("jamColor Number"), 1);
    EXPECT_EQ(preferences::GetInt("jamRim Number"), 1);
}

// The purchases run in order on one purse, so each row starts with what the row before has left,
// and moving a row changes the numbers of the others. Coins go 500, 300, 0, for rims at 200 and
// 300; keys go from 2 to 0 for the last rim.
TEST_F(CarOptionsTest, AnOptionIsPaidOnceAndNeverForNothing)
{
    const CarOptions car = Car();
    EXPECT_TRUE(car.IsUnlocked(COLORS, 0) && car.IsUnlocked(SPOILERS, 0));
    struct Purchase
    {
        CustomiseOptions kind;
        int option;
        PriceOptions currency;
        bool works;
        int coins, keys; // that are left
    };
    for (const Purchase& each :
         std::initializer_list<Purchase>{{DECALS, 1, PriceOptions::KEYS, false, 500, 2},  // not enough
                                         {DECALS, 1, PriceOptions::COINS, false, 500, 2}, // not for sale that way
                                         {RIMS, 3, PriceOptions::COINS, false, 500, 2},   // no such option
                                         {NEONS, 0, PriceOptions::COINS, false, 500, 2},  // nor kind
                                         {RIMS, 0, PriceOptions::COINS, true, 300, 2},
                                         {RIMS, 0, PriceOptions::COINS, true, 300, 2}, // a second tap
                                         {RIMS, 2, PriceOptions::KEYS, true, 300, 0},
                                         {RIMS, 1, PriceOptions::COINS, true, 0, 0}, // to the last coin
                                         {COLORS, 0, PriceOptions::COINS, true, 0, 0}})
    {
        const auto what = fmt::format("{} {}", EnumName(each.kind), each.option);
        // Buy answers whether the option is the player's afterwards, not whether something was
        // paid: the second tap on rim 0 and the free colour both give true and leave the balance
        // alone. A purchase that works also puts the option on the car; one that fails changes
        // neither the lock, the choice nor the purse.
        EXPECT_EQ(car.Buy(each.kind, each.option, each.currency), each.works) << what;
        EXPECT_EQ(car.IsUnlocked(each.kind, each.option), each.works) << what;
        EXPECT_EQ(car.Chosen(each.kind) == each.option, each.works) << what;
        EXPECT_EQ(ScoreManager::GetCoinBalance(), each.coins) << what;
        EXPECT_EQ(ScoreManager::GetKeysBalance(), each.keys) << what;
    }
    // Only the three rims that were paid for are reported. The second tap and the free colour add
    // nothing.
    EXPECT_EQ(services.analytics.Count("unlock_item"), 3);
    EXPECT_EQ(TotalRimUnlcoked(), 3);
    EXPECT_EQ(TotalOptionsAvailable(), 3);
    EXPECT_EQ(TotalOptionsUnlocked(), 4);
    EXPECT_FALSE(WasOnce("LevelEndOnBoarding"));
}

// Payment, unlocking and choice must hold together even if the game ends between two writes. After
// each stop there are just two allowed states: 300 coins with the rim owned and worn, or 500 coins
// with neither.
TEST_F(CarOptionsTest, WhoIsKilledWhilePayingHasHisCoinsOrWearsIt)
{
    const CarOptions car = Car();
    int unpaid = 0, bought = 0;
    KilledAtAnyWrite([&] { EXPECT_TRUE(car.Buy(RIMS, 0, PriceOptions::COINS)); },
                     [&] {
                         const bool isHis = car.IsUnlocked(RIMS, 0);
                         EXPECT_EQ(ScoreManager::GetCoinBalance(), isHis ? 300 : 500);
                         EXPECT_EQ(car.Chosen(RIMS), isHis ? 0 : -1);
                         ++(isHis ? bought : unpaid);
                     });
    // Both outcomes must have been met at least once. Otherwise the stops all fell on one side of
    // the purchase and the check proved nothing about the other.
    EXPECT_GT(bought, 0);
    EXPECT_GT(unpaid, 0);
}

TEST_F(CarOptionsTest, VideosAreCountedUntilItIsHis)
{
    OpenScreens::Add(GameScreen::Garage, CreateObject("Garage").Add<MeshRenderer>());
    const CarOptions car = Car();
    // Decal 0 asks for three videos, so the third call is the first to give true. The fourth still
    // gives true, as the decal is owned, but it is not counted as another attempt: three attempts
    // and one unlocking are reported.
    for (const bool isHis : {false, false, true, true}) EXPECT_EQ(car.CountVideo(DECALS, 0), isHis);
    EXPECT_EQ(car.Chosen(DECALS), 0);
    EXPECT_EQ(services.analytics.Count("unlock_item_attempt"), 3);
    EXPECT_EQ(services.analytics.Count("unlock_item"), 1);
    EXPECT_TRUE(WasOnce("LevelEndOnBoarding"));
    EXPECT_FALSE(car.CountVideo(DECALS, 1)) << "no video opens this one";

    // The car itself costs two videos and colour 2 costs three, and each video counts for both. So
    // the second one brings the car, and the third one the colour.
    for (const bool isCarHis : {false, true, true})
    {
        car.CountVideo(COLORS, 2);
        EXPECT_EQ(IsCarUnlocked("jam"), isCarHis) << "those for a colour count for the car";
    }
    EXPECT_TRUE(car.IsUnlocked(COLORS, 2));
}

// The offers take turns between decals and rims, and each kind goes on to its next locked option
// and begins again after its last. Colours are not part of the round.
TEST_F(CarOptionsTest, AfterEachDriveSomethingElseIsOffered)
{
    const CarOptions car = Car();
    std::string offered;
    for (int screen = 0; screen < 5; ++screen)
        if (const auto offer = NextLooks(car)) offered += fmt::format("{}{} ", KindOf(offer->kind).word, offer->option);
    EXPECT_EQ(offered, "decal0 rim0 decal1 rim1 decal0 ") << "no spoiler: that one is free";
    // Setting the videos left to 1 lets a single video unlock the option, even rim 0 and 1, which
    // have no price in videos. With both gone, rim 2 is the only option numbered 2 that can still
    // be offered.
    for (int rim : {0, 1}) car.VideosLeft(RIMS, rim) = 1, car.CountVideo(RIMS, rim);
    EXPECT_EQ(NextLooks(car)->option, 2);
    for (int decal : {0, 1}) car.VideosLeft(DECALS, decal) = 1, car.CountVideo(DECALS, decal);
    car.VideosLeft(RIMS, 2) = 1;
    car.CountVideo(RIMS, 2);
    // Colours 1 and 2 are still locked here, yet nothing is offered: an empty answer means that no
    // decal or rim is left, not that the car has everything.
    EXPECT_FALSE(NextLooks(car));
}

TEST_F(CarOptionsTest, WhoHasBoughtSomethingIsStillOfferedAllTheRest)
{
    const CarOptions car = Car();
    // With both decals owned their turns fall away, and the rims follow each other directly.
    for (int decal : {0, 1}) car.VideosLeft(DECALS, decal) = 1, car.CountVideo(DECALS, decal);
    for (int rim : {0, 1}) EXPECT_EQ(NextLooks(car)->option, rim);
    car.VideosLeft(RIMS, 0) = 1;
    car.CountVideo(RIMS, 0);
    // Owning rim 0 does not start the round again: after rim 1 comes 2, and then the round goes
    // back to 1, passing over 0.
    for (int rim : {2, 1, 2}) EXPECT_EQ(NextLooks(car)->option, rim);
}
