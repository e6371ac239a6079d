#include "garage/customise/looks_offer.h"

#include "engine/core/runtime.h"

namespace
{

int nextKind = 0;
BEFORE_FIRST_SCENE([] { nextKind = 0; })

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
    for (const CustomiseOptions kind : {NEONS, DECALS, RIMS, SPOILERS})
    {
        const std::vector<int> order = ByLabel(car, kind);
        std::vector<int> locked;
        std::ranges::copy_if(order, std::back_inserter(locked), [&](int each) { return !car.IsUnlocked(kind, each); });
        if (locked.empty()) continue;
        const Stored<int> counter{std::string(KindOf(kind).word) + "_upsell_counter", 0};
        const int at = std::clamp(counter.Get(), 0, static_cast<int>(locked.size()) - 1);
        offers.push_back({kind, order, locked[at]});
    }
    if (offers.empty()) return {};
    const size_t at = std::min<size_t>(nextKind, offers.size() - 1);
    nextKind = static_cast<int>((at + 1) % offers.size());

    const LooksOffer offer = offers[at];
    const Stored<int> counter{std::string(KindOf(offer.kind).word) + "_upsell_counter", 0};
    const auto isLocked = [&](int each) { return !car.IsUnlocked(offer.kind, each); };
    counter = (counter + 1) % static_cast<int>(std::ranges::count_if(offer.order, isLocked));
    return offer;
}
