// What the player has chosen, bought and still to pay of what can be changed on a car. Options are counted from 0;
// -1 is what the car came with.
//
//     const CarOptions options(CarDynamicData::Find("ts_suv_002"));
//     if (!options.Buy(CustomiseOptions::RIMS, 2, PriceOptions::COINS)) ...
#pragma once

#include "economy/currency.h"
#include "engine/core/event.h"
#include "garage/customise/option_kinds.h"
#include "services/firebase_events_manager.h"

class CarOptions
{
public:
    explicit CarOptions(std::shared_ptr<const DynamicCarProperties> car) : car(std::move(car)) {}
    const DynamicCarProperties& Car() const { return *car; }

    int Count(CustomiseOptions kind) const; // of those that have a price; 0 for what the car doesn't offer
    bool IsUnlocked(CustomiseOptions kind, int option) const;
    engine::Stored<int> VideosLeft(CustomiseOptions kind, int option) const;

    // What the car wears. Colours and decals both paint it, so that only the one chosen last counts.
    int Chosen(CustomiseOptions kind) const;
    int Painted() const { return Choice(CustomiseOptions::COLORS); } // the colour, also below a decal
    void Choose(CustomiseOptions kind, int option) const;
    void Reset(CustomiseOptions kind) const { Choose(kind, KindOf(kind).atFirst); }
    bool IsAnyChosen() const;

    // What is paid for is chosen, too, and saved together with the price. False, and nothing happens, where there isn't
    // enough. An own option costs nothing again.
    bool Buy(CustomiseOptions kind, int option, PriceOptions currency) const;
    KRVFirebaseEventsManager::NotEnough Wish(CustomiseOptions kind, int option) const; // for the dialog that says so
    // A video was watched for it; true once it is owned.
    bool CountVideo(CustomiseOptions kind, int option) const;

    // It is the car being customised from now on, of which KRVGameConstants tells the screens.
    void Publish() const;

private:
    engine::Stored<int> Choice(CustomiseOptions kind) const;
    engine::Stored<int> PaintMode() const;
    engine::Stored<bool> Unlocked(CustomiseOptions kind, int option) const;
    void Unlock(CustomiseOptions kind, int option) const;

    std::shared_ptr<const DynamicCarProperties> car;
};

// How many coins, keys, blueprints or videos it costs; 0: it isn't for sale that way.
int PriceIn(PriceOptions currency, const CustomOptionPricing& price);

// ---- Raised once it is saved

struct LookSale
{
    const DynamicCarProperties& car;
    CustomiseOptions kind;
    int option;
    Amount price;
    std::string origin; // of the money: "earned" or "bought"
};
inline Event<const LookSale&> lookBought;

struct LookVideo
{
    const DynamicCarProperties& car;
    CustomiseOptions kind;
    int option;
    int left; // until it is the player's
};
inline Event<const LookVideo&> lookVideoCounted;
