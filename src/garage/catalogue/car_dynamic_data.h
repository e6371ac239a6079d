// The cars that the game has, and everything that is known of them. At first those that ship; once values from outside are
// there, those that they list.
//
//     if (const auto car = CarDynamicData::Find("ts_suv_002")) healthBar->Show(car->Health);
#pragma once

#include "engine/core/event.h"
#include "framework/game/singleton.h"
#include "garage/catalogue/car_data.h"

struct SortedCarsPerCategory
{
    std::string categoryName;
    CarList SortedCarsList; // by number in the garage
};

class CarDynamicData : public SingletonPersistant<CarDynamicData>
{
    COMPONENT(CarDynamicData)

public:
    static constexpr int NoOfCategories = 5;                        // of VehicleCategory
    static constexpr const char* LocalResourcePath = "CarsPrefab/"; // with a car's id: its template

    // What drives better with a common value for all cars.
    float dragfactor = 0.45f; // beyond this part of half its top speed, hard steering slows a car down
    float brakeboost = 1.5f;  // times the brakes of its template

    bool isOnline = false;       // takes the catalogue from outside
    Ref<CarData> localCarDataSO; // the one that ships

    CarList SortedDynamicCars;                                            // by category, then by number in the garage
    std::array<SortedCarsPerCategory, NoOfCategories> SortedCategoryCars; // by VehicleCategory

    // ---- Look-ups; a car that is not in the catalogue has no record and the values of an empty one

    // Also where there is no catalogue at all.
    static std::vector<std::string> Ids(); // of all cars
    static std::shared_ptr<DynamicCarProperties> Find(const std::string& carName);
    std::shared_ptr<DynamicCarProperties> GetCarProperties(const std::string& carName) const;
    VehicleTypes GetCurrentCarType(const std::string& carName) const;
    VehicleCategory GetCurrentCarCategory(const std::string& carName) const;
    int GetCurrentCarNumber(const std::string& carName) const;
    std::string GetCarCategoryByName(const std::string& carName) const; // "heavyduty"
    CarList GetClientCars() const;                                      // those that are not downloaded
    bool IsAllCarUnlocked() const;
    bool CheckifCarIsUnlockablebyCoinBalance() const;
    // The car and those after it that are downloaded too, `amount` in all; the car alone where there are fewer.
    std::vector<std::string> GetNextAssetBundleCarNames(const std::string& currentCar, int amount) const;

    // ---- Owning and trying cars

    void UnlockAllCars();
    static void UnlockByExperience();                          // those that come with the player's level
    static std::string TakeUntold();                           // one of them; none: the player has been told of all
    int GetTestDriveBalance(const std::string& CarName) const; // levels that the car may still be tried in
    // Takes one of them: once for each level, unless it is a new drive. False: it took none.
    bool UpdateTestDriveBalance(const std::string& CarName, bool isNew = false);
    void AddTestDrive(const std::string& CarName);             // of one level
    static void KeepTestDrive(const std::string& CarName);     // nothing came of it: it is ready in the garage
    static void GiveBackTestDrive(const std::string& CarName); // its lesson was never driven
    void ResetTestDriveValues();

    // ---- Loading

    void LoadValuesOffline();
    RoutineHandle LoadGarageData(); // from outside, where that is allowed and not done yet
    void UpdateCategoryLists();
    static inline Event<> populated; // the cars are others now

private:
    void GameSetup() override;
    void OnEnable() override;
    void OnStart() override;
    Routine LoadValuesOnline();
    void PopulateValues(const CarData& source);

    std::unique_ptr<CarData> dynamicCarDataSO; // the one from outside
};
