#include "garage/offers/car_upsell_manager.h"

#include "content/asset_bundle_download_manager.h"
#include "content/bundles/asset_handler.h"
#include "engine/net/untrusted_json.h"
#include "garage/catalogue/car_dynamic_data.h"

#include <set>

using namespace KRVGameConstants;

namespace
{

constexpr const char* carNameListToShow[]{
    "ts_spt_008",   "ts_con_012",   "ts_sed_005", "krv_con_003", "ts_suv_004",  "kv_con_001", "ts_cup_002",
    "cg_911_001",   "ua_mus_001",   "ts_trk_013", "sq_mus_001",  "ts_bus_010",  "kv_trk_013", "ts_hot_002",
    "sq_spt_001",   "ts_con_023",   "sq_suv_001", "sq_hbk_001",  "ts_con_019",  "sq_mus_002", "ua_suv_001",
    "hm_bus_006",   "ua_suv_002",   "ts_txi_001", "ua_spt_001",  "ts_911_001",  "ts_trk_012", "ts_spt_015",
    "ua_spt_002",   "ts_con_022",   "kv_trk_016", "kv_suv_005",  "cg_mus_001",  "kv_czy_001", "ua_trk_001",
    "kv_czy_007",   "kv_bus_005",   "ts_vin_002", "kv_bus_006",  "ts_spt_013",  "kv_suv_002", "ts_sed_004",
    "ts_suv_006",   "ts_spt_004",   "kv009",      "sq_trk_001",  "dcw_trk_003", "cg_suv_002", "cg_911_001_A",
    "ts_suv_008",   "kv015",        "kv017",      "ts_911_006",  "cg_suv_001",  "sq_hbk_002", "ts_trk_009",
    "ts_sed_008",   "ts_911_007",   "cg_spt_004", "hm_mus_001",  "ts_suv_009",  "kv011",      "ts_cup_001",
    "ts_trk_002",   "ts_911_002",   "ts_spt_014", "kv_suv_001",  "kv010",       "kv_suv_003", "kv_suv_009",
    "kv_trk_001",   "ts_mus_014",   "kv_suv_006", "kv_suv_004",  "sq_suv_002",  "kv019",      "ts_sed_001",
    "ts_mus_003",   "sq_hbk_003",   "sq_hbk_004", "sq_suv_003",  "sq_suv_005",  "hm_sed_002", "kv_trk_015_m",
    "kv_trk_016_m", "kv_spt_001_m", "hm_spt_020", "sq_suv_004",  "hm_hbk_011"};

Stored<int> Wins{"CountToShowPopup", 0}; // since the last offer
// All that can be on offer, as saves have always kept it. Only which cars were shown is read again.
Stored<std::string> CarUpsellData{"CarUpsellData", "", Saves::Later};

struct Shelf
{
    int price = 0, reducedPrice = 0; // the second is that of the next cheaper cars
    CarList cars;
};

// The cars that coins buy, from the cheapest.
std::vector<Shelf> ByPrice()
{
    std::map<int, CarList> byPrice;
    for (const char* name : carNameListToShow)
        if (const auto car = CarDynamicData::Find(name); car && car->UnlockByCoin && car->CoinValue > 0)
            byPrice[car->CoinValue].push_back(car);
    std::vector<Shelf> categories;
    for (auto& [price, cars] : byPrice)
        categories.push_back({price, categories.empty() ? price : categories.back().price, std::move(cars)});
    return categories;
}

// ---- Cars that were shown wait until all others of their price had their turn

using ShownCars = std::set<std::string>;

ShownCars ReadShown()
try
{
    ShownCars shown;
    const Json saved = net::ParseUntrustedJson(CarUpsellData.Get()).value_or(Json());
    for (const Json& category : saved.at("categoryData"))
        for (const Json& car : category.at("carList"))
            if (car.at("CarShown").get<bool>()) shown.insert(car.at("CarName").get<std::string>());
    return shown;
}
catch (const Json::exception&)
{
    return {}; // a save without it, or a broken one
}

void KeepOffers(const std::vector<Shelf>& categories, const ShownCars& shown)
{
    using List = nlohmann::ordered_json;
    const AssetHandler& bundles = AssetHandler::Instance();
    List all = List::array();
    for (const Shelf& category : categories)
    {
        List cars = List::array();
        for (const auto& car : category.cars)
            cars.push_back({{"CarName", car->CarName},
                            {"CarPrice", car->CoinValue},
                            {"CarUnlocked", IsCarUnlocked(car->CarName).Get()},
                            {"CarAssetbundle", car->isAssetBundle},
                            {"CarAssetbundleDownloaded", car->isAssetBundle && bundles.IsAssetDownloaded(car->CarName)},
                            {"CarShown", shown.contains(car->CarName)},
                            {"Speed", car->Speed},
                            {"Health", car->Health}});
        all.push_back({{"CarPrice", category.price}, {"DiscountCarPrice", category.reducedPrice}, {"carList", cars}});
    }
    CarUpsellData = List{{"categoryData", all}}.dump();
}

std::shared_ptr<DynamicCarProperties> PickFrom(CarList cars, ShownCars& shown)
{
    const auto isNext = [](const DynamicCarProperties& car, bool wasShown) {
        return CarUpsellManager::CarSelect({IsCarUnlocked(car.CarName), car.isAssetBundle,
                                            AssetBundleDownloadManager::IsCarDownloaded(car.CarName), wasShown});
    };
    std::erase_if(cars, [&](const auto& car) { return !isNext(*car, false); });
    if (cars.empty()) return nullptr;
    const auto fresh =
        std::ranges::find_if(cars, [&](const auto& car) { return isNext(*car, shown.contains(car->CarName)); });
    if (fresh != cars.end()) return *fresh;
    for (const auto& car : cars) shown.erase(car->CarName);
    return cars.front();
}

// One that is a little too dear, and cheaper ones.
std::vector<CarUpsellDataToShow> PickCars(const std::vector<Shelf>& categories, int coins, ShownCars& shown)
{
    const auto dearer = std::ranges::upper_bound(categories, coins, {}, &Shelf::price);
    if (dearer - categories.begin() < 2) return {};
    std::vector<CarUpsellDataToShow> offers;
    for (auto category = dearer == categories.end() ? dearer : dearer + 1;
         category != categories.begin() && offers.size() < 3;)
    {
        --category;
        if (const auto car = PickFrom(category->cars, shown))
            offers.push_back({car, category->price, offers.size() < 2 ? category->reducedPrice : category->price});
    }
    return offers;
}

}

std::span<const char* const> CarUpsellManager::CarNameListToShow() { return carNameListToShow; }

int CarUpsellManager::LevelCurrentCount() { return Wins; }

void CarUpsellManager::CountWin() { Wins = std::min(Wins + 1, CountToShowPopup); }

void CarUpsellManager::BeginAnew() { KeepOffers(ByPrice(), {}); }

[[maybe_unused]] static const bool hearsOfCars = (CarDynamicData::populated.Add(&CarUpsellManager::BeginAnew), true);

std::vector<CarUpsellDataToShow> CarUpsellManager::SelectCars(int coins)
{
    if (Wins < CountToShowPopup) return {};
    const preferences::Together selection;
    Wins = 0;
    const std::vector<Shelf> categories = ByPrice();
    ShownCars shown = ReadShown();
    std::vector<CarUpsellDataToShow> offers = PickCars(categories, coins, shown);
    if (offers.size() < 3) offers.clear();
    for (const auto& offer : offers) shown.insert(offer.car->CarName);
    KeepOffers(categories, shown);
    return offers;
}
