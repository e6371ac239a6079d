#include "garage/customise/car_options.h"

#include "core/open_screens.h"
#include "garage/car_deal.h"
#include "garage/offers/first_offers.h"
#include "services/video_countdown.h"

namespace
{

constexpr int Colored = 0, Decorated = 1; // how a car is painted

}

int PriceIn(PriceOptions currency, const CustomOptionPricing& price)
{
    switch (currency)
    {
    case PriceOptions::VIDEO: return price.VideoAds;
    case PriceOptions::KEYS: return price.Keys;
    case PriceOptions::COINS: return price.Coins;
    case PriceOptions::BLUEPRINTS: return price.Blueprints;
    }
    return 0;
}

int CarOptions::Count(CustomiseOptions kind) const { return car->Offers(kind) ? car->PriceCount(kind) : 0; }

Stored<bool> CarOptions::Unlocked(CustomiseOptions kind, int option) const
{
    return {fmt::format("{}_{}_{}", car->CarName, EnumName(kind), option), false, Saves::Later};
}

Stored<int> CarOptions::VideosLeft(CustomiseOptions kind, int option) const
{
    return {fmt::format("{}_{}_{}_NoAdsWatched", car->CarName, EnumName(kind), option),
            car->PriceOf(kind, option).VideoAds, Saves::Later};
}

bool CarOptions::IsUnlocked(CustomiseOptions kind, int option) const
{
    if (option < 0 || Unlocked(kind, option)) return true;
    if (kind == CustomiseOptions::COLORS && (option == 0 || KRVGameConstants::IsColorUnlocked(car->CarName, option)))
        return true;
    const CustomOptionPricing& price = car->PriceOf(kind, option);
    return option < Count(kind) && price.VideoAds + price.Keys + price.Coins + price.Blueprints == 0;
}

// ---- The choice

Stored<int> CarOptions::Choice(CustomiseOptions kind) const
{
    return {car->CarName + std::string(KindOf(kind).choice), KindOf(kind).atFirst, Saves::Later};
}

Stored<int> CarOptions::PaintMode() const { return {car->CarName + "_PaintMode", Colored, Saves::Later}; }

int CarOptions::Chosen(CustomiseOptions kind) const
{
    const bool isDecorated = PaintMode() == Decorated && Choice(CustomiseOptions::DECALS) >= 0;
    if (kind == CustomiseOptions::COLORS && isDecorated) return -1;
    if (kind == CustomiseOptions::DECALS && !isDecorated) return -1;
    return Choice(kind);
}

void CarOptions::Choose(CustomiseOptions kind, int option) const
{
    const preferences::Together look;
    Choice(kind) = option;
    if (kind == CustomiseOptions::COLORS) PaintMode() = Colored;
    if (kind == CustomiseOptions::DECALS) PaintMode() = option < 0 ? Colored : Decorated;
    preferences::Save();
}

bool CarOptions::IsAnyChosen() const
{
    return std::ranges::any_of(OptionKinds, [&](const OptionKind& each) { return Chosen(each.kind) > each.atFirst; });
}

// ---- Paying

void CarOptions::Unlock(CustomiseOptions kind, int option) const
{
    Unlocked(kind, option) = true;
    if (kind == CustomiseOptions::COLORS) KRVGameConstants::IsColorUnlocked(car->CarName, option) = true;
    // Once the garage was found, the end of a level need not introduce it.
    if (OpenScreens::Has(GameScreen::Garage)) first_offers::End();
    Publish();
    Choose(kind, option);
}

bool CarOptions::Buy(CustomiseOptions kind, int option, PriceOptions currency) const
{
    if (IsUnlocked(kind, option))
    {
        Choose(kind, option);
        return true;
    }
    const int price = option < Count(kind) ? PriceIn(currency, car->PriceOf(kind, option)) : 0;
    if (price <= 0) return false;
    std::optional<std::string> origin;
    {
        const preferences::Together purchase;
        origin = Spend({currency, price}, SpentOn::Looks);
        if (!origin) return false;
        Unlock(kind, option);
    }
    lookBought({*car, kind, option, {currency, price}, *origin});
    return true;
}

KRVFirebaseEventsManager::NotEnough CarOptions::Wish(CustomiseOptions kind, int option) const
{
    const std::string type = KindOf(kind).Name();
    return {.type = type,
            .itemName = car->CarName,
            .custItemLabel = type + "_no",
            .custItemNo = option + 1,
            .itemCategory = car->CategoryWord(),
            .itemNo = car->CarNumbInGarage};
}

bool CarOptions::CountVideo(CustomiseOptions kind, int option) const
{
    // In the garage, one for a colour brings the car itself nearer.
    if (kind == CustomiseOptions::COLORS && OpenScreens::Has(GameScreen::Garage) && car->UnlockByAds)
        CountVideoToOwn(*car, "catalogue", KindOf(kind).video);
    Stored<int> left = VideosLeft(kind, option);
    if (!counted::Video(left, [&] { Unlock(kind, option); })) return IsUnlocked(kind, option);
    lookVideoCounted({*car, kind, option, left});
    return left == 0;
}

void CarOptions::Publish() const
{
    KRVGameConstants::customisedCar = *car;
    for (const OptionKind& each : OptionKinds)
    {
        int unlocked = 0;
        for (int option = 0; option < Count(each.kind); ++option) unlocked += IsUnlocked(each.kind, option);
        each.isOffered() = car->Offers(each.kind);
        each.unlocked() = unlocked;
        each.applied = Choice(each.kind) + 1;
    }
}
