// Which car the screens after a drive offer, and how: first to be tried, then for coins.
//
// It walks through a fixed list of cars, one for each screen. The car stays as long as the player shows interest in it.
#pragma once

#include "engine/storage/stored.h"
#include "garage/catalogue/car_record.h"

#include <array>
#include <memory>

enum class CarUpsellStatus {
    TEST_DRIVE = 0,
    COINS = 1,
    RESET = 2, // between two rounds
    NONE = 3,  // owned already
    VIDEO = 4  // for videos
};

namespace CarUpsellSystem
{

inline constexpr std::array CarUpsellOrder{
    "ts_suv_002",   "ts_spt_008",   "ts_suv_004",  "ts_con_012", "ts_sed_005", "krv_con_003", "ts_trk_013",
    "kv_con_001",   "sq_mus_002",   "ts_cup_002",  "cg_911_001", "kv_trk_013", "ts_spt_015",  "ts_bus_010",
    "hm_bus_006",   "ts_spt_013",   "ts_con_023",  "ua_mus_001", "ts_con_022", "ts_trk_012",  "ts_911_001",
    "ts_con_019",   "sq_hbk_001",   "ts_txi_001",  "ts_hot_002", "ua_suv_002", "ua_suv_001",  "kv015",
    "ua_spt_001",   "sq_suv_001",   "sq_trk_001",  "cg_spt_004", "kv_trk_016", "ts_sed_004",  "sq_suv_004",
    "kv017",        "kv009",        "ts_cup_001",  "sq_hbk_004", "sq_suv_003", "kv_suv_002",  "ts_trk_002",
    "sq_hbk_003",   "kv_bus_006",   "kv_bus_005",  "cg_suv_002", "kv011",      "kv_suv_005",  "dcw_trk_003",
    "cg_mus_001",   "ts_sed_008",   "ts_suv_006",  "ts_vin_002", "hm_mus_001", "ua_trk_001",  "ts_911_006",
    "ts_trk_009",   "cg_911_001_A", "ts_suv_008",  "kv_suv_009", "sq_hbk_002", "kv_trk_001",  "cg_suv_001",
    "kv_suv_003",   "kv_suv_004",   "ts_spt_014",  "kv_suv_006", "hm_spt_020", "ts_mus_014",  "ts_911_002",
    "ts_911_007",   "sq_suv_002",   "kv010",       "ts_sed_001", "sq_suv_005", "kv_suv_001",  "kv019",
    "kv_trk_015_m", "ts_mus_003",   "kv_trk_016_m"};

inline Stored<int> CarUpsellOrderCounter{"CarUpsellOrderCounter", -1}; // -1: before the first offer
inline Stored<CarUpsellStatus, int> CarUpsellState{"CarUpsellState", CarUpsellStatus::RESET};
inline Stored<CarUpsellStatus, int> prevCarUpsellState{"PrevCarUpsellState",
                                                       CarUpsellStatus::RESET};      // of the car before
inline Stored<bool> isInterestShownInCarUpsell{"isInterestShownInCarUpsell", false}; // the offer stays
inline Stored<bool> isInteracted{"isInteracted", false}; // with the panel, as older scenes set it; until the next offer

// The next offer, for a screen that opens. Where nothing is left to offer: an own car.
std::shared_ptr<DynamicCarProperties> NextOffer();
// It is tried, wherever it was offered: its price comes next.
void ShowInterest(std::string_view car);

}
