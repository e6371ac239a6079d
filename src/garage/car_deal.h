// What a player may do with a car right now, and how he comes by it. Every screen that shows or sells cars asks here.
//
//     const CarDeal deal(*car);
//     if (deal.Sells(PriceOptions::COINS) && BuyCar(*car, PriceOptions::COINS)) ...
#pragma once

#include "economy/currency.h"
#include "garage/catalogue/car_record.h"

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
// Pays and unlocks as one. Where the money came from, for statistics; none, and nothing happens, where the player has too
// little, where the car isn't for sale that way, or is his already.
std::optional<std::string> BuyCar(const DynamicCarProperties& car, PriceOptions currency);

// Videos that are still to be watched: for counted::Video and counted::Text.
Stored<int> VideosToOwn(const DynamicCarProperties& car);
Stored<int> VideosToTry(const DynamicCarProperties& car);
