#include "framework/items/counter.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/storage/stored.h"

namespace framework
{

using SaveType = CounterConfiguration::SaveType;

SCENE_FIELDS(CounterConfiguration, Name, CounterType, IntMinimum, IntMaximum, IntDefault, FloatMinimum, FloatMaximum,
             FloatDefault, Save, SaveBest)

namespace
{

// Some counters have keys of their own, as the saves of the first players had them. Any other is stored as
// CI.Name with its best as CIH.Name, a float counter as CF.Name and CFH.Name.
struct SpecialKeys
{
    std::string_view owner; // empty: any item
    std::string_view counter, amount, best;
};
constexpr SpecialKeys Special[] = {
    {"Player", "Score", "TotalScore", "HS"},
    {"Player", "Coins", "TotalCoins", ""},
    {"Player", "Lives", "Lives", ""},
    {"Player", "Health", "Health", ""},
    {"Level", "Score", "TotalScore", "HS"},
    {"Level", "Progress", "", "ProgressBest"},
    {"", "Score", "", "HS"},
};

SpecialKeys FindSpecialKeys(std::string_view owner, std::string_view counter)
{
    if (!owner.empty())
        for (const SpecialKeys& keys : Special)
            if (keys.counter == counter && (keys.owner == owner || keys.owner.empty())) return keys;
    return {};
}

}

Counter::Counter(const CounterConfiguration& configuration, std::string_view prefix, std::string_view ownerKind,
                 int identifier, ICounterChangedCallback* changedCallback)
    : Configuration(configuration), Identifier(identifier)
{
    const SpecialKeys special = FindSpecialKeys(ownerKind, Configuration.Name);
    auto key = [&](std::string_view own, const char* usual) {
        return std::string(prefix) + (own.empty() ? usual + Configuration.Name : std::string(own));
    };
    amount = {key(special.amount, IsFloat() ? "CF." : "CI."), Configuration.Save};
    best = {key(special.best, IsFloat() ? "CFH." : "CIH."), Configuration.SaveBest};
    Reset();
    callback = changedCallback; // the default is no change
}

void Counter::Reset() { Set(Default()); }

void Counter::Set(double value)
{
    if (std::isnan(value))
        return log::Error("The counter \"{}\" stays as it is: its new amount is no number", Configuration.Name);
    if (!IsFloat()) value = std::trunc(value);
    if (value == amount.now) return;
    const double lowest = OfKind(Configuration.IntMinimum, Configuration.FloatMinimum);
    const double highest = OfKind(Configuration.IntMaximum, Configuration.FloatMaximum);
    const double old = std::exchange(amount.now, std::max(lowest, std::min(value, highest)));
    if (amount.save == SaveType::Always) amount.saved = amount.now;
    if (callback)
        IsFloat() ? callback->CounterFloatAmountChanged(*this, Float(old))
                  : callback->CounterIntAmountChanged(*this, Int(old));
    if (best.now < amount.now) SetBest(amount.now);
}

void Counter::SetBest(double value)
{
    if (value == best.now) return;
    const double old = std::exchange(best.now, value);
    if (best.save == SaveType::Always) best.saved = value;
    if (callback)
        IsFloat() ? callback->CounterFloatAmountBestChanged(*this, Float(old))
                  : callback->CounterIntAmountBestChanged(*this, Int(old));
}

float Counter::GetNormalisedAmount() const
{
    if (IsFloat()) return InverseLerp(Configuration.FloatMinimum, Configuration.FloatMaximum, FloatAmount());
    return InverseLerp(Configuration.IntMinimum, Configuration.IntMaximum, IntAmount());
}

// ---- preferences

double Counter::Load(const Amount& from) const
{
    if (from.save == SaveType::None) return Default();
    if (!IsFloat()) return LoadStored(from.key, Configuration.IntDefault);
    const float stored = LoadStored(from.key, Configuration.FloatDefault);
    return std::isnan(stored) ? Default() : stored; // an old save may hold anything
}

void Counter::LoadFromPrefs()
{
    const double stored = Load(amount);
    Set(stored);
    amount.saved = stored;
    SetBest(Load(best));
    best.saved = best.now;
}

void Counter::UpdatePreferences() const
{
    for (const Amount* one : {&amount, &best})
        if (one->save != SaveType::None)
            IsFloat() ? SaveStored(one->key, Float(one->saved)) : SaveStored(one->key, Int(one->saved));
}

}
