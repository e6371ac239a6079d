#include "economy/scratch/probability_manager.h"

#include "core/state/room_settings.h"
#include "economy/random_range.h"
#include "engine/core/assets.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/net/untrusted_json.h"
#include <nlohmann/json.hpp>

namespace
{

constexpr int Winners = 6; // of the table, the first ones; the others only fill
constexpr int Alike = 3;   // places that show what was won

bool IsNamed(const PrizeItem& prize, std::string_view part) { return prize.prizeName.find(part) != std::string::npos; }

// Throws where anything is missing, or is no text, number or answer.
PrizeItem ReadPrize(const Json& entry)
{
    PrizeItem prize{.prizeName = entry.at("name").get<std::string>(),
                    .prizeProb = std::max(0, entry.at("probability").get<int>()),
                    .prizeValue = entry.at("value").get<int>()};
    const bool isPicture = entry.at("isImageOnly").get<bool>();
    prize.hasPicture = isPicture || !entry.at("isTextOnly").get<bool>();
    if (isPicture) return prize;
    prize.label = entry.at("label").get<std::string>();
    if (!prize.hasPicture) return prize;
    if (!entry.at("isComposite").get<bool>()) throw std::invalid_argument(prize.prizeName + " shows nothing");
    if (prize.prizeValue != 0 || prize.label.empty()) prize.label = std::to_string(prize.prizeValue);
    return prize;
}

}

Amount PrizeItem::Pays() const
{
    const PriceOptions currency = IsNamed(*this, "blueprint") ? PriceOptions::BLUEPRINTS : PriceOptions::COINS;
    return {currency, currency == PriceOptions::BLUEPRINTS || IsNamed(*this, "Coin") ? prizeValue : 0};
}
bool PrizeItem::IsFreeCard() const { return IsNamed(*this, "FreeScratch"); }
bool PrizeItem::IsNothing() const { return text::ToLower(prizeName) == "void"; }

ProbabilityManager::ProbabilityManager()
{
    const std::string& fromAfar = ScratchCardVariables::ScratchCardRewardData;
    if (fromAfar.empty() || !Load(fromAfar)) Load(resources::Load<TextAsset>("scratchdata")->text);
}

bool ProbabilityManager::Load(const std::string& json)
try
{
    allPrizes.clear();
    const Json table = net::ParseUntrustedJson(json).value().at("scratchdata");
    numberOfPrizesDisplay = table.at("totalcardstodisplay").get<int>();
    const Json& items = table.at("items");
    for (size_t i = 1; i <= items.size(); ++i) allPrizes.push_back(ReadPrize(items.at(std::to_string(i))));
    return CanFill();
}
catch (const std::exception& error)
{
    log::Warning("The table of the scratch cards can't be read: {}", error.what());
    return false;
}

bool ProbabilityManager::CanFill() const
{
    std::set<std::string> names;
    for (const PrizeItem& prize : allPrizes) names.insert(prize.prizeName);
    const int others = static_cast<int>(allPrizes.size()) - 1;
    return names.size() == allPrizes.size() && others + 1 >= Winners && numberOfPrizesDisplay >= Alike &&
           others * (Alike - 1) >= numberOfPrizesDisplay - Alike;
}

const PrizeItem& ProbabilityManager::GeneratePrize() const
{
    std::vector<IntRange> ranges;
    for (int i = 0; i < Winners; ++i)
        ranges.push_back({i, i, static_cast<float>(allPrizes[static_cast<size_t>(i)].prizeProb)});
    return allPrizes[static_cast<size_t>(RandomRange::Range(ranges))];
}

const PrizeItem* ProbabilityManager::Find(const std::string& name) const
{
    const auto found = std::ranges::find(allPrizes, name, &PrizeItem::prizeName);
    return found == allPrizes.end() ? nullptr : &*found;
}

std::vector<const PrizeItem*> ProbabilityManager::GenerateFill(const PrizeItem& won) const
{
    std::vector<const PrizeItem*> others;
    for (const PrizeItem& prize : allPrizes)
        if (&prize != &won) others.insert(others.end(), Alike - 1, &prize);
    random::Shuffle(others);
    others.resize(static_cast<size_t>(numberOfPrizesDisplay - Alike));
    others.insert(others.end(), Alike, &won);
    random::Shuffle(others);
    return others;
}
