#include "garage/customise/looks_offer.h"

#include "core/once.h"
#include "engine/core/runtime.h"

namespace
{

int nextKind = 0;
BEFORE_FIRST_SCENE([] { nextKind = 0; })

// Which of those that are not owned.
Stored<int> TurnOf(CustomiseOptions kind) { return {std::string(KindOf(kind).word) + "_upsell_counter", 0}; }

std::vector<int> ByLabel(const CarOptions& car, CustomiseOptions kind)
{
    std::vector<int> perfect, hot, others;
    for (int option = 0; option < car.Count(kind); ++option) switch (car.Car().PriceOf(kind, option).Label)
        {
        case CustomOptionType::PERFECT: perfect.insert(perfect.begin(), option); break;
        case CustomOptionType::HOT: hot.push_back(option); break;
        default: others.push_back(option);
        }
    perfect.insert(perfect.end(), hot.begin(), hot.end());
    perfect.insert(perfect.end(), others.begin(), others.end());
    return perfect;
}

}

std::optional<LooksOffer> NextLooks(const CarOptions& car)
{
    using enum CustomiseOptions;
    std::vector<LooksOffer> offers;
    std::vector<int> next; // for each of them, which one comes after it
    for (const CustomiseOptions kind : {NEONS, DECALS, RIMS, SPOILERS})
    {
        const std::vector<int> order = ByLabel(car, kind);
        std::vector<int> locked;
        std::ranges::copy_if(order, std::back_inserter(locked), [&](int each) { return !car.IsUnlocked(kind, each); });
        if (locked.empty()) continue;
        const size_t at = std::min<size_t>(TurnOf(kind), locked.size() - 1);
        offers.push_back({kind, order, locked[at]});
        next.push_back(static_cast<int>((at + 1) % locked.size()));
    }
    if (offers.empty()) return {};
    const size_t at = std::min<size_t>(nextKind, offers.size() - 1);
    nextKind = static_cast<int>((at + 1) % offers.size());

    TurnOf(offers[at].kind) = next[at];
    return offers[at];
}
