// The catalogue that ships, the one from outside that takes its place, and what the game asks of either.

#include "core/state/cars.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "framework/buttons/button_actions.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "services/firebase_remote_config.h"
#include "support/game_test.h"
#include "support/scripted_services.h"

using namespace KRVGameConstants;

class CatalogueTest : public GameTest
{
protected:
    CatalogueTest()
    {
        Write("resources/Cars.json", R"({"Cardata": [
            {"Name": "truck", "Catgry": "HeavyDuty", "No": 1, "Coin_Val": 900},
            {"Name": "b", "No": 2, "IsAB": 1, "Coin_Val": 500}, {"Name": "a", "No": 2, "IsAB": 1}, {"Name": "c", "No": 7, "IsAB": 1},
            {"Name": "first", "No": 1, "IsTD": 1, "TDAds_Val": 3}]})");
        Write("resources/CarData.asset.json", R"({"type": "CarData", "txtCD": "Cars"})");
        KRVFirebaseRemoteConfig::isFirebaseRemoteDataFetched = false;
        isCarsDynamicDataLoaded = false;
        CarsDynamicData.clear();
    }

    CarDynamicData& Open(bool isOnline = true)
    {
        WriteScene("Garage", fmt::format(R"({{"name": "Cars", "components": [
            {{"type": "CarDynamicData", "isOnline": {}, "localCarDataSO": "CarData"}}]}})",
                                         isOnline));
        LoadScene("Garage");
        return *CarDynamicData::Instance();
    }
    static std::string Ids(const CarList& cars)
    {
        std::string ids;
        for (const auto& car : cars) ids += car->CarName + " ";
        return ids;
    }
    void Fetch(const std::string& catalogue)
    {
        CarsDynamicData = catalogue;
        KRVFirebaseRemoteConfig::OnFirebaseRemoteConfigDataFetched();
        Frames(3);
    }

    ScriptedServices services;
};

TEST_F(CatalogueTest, CarsStandByCategoryThenByNumber)
{
    const CarDynamicData& cars = Open();
    EXPECT_EQ(Ids(cars.SortedDynamicCars), "first b a c truck ");
    EXPECT_EQ(Ids(cars.GetClientCars()), "first truck ");
    EXPECT_EQ(Ids(cars.SortedCategoryCars[0].SortedCarsList), "first b a c ");
    EXPECT_EQ(cars.SortedCategoryCars[4].categoryName, "Sport");
    EXPECT_TRUE(cars.SortedCategoryCars[4].SortedCarsList.empty());
    EXPECT_EQ(cars.localCarDataSO->GetVehicleIndexinCategory("a"), 3);
    EXPECT_EQ(cars.localCarDataSO->GetVehicleIndexinCategory("truck"), 1);
    EXPECT_EQ(cars.localCarDataSO->GetVehicleIndexinCategory("tank"), 0);

    EXPECT_EQ(cars.GetCarCategoryByName("truck"), "heavyduty");
    CurrentCar = "truck";
    EXPECT_EQ(GetCarCategoryForGarage(), "HeavyDuty");
    EXPECT_EQ(neighbours.CategoryOfCar("truck"), VehicleCategory::HeavyDuty);
    EXPECT_EQ(CarDynamicData::Ids().size(), 5u);
}

TEST_F(CatalogueTest, AnUnknownCarHarmsNothing)
{
    CarDynamicData& cars = Open();
    EXPECT_FALSE(cars.GetCarProperties("tank"));
    EXPECT_EQ(cars.GetCurrentCarNumber("tank"), 0);
    EXPECT_EQ(cars.GetTestDriveBalance("tank"), 0);
    cars.UpdateTestDriveBalance("tank");
    EXPECT_EQ(neighbours.CategoryOfCar("tank"), std::nullopt);
}

TEST_F(CatalogueTest, WhatWasWatchedForATestDriveCanBeForgotten)
{
    CarDynamicData& cars = Open();
    const DynamicCarProperties& car = *cars.GetCarProperties("first");
    VideosToTry(car) = 1;
    IsCarTestDriveUnlocked(car.CarName) = true;
    cars.ResetTestDriveValues();
    EXPECT_EQ(VideosToTry(car), 3);
    EXPECT_FALSE(IsCarTestDriveUnlocked(car.CarName));
}

TEST_F(CatalogueTest, AnAuthorsChangesGoBackIntoTheCatalogue)
{
    CarDynamicData& cars = Open();
    CarData& authored = *cars.localCarDataSO;
    cars.GetCarProperties("first")->CoinValue = 70;
    authored.UpdateValues();
    const auto written = authored.carDynamicData;
    authored.LoadValues(*written);
    EXPECT_EQ(authored.cardata.size(), 5u);
    EXPECT_EQ(authored.cardata.front()->CoinValue, 70);
}

TEST_F(CatalogueTest, DownloadsComeWithTheNextCars)
{
    const CarDynamicData& cars = Open();
    const auto next = [&](const char* car, int amount) { return cars.GetNextAssetBundleCarNames(car, amount); };
    using Names = std::vector<std::string>;
    EXPECT_EQ(next("a", 2), (Names{"a", "c"}));
    EXPECT_EQ(next("a", 3), Names{"a"});
    EXPECT_EQ(next("truck", 1), Names{"truck"});
    EXPECT_EQ(next("b", 0), Names{});
}

TEST_F(CatalogueTest, TheOneFromOutsideTakesOverOnceItIsThere)
{
    const CarDynamicData& cars = Open();
    const auto kept = cars.GetCarProperties("first");
    Fetch(R"({"Cardata": [{"Name": "new"}]})");
    EXPECT_EQ(Ids(cars.SortedDynamicCars), "new ");
    EXPECT_TRUE(isCarsDynamicDataLoaded);
    EXPECT_EQ(kept->CarName, "first"); // a screen that shows it still can

    Fetch(R"({"Cardata": [{"Name": "newer"}]})");
    EXPECT_EQ(Ids(cars.SortedDynamicCars), "new ") << "once is enough, until the garage asks again";
}

TEST_F(CatalogueTest, ABrokenOneChangesNothingAndIsTriedAgain)
{
    const CarDynamicData& cars = Open();
    for (const char* broken :
         {"<html>", "[]", "{}", R"({"Cardata": {}})", R"({"Cardata": []})", R"({"Cardata": [5, {"Name": "../x"}]})"})
    {
        log::Capture log;
        Fetch(broken);
        EXPECT_EQ(Ids(cars.SortedDynamicCars), "first b a c truck ") << broken;
        EXPECT_FALSE(isCarsDynamicDataLoaded) << broken;
        EXPECT_GT(log.Count(log::Level::Error), 0) << broken;
    }
    Fetch(R"({"Cardata": [{"Name": "new"}]})");
    EXPECT_EQ(Ids(cars.SortedDynamicCars), "new ");
}

TEST_F(CatalogueTest, OneBadCarCostsThatCarAloneAndIsNamed)
{
    const CarDynamicData& cars = Open();
    const struct
    {
        const char *car, *said;
        bool isThere = false;
    } cases[] = {
        {"5", "expected an object"},
        {R"({"Nme": "x"})", "it has no \"Name\""},
        {R"({"Name": "../x"})", "can't be a car's id"},
        {R"({"Name": "good"})", "another one"},
        {R"({"Name": "x", "Spd": "fast", "IsU": true})", "Spd: expected a number, not \"fast\"; IsU: expected 0 or 1"},
        {R"({"Name": "x", "RimPrc": [{"C": "many"}]})", "RimPrc: C: expected a number"},
        {R"({"Name": "x", "Coin_Vl": 3})", "did you mean \"Coin_Val\"?", true},
        {R"({"Name": "x", "Catgry": "Sports"})", "did you mean \"Sport\"?", true},
        {R"({"Name": "x", "U_Coin": 1})", "U_Coin needs a Coin_Val", true},
        {R"({"Name": "x", "ColorPrc": [{"Color": "FF0000"}]})", "ColorPrc[0]: there is no \"Color\"", true}};
    for (const auto& [car, said, isThere] : cases)
    {
        isCarsDynamicDataLoaded = false;
        log::Capture log;
        Fetch(fmt::format(R"({{"Cardata": [{{"Name": "good"}}, {}]}})", car));
        EXPECT_EQ(Ids(cars.SortedDynamicCars), isThere ? "good x " : "good ") << car;
        EXPECT_TRUE(log.Contains(said)) << car << ": " << (log.Lines().empty() ? "" : log.Lines().back().text);
    }
}

TEST_F(CatalogueTest, FetchedBeforeItOpensItComesAfterTheOneThatShips)
{
    for (const bool isOnline : {false, true})
    {
        Start();
        KRVFirebaseRemoteConfig::isFirebaseRemoteDataFetched = true;
        CarsDynamicData = R"({"Cardata": [{"Name": "new"}]})";
        const CarDynamicData& cars = Open(isOnline);
        Frames(1);
        EXPECT_EQ(Ids(cars.SortedDynamicCars), isOnline ? "new " : "first b a c truck ");
    }
}

TEST_F(CatalogueTest, ATestDriveCountsOncePerLevel)
{
    Start();
    CarDynamicData& cars = Open();
    TestDriveLevelBalance = 3;
    EXPECT_EQ(cars.GetTestDriveBalance("truck"), 0) << "can't be tried";
    cars.UpdateTestDriveBalance("first");
    cars.UpdateTestDriveBalance("first");
    EXPECT_EQ(cars.GetTestDriveBalance("first"), 2);
    chapterMode = ChapterMode::Challenge;
    cars.UpdateTestDriveBalance("first");
    cars.UpdateTestDriveBalance("first");
    EXPECT_EQ(cars.GetTestDriveBalance("first"), 0);
    cars.UpdateTestDriveBalance("first");
    EXPECT_EQ(cars.GetTestDriveBalance("first"), 0);
}

TEST_F(CatalogueTest, WhoHasTriedACarFindsHisOwnInTheGarage)
{
    Start();
    Open();
    CurrentCar = "first";
    for (const bool isDriven : {false, true}) // one that is still to be driven waits there
    {
        car_turn::Begin(CarTurn::Tried, "truck");
        IsTestDriveDone = isDriven;
        OnButtonClickLoadScene::Leaving("Main_Menu_Day");
        EXPECT_EQ(CurrentCar, "truck");
        OnButtonClickLoadScene::Leaving("Garage");
        EXPECT_EQ(CurrentCar, isDriven ? "first" : "truck");
    }
}

TEST_F(CatalogueTest, OwningThemAll)
{
    Start();
    CarDynamicData& cars = Open();
    for (const char* free : {"first", "a", "c"}) IsCarUnlocked(free) = true;
    ScoreManager::SetCoinBalance(500);
    EXPECT_FALSE(cars.CheckifCarIsUnlockablebyCoinBalance()) << "coins must be left";
    ScoreManager::SetCoinBalance(501);
    EXPECT_TRUE(cars.CheckifCarIsUnlockablebyCoinBalance());

    cars.UnlockAllCars();
    EXPECT_TRUE(cars.IsAllCarUnlocked());
    const int counted = TotalCarsUnlocked;
    cars.UnlockAllCars();
    EXPECT_EQ(TotalCarsUnlocked, counted);
}
