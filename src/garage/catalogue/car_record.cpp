#include "garage/catalogue/car_record.h"

#include "engine/core/field_types.h"
#include "engine/core/text.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace
{
using Car = DynamicCarProperties;

constexpr int OptionsOfAKind = 4; // where the catalogue lists none

template <class T>
struct Key
{
    const char* key;
    T Car::*field;
};
constexpr Key<std::string> Texts[]{{"Name", &Car::CarName}, {"A_name", &Car::CarAssetName}};
constexpr Key<int> Numbers[]{{"No", &Car::CarNumbInGarage},
                             {"Hlth", &Car::Health},
                             {"Spd", &Car::Speed},
                             {"Coin_Val", &Car::CoinValue},
                             {"XP_Val", &Car::XPValue},
                             {"BP_Val", &Car::BluePrintsValue},
                             {"Ad_Val", &Car::AdsValue},
                             {"LnCoin_Val", &Car::LoanCoinValue},
                             {"Key_Val", &Car::KeysValue},
                             {"TDAds_Val", &Car::TestDriveAdsValue},
                             {"Cust_Op", &Car::CustomiseOption}};
constexpr Key<bool> Marks[]{{"IsU", &Car::IsCarUnlocked},
                            {"U_Coin", &Car::UnlockByCoin},
                            {"IsAB", &Car::isAssetBundle},
                            {"U_XP", &Car::UnlockByXP},
                            {"U_BP", &Car::UnlockByBluePrints},
                            {"U_Ad", &Car::UnlockByAds},
                            {"U_SP_BP", &Car::UnlockBySpecificBluePrints},
                            {"U_Key", &Car::UnlockByKeys},
                            {"IsTD", &Car::IsTestDrive}};
constexpr Key<float> CameraMargins[]{{"Cam_Mrgn", &Car::GarageCamMargin}, {"Hgt_Off", &Car::heightOffset}};
constexpr Key<float> SpawnHeights[]{{"Sp_hgt", &Car::spawnPointHeight}, {"Sp_hgt_g", &Car::spawnPointHeight_garage}};

template <class Record, class Visit>
void ForEachKind(Record& car, Visit visit)
{
    visit(CustomiseOptions::COLORS, "ColorPrc", car.ColorPricing);
    visit(CustomiseOptions::DECALS, "DecalPrc", car.DecalsPricing);
    visit(CustomiseOptions::RIMS, "RimPrc", car.RimPricing);
    visit(CustomiseOptions::SPOILERS, "SplrPrc", car.SpoilerPricing);
    visit(CustomiseOptions::NEONS, "NeonPrc", car.NeonPricing);
}

template <class T>
T Within(double number)
{
    if (number < std::numeric_limits<T>::lowest() || number > std::numeric_limits<T>::max())
        throw std::out_of_range(fmt::format("{} is out of range", number));
    return static_cast<T>(number);
}
void Take(const Json& json, int& value) { value = Within<int>(std::trunc(json.get<double>())); }
void Take(const Json& json, float& value) { value = Within<float>(json.get<double>()); }
void Take(const Json& json, bool& value) { value = std::trunc(json.get<double>()) != 0; }
void Take(const Json& json, std::string& value) { value = json.is_string() ? json.get<std::string>() : ""; }

template <class T>
void Read(const Json& json, const char* key, T& value)
{
    if (auto found = json.find(key); found != json.end()) Take(*found, value);
}

template <class E>
void ReadMember(const Json& json, const char* key, E& value, E unknown)
{
    if (auto found = json.find(key); found != json.end())
        value = ParseEnum<E>(found->template get_ref<const std::string&>()).value_or(unknown);
}

template <class Option>
void ReadPrices(const Json& json, const char* key, std::vector<Option>& prices)
{
    const auto found = json.find(key);
    if (found == json.end()) return;
    prices.clear();
    for (const Json& price : found->get_ref<const Json::array_t&>()) prices.emplace_back(price);
}

void ExpectObject(const Json& json)
{
    if (!json.is_object())
        throw std::invalid_argument(fmt::format("a {} stands where an object should", json.type_name()));
}

// The id becomes a part of the names of files.
void ExpectFileName(std::string_view car)
{
    if (car.find_first_of("/\\") != car.npos || car.find("..") != car.npos)
        throw std::invalid_argument(fmt::format("\"{}\" can't be a car's id", car));
}
}

// ---- Prices

CustomOptionPricing::CustomOptionPricing(const Json& json)
{
    ExpectObject(json);
    int label = 0;
    Read(json, "V", VideoAds);
    Read(json, "K", Keys);
    Read(json, "B", Blueprints);
    Read(json, "C", Coins);
    Read(json, "Lab", label);
    if (const auto badge = static_cast<CustomOptionType>(label); !EnumName(badge).empty()) Label = badge;
}

Json CustomOptionPricing::Serialize() const
{
    Json json{{"V", VideoAds}};
    if (Coins > 0) json["C"] = Coins;
    if (Keys > 0) json["K"] = Keys;
    if (Blueprints > 0) json["B"] = Blueprints;
    if (Label != CustomOptionType::NONE) json["Lab"] = static_cast<int>(Label);
    return json;
}

ColorOptionPricing::ColorOptionPricing(const Json& json) : CustomOptionPricing(json), color{0, 0, 0, 0}
{
    if (json.contains("Col")) color = hexToColor(json["Col"].get_ref<const std::string&>());
}

Json ColorOptionPricing::Serialize() const
{
    Json json = CustomOptionPricing::Serialize();
    json["Col"] = ColorToHex(color);
    return json;
}

// ---- Cars

DynamicCarProperties::DynamicCarProperties(const Json& json)
{
    ExpectObject(json);
    const auto readAll = [&](const auto& keys) {
        for (const auto& [key, field] : keys) Read(json, key, this->*field);
    };
    readAll(Texts);
    ExpectFileName(CarName);
    readAll(Numbers);
    readAll(Marks);
    readAll(CameraMargins);
    readAll(SpawnHeights);
    ReadMember(json, "Typ", CarType, VehicleTypes::SUV);
    ReadMember(json, "Catgry", CarCategory, VehicleCategory::Economy);
    FillMissingPrices();
    ForEachKind(*this, [&](CustomiseOptions, const char* key, auto& prices) { ReadPrices(json, key, prices); });
}

Json DynamicCarProperties::Serialize()
{
    Json json{{"Typ", EnumName(CarType)}, {"Catgry", EnumName(CarCategory)}};
    for (const auto& [key, field] : Texts) json[key] = this->*field;
    for (const auto& [key, field] : Numbers) json[key] = this->*field;
    for (const auto& [key, field] : Marks) json[key] = this->*field ? 1 : 0;
    for (const auto& [key, field] : CameraMargins) json[key] = std::nearbyint(this->*field * 100.0) / 100;
    for (const auto& [key, field] : SpawnHeights) json[key] = this->*field;
    FillMissingPrices();
    ForEachKind(*this, [&](CustomiseOptions kind, const char* key, const auto& prices) {
        if (!Offers(kind)) return;
        Json& list = json[key] = Json::array();
        for (const auto& price : prices) list.push_back(price.Serialize());
    });
    return json;
}

const CustomOptionPricing& DynamicCarProperties::PriceOf(CustomiseOptions kind, int option) const
{
    static const CustomOptionPricing usual;
    const CustomOptionPricing* price = &usual;
    ForEachKind(*this, [&](CustomiseOptions each, const char*, const auto& prices) {
        if (each == kind && option >= 0 && option < std::ssize(prices)) price = &prices[option];
    });
    return *price;
}

void DynamicCarProperties::FillMissingPrices()
{
    ForEachKind(*this, [&](CustomiseOptions kind, const char*, auto& prices) {
        if (Offers(kind) && prices.empty()) prices.resize(OptionsOfAKind);
    });
}

// ---- Colours

Color hexToColor(std::string_view hex)
{
    if (hex == "NULL") return {0, 0, 0, 0};
    const std::string digits = text::Replace(text::Replace(std::string(hex), "0x", ""), "#", "");
    const auto channel = [&](size_t at) {
        unsigned byte = 0;
        const char* begin = digits.data() + at;
        if (at + 2 > digits.size() || std::from_chars(begin, begin + 2, byte, 16).ptr != begin + 2)
            throw std::invalid_argument(fmt::format("\"{}\" is no colour", hex));
        return static_cast<float>(byte) / 255;
    };
    return {channel(0), channel(2), channel(4), digits.size() == 8 ? channel(6) : 1};
}

std::string ColorToHex(Color color)
{
    const auto byte = [](float channel) { return std::lround(Clamp01(channel) * 255); };
    return fmt::format("{:02X}{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b), byte(color.a));
}

namespace
{
template <class To, class From, class Convert>
std::vector<To> ConvertEach(const std::vector<From>& values, Convert convert)
{
    std::vector<To> converted;
    std::ranges::transform(values, std::back_inserter(converted), convert);
    return converted;
}
}

std::vector<Color> StringArrayToColorArray(const std::vector<std::string>& texts)
{
    return ConvertEach<Color>(texts, hexToColor);
}

std::vector<std::string> ColorArrayToStringArray(const std::vector<Color>& colors)
{
    return ConvertEach<std::string>(colors, ColorToHex);
}

std::string ColorArrayToStringJson(const std::vector<Color>& colors)
{
    return fmt::format("[{}]", fmt::join(ColorArrayToStringArray(colors), ","));
}
