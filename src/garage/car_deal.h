// What a player may do with a car right now, and how he comes by it. Every screen that shows or sells cars asks here.
//
//     if (CarDeal(*car).Sells(PriceOptions::COINS)) BuyCar(*car, PriceOptions::COINS, "catalogue");
//
// Nobody pays for a car that he owns. `source` names the screen, for statistics.
#pragma once

#include "economy/currency.h"
#include "garage/catalogue/car_record.h"
#include "services/firebase_helper.h"

struct CarDeal
{
    explicit CarDeal(const DynamicCarProperties& car);
    bool Sells(PriceOptions currency) const;

    bool isOwn = false;                // his to drive: he owns it, or it is free
    bool isTestDriveReady = false;     // he may try it, for some levels yet
    bool offersTestDriveVideo = false; // he may try it after some videos
    bool offersVideo = false;          // he owns it after some videos
    bool needsExperience = false, needsOwnBluePrints = false;

private:
    const DynamicCarProperties& car;
};

// His own, or one that he may still try.
bool MayDrive(const std::string& car);

Amount PriceOf(const DynamicCarProperties& car, PriceOptions currency);
// As below, for another price than usual.
bool BuyCar(const DynamicCarProperties& car, const Amount& price, const std::string& source);

// Pays and unlocks as one. A player who has too little hears of it. True: the car is his now.
bool BuyCar(const DynamicCarProperties& car, PriceOptions currency, const std::string& source);
// For its loan price the player drives it in the next level. False, and nothing is paid, where that can't be.
bool BorrowCar(const DynamicCarProperties& car);

// Videos that are still to be watched.
Stored<int> VideosToOwn(const DynamicCarProperties& car);
Stored<int> VideosToTry(const DynamicCarProperties& car);
// One was watched to its end, for this placement. The last one brings the car, or its test drive.
void CountVideoToOwn(const DynamicCarProperties& car, const std::string& source, const std::string& placement);
// Counts towards owning the car as well, where that takes videos, too.
void CountVideoToTry(const DynamicCarProperties& car, const std::string& source, const std::string& placement);

// For statistics: the player has seen or chosen it there. The screen may add to it, and sends it.
AnalyticsEvent CarEvent(const char* event, const DynamicCarProperties& car, const std::string& source);
