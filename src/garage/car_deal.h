// What the player may do with a car right now, and how to get it. Every screen that shows or sells cars asks here.
//
//     if (CarDeal(*car).Sells(PriceOptions::COINS)) BuyCar(*car, PriceOptions::COINS, "catalogue");
//
// An own car costs nothing again. `source` names the screen to those who hear of the deal.
#pragma once

#include "economy/currency.h"
#include "engine/core/event.h"
#include "garage/catalogue/car_record.h"

struct CarDeal
{
    explicit CarDeal(const DynamicCarProperties& car);
    bool Sells(PriceOptions currency) const;

    bool isOwn = false;                // owned, or free to drive
    bool isTestDriveReady = false;     // may be tried, for some levels yet
    bool offersTestDriveVideo = false; // may be tried after some videos
    bool offersVideo = false;          // owned after some videos
    bool needsExperience = false, needsOwnBluePrints = false;

private:
    const DynamicCarProperties& car;
};

// What the player's own car can do, to compare others with it.
std::string OwnCarFacts();

// An own car, or one that may still be tried.
bool MayDrive(const std::string& car);

Amount PriceOf(const DynamicCarProperties& car, PriceOptions currency);
// As below, for another price than usual.
bool BuyCar(const DynamicCarProperties& car, const Amount& price, const std::string& source);

// Asks first, and buys once the player agrees. Whoever has too little isn't asked: buying tells him so.
void AskToBuy(const DynamicCarProperties& car, const Amount& price, Tracked* asker, std::function<void()> buy,
              const char* question = "Garage.Buy");

// Pays and unlocks as one. With too little, the player is told. True: the car is owned now.
bool BuyCar(const DynamicCarProperties& car, PriceOptions currency, const std::string& source);
// For its loan price the player drives it in the next level. False, and nothing is paid, where that can't be.
bool BorrowCar(const DynamicCarProperties& car);
// The player drives it in the next level, and then hears its price.
void TryCar(const DynamicCarProperties& car);

// A video was watched to its end, for this placement. The last one brings the car, or its test drive.
void CountVideoToOwn(const DynamicCarProperties& car, const std::string& source, const std::string& placement);
// Counts towards owning the car as well, where that takes videos, too.
void CountVideoToTry(const DynamicCarProperties& car, const std::string& source, const std::string& placement);

// ---- Raised once it is saved

struct CarSale
{
    const DynamicCarProperties& car;
    Amount price;
    std::string origin; // of the money: "earned" or "bought"
    std::string source;
};
inline Event<const CarSale&> carBought;

struct CarVideo
{
    const DynamicCarProperties& car;
    bool isToTry;
    int left; // until the car, or its test drive, is there
    std::string source, placement;
};
inline Event<const CarVideo&> carVideoCounted;

// It was chosen for the next drive, with the source: in the garage, or as the player got it after a drive.
inline Event<const DynamicCarProperties&, const std::string&> carTaken;
