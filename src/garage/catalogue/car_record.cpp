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
double Number(const Json& json, const char* expected)
{
    if (!json.is_number()) throw std::invalid_argument(fmt::format("expected {}, not {}", expected, json.dump()));
    return json.get<double>();
}
const std::string& Word(const Json& json)
{
    if (!json.is_string()) throw std::invalid_argument(fmt::format("expected a text, not {}", json.dump()));
    return json.get_ref<const std::string&>();
}
void Take(const Json& json, int& value) { value = Within<int>(std::trunc(Number(json, "a number"))); }
void Take(const Json& json, float& value) { value = Within<float>(Number(json, "a number")); }
void Take(const Json& json, bool& value) { value = std::trunc(Number(json, "0 or 1")) != 0; }
void Take(const Json& json, std::string& value) { value = json.is_string() ? json.get<std::string>() : ""; }
void Take(const Json& json, Color& value) { value = hexToColor(Word(json)); }
void Take(const Json& json, VehicleTypes& value)
{
    value = ParseEnum<VehicleTypes>(Word(json)).value_or(VehicleTypes::SUV);
}
void Take(const Json& json, VehicleCategory& value)
{
    value = ParseEnum<VehicleCategory>(Word(json)).value_or(VehicleCategory::Economy);
}
template <class Option>
void Take(const Json& json, std::vector<Option>& prices)
{
    if (!json.is_array()) throw std::invalid_argument("expected a list of prices");
    prices.clear();
    for (const Json& price : json) prices.emplace_back(price);
}

// Reads the values of one object, and logs all that is wrong at once.
class RecordReader
{
public:
    explicit RecordReader(const Json& json) : json(json)
    {
        if (!json.is_object()) throw std::invalid_argument(fmt::format("expected an object, not {}", json.dump()));
    }

    template <class T>
    void Read(const char* key, T& value)
    {
        const auto found = json.find(key);
        if (found == json.end()) return;
        try
        {
            Take(*found, value);
        }
        catch (const std::exception& error)
        {
            wrong.push_back(fmt::format("{}: {}", key, error.what()));
        }
    }
    void Finish() const
    {
        if (!wrong.empty()) throw std::invalid_argument(fmt::format("{}", fmt::join(wrong, "; ")));
    }

private:
    const Json& json;
    std::vector<std::string> wrong;
};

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
    RecordReader price(json);
    int label = 0;
    price.Read("V", VideoAds);
    price.Read("K", Keys);
    price.Read("B", Blueprints);
    price.Read("C", Coins);
    price.Read("Lab", label);
    price.Finish();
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
    RecordReader price(json);
    price.Read("Col", color);
    price.Finish();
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
    RecordReader car(json);
    const auto readAll = [&](const auto& keys) {
        for (const auto& [key, field] : keys) car.Read(key, this->*field);
    };
    readAll(Texts);
    ExpectFileName(CarName);
    readAll(Numbers);
    readAll(Marks);
    readAll(CameraMargins);
    readAll(SpawnHeights);
    car.Read("Typ", CarType);
    car.Read("Catgry", CarCategory);
    FillMissingPrices();
    ForEachKind(*this, [&](CustomiseOptions, const char* key, auto& prices) { car.Read(key, prices); });
    car.Finish();
}

Stored<int> VideosToOwn(const Car& car) { return {car.CarName + "_NoAdsWatched", car.AdsValue}; }
Stored<int> VideosToTry(const Car& car) { return {car.CarName + "_NoTestDriveAdsWatched", car.TestDriveAdsValue}; }

namespace
{
using Names = std::vector<std::string>;
const Car anyCar;

Names KeysOfACar()
{
    Names keys{"Typ", "Catgry"};
    const auto add = [&](const auto& table) {
        for (const auto& [key, field] : table) keys.push_back(key);
    };
    add(Texts), add(Numbers), add(Marks), add(CameraMargins), add(SpawnHeights);
    ForEachKind(anyCar, [&](CustomiseOptions, const char* key, const auto&) { keys.push_back(key); });
    return keys;
}

void FindStrangeKeys(const Json& json, const Names& known, const std::string& place, Names& strange)
{
    for (auto& [key, value] : json.items())
        if (!std::ranges::count(known, key))
            strange.push_back(
                fmt::format("{}there is no \"{}\"{}", place, key, text::DidYouMean(text::Nearest(key, known))));
}

template <class E>
void FindStrangeWord(const Json& car, const char* key, Names& strange)
{
    const std::string word = car.value(key, std::string(EnumName(E())));
    Names known;
    for (std::string_view name : EnumNames<E>())
        if (!name.empty()) known.emplace_back(name);
    if (!std::ranges::count(known, word))
        strange.push_back(
            fmt::format("{}: there is no \"{}\"{}", key, word, text::DidYouMean(text::Nearest(word, known))));
}
}

Names DynamicCarProperties::Oddities(const Json& car)
{
    static const Names keys = KeysOfACar(), ofAPrice{"V", "K", "B", "C", "Lab"},
                       ofAColour{"V", "K", "B", "C", "Lab", "Col"};
    constexpr std::pair<const char*, const char*> Prices[]{
        {"U_Coin", "Coin_Val"}, {"U_XP", "XP_Val"}, {"U_BP", "BP_Val"}, {"U_Key", "Key_Val"}, {"U_Ad", "Ad_Val"}};
    Names strange;
    FindStrangeKeys(car, keys, "", strange);
    FindStrangeWord<VehicleTypes>(car, "Typ", strange);
    FindStrangeWord<VehicleCategory>(car, "Catgry", strange);
    for (const auto& [way, price] : Prices)
        if (car.value(way, 0.0) != 0 && car.value(price, 0.0) <= 0)
            strange.push_back(fmt::format("{} needs a {}: it would cost nothing", way, price));
    ForEachKind(anyCar, [&](CustomiseOptions kind, const char* key, const auto&) {
        const Names& known = kind == CustomiseOptions::COLORS ? ofAColour : ofAPrice;
        if (car.contains(key))
            for (size_t i = 0; i < car[key].size(); ++i)
                FindStrangeKeys(car[key][i], known, fmt::format("{}[{}]: ", key, i), strange);
    });
    return strange;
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

std::string DynamicCarProperties::CategoryWord() const { return text::ToLower(EnumName(CarCategory)); }

const CustomOptionPricing& DynamicCarProperties::PriceOf(CustomiseOptions kind, int option) const
{
    static const CustomOptionPricing usual;
    const CustomOptionPricing* price = &usual;
    ForEachKind(*this, [&](CustomiseOptions each, const char*, const auto& prices) {
        if (each == kind && option >= 0 && option < std::ssize(prices)) price = &prices[option];
    });
    return *price;
}

int DynamicCarProperties::PriceCount(CustomiseOptions kind) const
{
    int count = 0;
    ForEachKind(*this, [&](CustomiseOptions each, const char*, const auto& prices) {
        if (each == kind) count = static_cast<int>(prices.size());
    });
    return count;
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
