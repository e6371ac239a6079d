// The player's cars: which one is driven, which are unlocked, and what is fitted to them.
#pragma once

#include "core/state/modes.h"
#include "engine/core/object.h"
#include "engine/storage/stored.h"

namespace KRVGameConstants
{

// What the game's state needs of a car's record in the catalogue, which derives from this.
struct CarRecord
{
    std::string CarName; // the car's id; empty: no car
    int CarNumbInGarage = 0;
};

inline constexpr const char* DefaultCar = "ts_suv_002"; // every player owns it from the start

// ---- The car that is driven

inline Stored<std::string> CurrentCar{"CurrentCar", DefaultCar};
inline Stored<std::string> PreviousSelectedCar{"PreviousSelectedCar", DefaultCar}; // own car during a test drive
inline Stored<bool> isTestDriving{"isTestDriving", false};
inline Stored<bool> IsTestDriveDone{"IsTestDriveDone", false};

// ---- The garage

inline Stored<int> Last_Current_Index{"Last_Current_Index", 0};
inline Stored<bool> CarUnlockBlip{"CarUnlockBlip", false};
inline Stored<std::vector<bool>> isCarUnlockPopUpShown{"isCarUnlockPopUpShown", std::vector<bool>(39)};
inline Stored<int> DownloadedCarCount{"DownloadedCarCount", 0, Saves::Later};

// The category that the garage shows. "SUV", which no save has chosen yet, is none.
inline const ReadOnlyStored<std::string> CurrentCarCategory{"CurrentCarCategory", "SUV"};
void SetCurrentCarCategory(const std::string& category);
inline Event<VehicleCategory> CarCategoryChanged;
std::string GetCarCategoryForGarage(); // of the current car

// ---- Unlocked cars

inline constexpr const char* KEY_ISCARUNLOCKED = "CarIsUnlock_";
inline constexpr const char* KEY_ISCOLORUNLOCKED = "_colorUnlocked_";
inline constexpr const char* KEY_ISCARTESTDRIVEUNLOCKED = "CarIsTestDriveUnlock_";

inline Stored<int> TotalCarsUnlocked{"TotalCarsUnlocked", 1};
inline Stored<bool> IsCarUnlocked(const std::string& car) { return {KEY_ISCARUNLOCKED + car, false}; }
inline Stored<bool> IsCarTestDriveUnlocked(const std::string& car) { return {KEY_ISCARTESTDRIVEUNLOCKED + car, false}; }
// Colours are counted from 1.
inline Stored<bool> IsColorUnlocked(const std::string& car, int color)
{
    return {car + KEY_ISCOLORUNLOCKED + std::to_string(color), false, Saves::Later};
}
void UnlockCar(const std::string& Name);
void UnlockCarColors(const std::string& carName);

// ---- What the car being customised offers, and how much of it is unlocked

inline CarRecord customisedCar;
inline CarRecord car; // the current car's, set at the end of a level

inline Stored<bool> isColor() { return {"isColor_" + customisedCar.CarName, false, Saves::Later}; }
inline Stored<bool> isNeon() { return {"isNeon_" + customisedCar.CarName, false, Saves::Later}; }
inline Stored<bool> isDecal() { return {"isDecal_" + customisedCar.CarName, false, Saves::Later}; }
inline Stored<bool> isRim() { return {"isRim_" + customisedCar.CarName, false, Saves::Later}; }
inline Stored<bool> isSpoiler() { return {"isSpoiler_" + customisedCar.CarName, false, Saves::Later}; }
inline Stored<int> TotalColorsUnlcoked() { return {customisedCar.CarName + "TotalColorsUnlcoked", 0, Saves::Later}; }
inline Stored<int> TotalNeonsUnlcoked() { return {customisedCar.CarName + "NeonCount", 0, Saves::Later}; }
inline Stored<int> TotalDecalsUnlcoked() { return {customisedCar.CarName + "DecalCount", 0, Saves::Later}; }
inline Stored<int> TotalRimUnlcoked() { return {customisedCar.CarName + "RimsCount", 0, Saves::Later}; }
inline Stored<int> TotalSpoilersUnlcoked() { return {customisedCar.CarName + "SpoilerCount", 0, Saves::Later}; }
// Colours don't count: kinds, and options of them.
inline int TotalOptionsAvailable() { return isNeon() + isDecal() + isRim() + isSpoiler(); }
int TotalOptionsUnlocked();

// ---- The opponent in a race

inline Ref<Object> OpponentCarPrefab; // a template
std::string OpponentCar();            // its id
inline Stored<int> OpponentCarColorNo() { return {"AI_" + OpponentCar() + "_colorNo", 0}; }

}
