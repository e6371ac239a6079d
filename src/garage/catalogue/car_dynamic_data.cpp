#include "garage/catalogue/car_dynamic_data.h"

#include "core/state/cars.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/net/http.h"
#include "engine/net/untrusted_json.h"
#include "framework/buttons/button_actions.h"
#include "framework/game/game_manager.h"
#include "garage/car_turn.h"
#include "services/firebase_remote_config.h"
#include <nlohmann/json.hpp>

SCENE_FIELDS(CarDynamicData, dragfactor, brakeboost, isOnline, localCarDataSO)
SCENE_NEEDS(CarDynamicData, localCarDataSO)
SCENE_OPERATIONS(CarDynamicData, ResetTestDriveValues)

using namespace KRVGameConstants;

namespace
{
std::optional<VehicleCategory> CategoryOfCar(const std::string& name)
{
    const auto car = CarDynamicData::Find(name);
    return car ? std::optional(car->CarCategory) : std::nullopt;
}

ANSWERS(CategoryOfCar, CategoryOfCar)

Stored<std::vector<std::string>> untoldCars{"CarsOfExperienceUntold", std::vector<std::string>{}};

Stored<int> TestDriveBalance(const std::string& car)
{
    return {car + "_TestDriveBalance", TestDriveLevelBalance.Get(), Saves::Later};
}
Stored<bool> IsTestDriveLevelPlayed(const std::string& car, int level)
{
    return {fmt::format("{}_TestDriveLevelPlayed_{}", car, level), false, Saves::Later};
}

// The level that took the last test drive. None where it took nothing, since the car had been tried there before.
Stored<int> LevelOfTestDrive{"LevelOfTestDrive", -1};

// The game may have ended in a level. A car that was being tried there is in the garage, ready to be tried.
void EndTurnsOfLastRun()
{
    const preferences::Together start;
    car_turn::End(CarTurn::Lent); // the stronger claim
    if (car_turn::IsOn(CarTurn::Tried) && !car_turn::IsFinished(CarTurn::Tried))
        CarDynamicData::GiveBackTestDrive(CurrentCar);
    LevelOfTestDrive.Reset();
    car_turn::EndAll();
}

// Who has tried a car finds his own in the garage. One that is still to be driven waits there.
void EndTestDriveBefore(const std::string& scene)
{
    if (scene != SceneName::GARAGE || !IsTestDriveDone || !car_turn::IsOn(CarTurn::Tried)) return;
    log::Debug("TEST DRIVING --> test drive complete for car  {}", CurrentCar.Get());
    car_turn::End(CarTurn::Tried);
}
}

// ---- Loading

void CarDynamicData::GameSetup()
{
    SingletonPersistant::GameSetup();
    EndTurnsOfLastRun();
    UpdateCategoryLists();
    if (localCarDataSO) LoadValuesOffline(); // a level that is started alone may lend a car
    OnButtonClickLoadScene::Leaving.Add(this, EndTestDriveBefore);
}

void CarDynamicData::OnEnable()
{
    if (KRVFirebaseRemoteConfig::isFirebaseRemoteDataFetched)
        LoadGarageData();
    else
        KRVFirebaseRemoteConfig::OnFirebaseRemoteConfigDataFetched.Add(this, &CarDynamicData::LoadGarageData);
}

void CarDynamicData::OnStart() { LoadValuesOffline(); }

void CarDynamicData::LoadValuesOffline()
{
    log::Debug("CARDATA-->Loading car data offline");
    PopulateValues(*localCarDataSO);
}

RoutineHandle CarDynamicData::LoadGarageData()
{
    if (!isOnline)
        LoadValuesOffline();
    else if (!isCarsDynamicDataLoaded && net::IsOnline())
        return StartRoutine(LoadValuesOnline());
    return {};
}

Routine CarDynamicData::LoadValuesOnline()
{
    log::Debug("CARDATA-->Loading car data online remote config");
    log::Debug("CARDATA-->car_dynamic_data online{}", CarsDynamicData);
    const std::string text = CarsDynamicData;
    co_await NextFrame();
    if (text.empty())
        PopulateValues(*localCarDataSO);
    else
    {
        if (!dynamicCarDataSO) dynamicCarDataSO = std::make_unique<CarData>();
        dynamicCarDataSO->LoadValues(net::ParseUntrustedJson(text).value_or(Json()));
        PopulateValues(*dynamicCarDataSO);
    }
    isCarsDynamicDataLoaded = true;
}

void CarDynamicData::PopulateValues(const CarData& source)
{
    SortedDynamicCars = source.cardata;
    UpdateCategoryLists();
    populated();
}

void CarDynamicData::UpdateCategoryLists()
{
    for (int i = 0; i < NoOfCategories; ++i)
        SortedCategoryCars[i] = {std::string(EnumName(static_cast<VehicleCategory>(i))), {}};
    for (const auto& car : SortedDynamicCars)
        SortedCategoryCars[static_cast<size_t>(car->CarCategory)].SortedCarsList.push_back(car);
}

// ---- Look-ups

std::shared_ptr<DynamicCarProperties> CarDynamicData::Find(const std::string& carName)
{
    const auto catalogue = Instance();
    return catalogue ? catalogue->GetCarProperties(carName) : nullptr;
}

std::vector<std::string> CarDynamicData::Ids()
{
    std::vector<std::string> ids;
    if (const auto catalogue = Instance())
        for (const auto& car : catalogue->SortedDynamicCars) ids.push_back(car->CarName);
    return ids;
}

std::shared_ptr<DynamicCarProperties> CarDynamicData::GetCarProperties(const std::string& carName) const
{
    const auto found = std::ranges::find(SortedDynamicCars, carName, [](const auto& car) { return car->CarName; });
    return found == SortedDynamicCars.end() ? nullptr : *found;
}

VehicleTypes CarDynamicData::GetCurrentCarType(const std::string& carName) const
{
    const auto car = GetCarProperties(carName);
    return car ? car->CarType : VehicleTypes::CAR;
}

VehicleCategory CarDynamicData::GetCurrentCarCategory(const std::string& carName) const
{
    const auto car = GetCarProperties(carName);
    return car ? car->CarCategory : VehicleCategory::Economy;
}

int CarDynamicData::GetCurrentCarNumber(const std::string& carName) const
{
    const auto car = GetCarProperties(carName);
    return car ? car->CarNumbInGarage : 0;
}

std::string CarDynamicData::GetCarCategoryByName(const std::string& carName) const
{
    return text::ToLower(EnumName(GetCurrentCarCategory(carName)));
}

CarList CarDynamicData::GetClientCars() const
{
    CarList cars = SortedDynamicCars;
    std::erase_if(cars, [](const auto& car) { return car->isAssetBundle; });
    return cars;
}

bool CarDynamicData::IsAllCarUnlocked() const
{
    return std::ranges::all_of(SortedDynamicCars, [](const auto& car) { return IsCarUnlocked(car->CarName).Get(); });
}

bool CarDynamicData::CheckifCarIsUnlockablebyCoinBalance() const
{
    return std::ranges::any_of(SortedDynamicCars, [coins = ScoreManager::GetCoinBalance()](const auto& car) {
        return !IsCarUnlocked(car->CarName) && car->CoinValue < coins;
    });
}

std::vector<std::string> CarDynamicData::GetNextAssetBundleCarNames(const std::string& currentCar, int amount) const
{
    std::vector<std::string> names;
    for (const auto& car : SortedDynamicCars)
        if (car->isAssetBundle && (!names.empty() || car->CarName == currentCar)) names.push_back(car->CarName);
    if (names.empty() || std::ssize(names) < amount) return {currentCar};
    names.resize(std::max(amount, 0));
    return names;
}

// ---- Owning and trying cars

void CarDynamicData::UnlockAllCars()
{
    if (IsAllCarUnlocked()) return;
    for (const auto& car : SortedDynamicCars)
    {
        UnlockCar(car->CarName);
        car->IsCarUnlocked = true;
        car->UnlockByCoin = car->UnlockByXP = false;
    }
}

void CarDynamicData::UnlockByExperience()
{
    const preferences::Together unlocked;
    std::vector<std::string> opened = untoldCars;
    if (const auto cars = Instance())
        for (const auto& car : cars->SortedDynamicCars)
            if (car->UnlockByXP && totalXPCount >= car->XPValue && !KRVGameConstants::IsCarUnlocked(car->CarName))
            {
                UnlockCar(car->CarName);
                car->IsCarUnlocked = true;
                opened.push_back(car->CarName);
            }
    untoldCars = opened;
}

std::string CarDynamicData::TakeUntold()
{
    std::vector<std::string> cars = untoldCars;
    if (cars.empty()) return "";
    const std::string next = cars.front();
    cars.erase(cars.begin());
    untoldCars = cars;
    return next;
}

int CarDynamicData::GetTestDriveBalance(const std::string& CarName) const
{
    const auto car = GetCarProperties(CarName);
    return car && car->IsTestDrive ? TestDriveBalance(CarName).Get() : 0;
}

bool CarDynamicData::UpdateTestDriveBalance(const std::string& CarName, bool isNew)
{
    const preferences::Together drive;
    LevelOfTestDrive.Reset();
    const int balance = GetTestDriveBalance(CarName);
    log::Debug("TEST DRIVING --> test drive balance for car  {}", balance);
    if (balance <= 0) return false;
    const Level* level = SelectedOf<Level>();
    const int number = level ? level->Number : 0;
    auto isPlayed = IsTestDriveLevelPlayed(CarName, number);
    if (isPlayed && !isNew && !drive::IsRace()) return false;
    TestDriveBalance(CarName) = balance - 1;
    isPlayed = true;
    LevelOfTestDrive = number;
    return true;
}

void CarDynamicData::AddTestDrive(const std::string& CarName)
{
    // One that has never been tried has its first drive before it anyway.
    auto balance = TestDriveBalance(CarName);
    balance = IsCarTestDriveUnlocked(CarName) ? balance + 1 : std::max(balance.Get(), 1);
    IsCarTestDriveUnlocked(CarName) = true;
}

void CarDynamicData::KeepTestDrive(const std::string& CarName)
{
    auto balance = TestDriveBalance(CarName);
    balance = std::max(balance.Get(), 1); // one that was offered after a level needs none
    IsCarTestDriveUnlocked(CarName) = true;
    LevelOfTestDrive.Reset();
}

void CarDynamicData::GiveBackTestDrive(const std::string& CarName)
{
    const preferences::Together drive;
    if (IsTestDriveDone && LevelOfTestDrive.IsSet())
    {
        auto balance = TestDriveBalance(CarName);
        balance = balance + 1;
        IsTestDriveLevelPlayed(CarName, LevelOfTestDrive).Reset();
    }
    KeepTestDrive(CarName);
}

void CarDynamicData::ResetTestDriveValues()
{
    for (const auto& car : SortedDynamicCars)
    {
        IsCarTestDriveUnlocked(car->CarName) = false;
        VideosToTry(*car) = car->TestDriveAdsValue;
    }
}
