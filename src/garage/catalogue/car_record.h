// A car in the catalogue: what it is called, what it can do, how one comes to own it, and what its customisation costs.
//
// The catalogue is JSON with short keys (car_record.cpp), since it also comes from outside; assets/resources/Garage/README.md
// explains them. A value that makes no sense throws.
#pragma once

#include "core/state/cars.h"
#include "engine/core/math.h"

#include <nlohmann/json_fwd.hpp>

// The shape of the body: chooses how cameras frame the car, see car_type_data.h.
enum class VehicleTypes {
    CAR,
    SUV,
    BUS,
    MINI_BUS,
    NEW_CAR,
    NEW_SUV,
    NEW_BUS,
    NEW_MINI_BUS,
    SMALL_BUS,
    MEGA_BUS,
    MONSTER_CAR,
    VAN,
    OTHER,
    SPORTS_CAR,
    NEW_SPORTS_CAR,
    BIG_BUS,
    ARMOUR_CAR,
    CRAZY_SUV,
    CONCEPT_CAR,
    NEW_CONCEPT_CAR,
    NEW_MEGA_BUS,
    NEW_SUV_TRUCK,
    NEW_BIG_BUS,
    NEW_BIG_TRUCK,
    BIG_TRUCK,
    SUV_TRUCK
};

enum class CustomiseOptions // combined as bits
{
    COLORS = 1,
    DECALS = 2,
    RIMS = 4,
    SPOILERS = 8,
    NEONS = 16
};

enum class CustomOptionType { NONE, HOT, PERFECT, REGULAR }; // the badge of an option

struct CustomOptionPricing
{
    CustomOptionPricing() = default;
    explicit CustomOptionPricing(const nlohmann::json& json);
    nlohmann::json Serialize() const;

    int VideoAds = 1, Keys = 0, Blueprints = 0, Coins = 0; // each alone unlocks it; 0: not for sale that way
    CustomOptionType Label = CustomOptionType::NONE;
};

struct ColorOptionPricing : CustomOptionPricing
{
    ColorOptionPricing() = default;
    explicit ColorOptionPricing(const nlohmann::json& json);
    nlohmann::json Serialize() const;

    Color color{0, 0, 0, 1};
};

struct DynamicCarProperties : KRVGameConstants::CarRecord
{
    DynamicCarProperties() = default;
    explicit DynamicCarProperties(const nlohmann::json& json);
    nlohmann::json Serialize(); // fills price lists that are missing
    // What the game reads past in a car that it can read: keys and words that it doesn't know, ways to own it without a price.
    static std::vector<std::string> Oddities(const nlohmann::json& car);

    std::string CarAssetName;
    int Health = 0, Speed = 0;  // what the car stands in a level; its top speed, as the speedometer shows it
    bool isAssetBundle = false; // its template is downloaded
    VehicleCategory CarCategory = VehicleCategory::Economy;
    std::string CategoryWord() const; // for statistics: "heavyduty"
    VehicleTypes CarType = VehicleTypes::CAR;

    // Each way to own the car is open or not, and has its price.
    bool IsCarUnlocked =
        false; // the garage shows no lock; whether the player owns it is KRVGameConstants::IsCarUnlocked
    bool UnlockByCoin = false, UnlockByXP = false, UnlockByBluePrints = false, UnlockByKeys = false,
         UnlockByAds = false;
    bool UnlockBySpecificBluePrints = false; // only by collecting its own
    int CoinValue = 0, XPValue = 0, BluePrintsValue = 0, KeysValue = 0, AdsValue = 0;
    int LoanCoinValue = 0;
    bool IsTestDrive = false;
    int TestDriveAdsValue = 0;

    int CustomiseOption = 0; // the kinds that the car offers, of CustomiseOptions
    std::vector<ColorOptionPricing> ColorPricing;
    std::vector<CustomOptionPricing> DecalsPricing, RimPricing, SpoilerPricing, NeonPricing;
    bool Offers(CustomiseOptions kind) const { return CustomiseOption & static_cast<int>(kind); }
    // The usual price where the list ends before the option, counted from 0.
    const CustomOptionPricing& PriceOf(CustomiseOptions kind, int option) const;
    int PriceCount(CustomiseOptions kind) const;
    void FillMissingPrices(); // of the kinds that the car offers

    float GarageCamMargin = 0, heightOffset = 0; // of the garage's camera
    float spawnPointHeight = 0, spawnPointHeight_garage = 0;
};

// Videos that are still to be watched.
Stored<int> VideosToOwn(const DynamicCarProperties& car);
Stored<int> VideosToTry(const DynamicCarProperties& car);

// ---- Colours as the catalogue writes them: "FF8000FF", red first

Color hexToColor(std::string_view hex); // also "#ff8000" and "0xff8000"; "NULL" is no colour
std::string ColorToHex(Color color);
std::vector<Color> StringArrayToColorArray(const std::vector<std::string>& texts);
std::vector<std::string> ColorArrayToStringArray(const std::vector<Color>& colors);
std::string ColorArrayToStringJson(const std::vector<Color>& colors); // without quotes: [FF0000FF,0000FFFF]
