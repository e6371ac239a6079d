#include "framework/items/counter.h"

#include "engine/core/field_types.h"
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

// What belongs to the whole and to the broken amounts of a counter.
template <class T>
struct Of;
template <>
struct Of<int>
{
    static constexpr auto Minimum = &CounterConfiguration::IntMinimum;
    static constexpr auto Maximum = &CounterConfiguration::IntMaximum;
    static constexpr auto Default = &CounterConfiguration::IntDefault;
    static constexpr auto Changed = &ICounterChangedCallback::CounterIntAmountChanged;
    static constexpr auto BestChanged = &ICounterChangedCallback::CounterIntAmountBestChanged;
    static bool Same(int a, int b) { return a == b; }
};
template <>
struct Of<float>
{
    static constexpr auto Minimum = &CounterConfiguration::FloatMinimum;
    static constexpr auto Maximum = &CounterConfiguration::FloatMaximum;
    static constexpr auto Default = &CounterConfiguration::FloatDefault;
    static constexpr auto Changed = &ICounterChangedCallback::CounterFloatAmountChanged;
    static constexpr auto BestChanged = &ICounterChangedCallback::CounterFloatAmountBestChanged;
    static bool Same(float a, float b) { return Approximately(a, b); }
};

}

Counter::Counter(const CounterConfiguration& configuration, std::string_view prefix, std::string_view ownerKind,
                 int identifier, ICounterChangedCallback* changedCallback)
    : Configuration(configuration), Identifier(identifier)
{
    Reset();
    callback = changedCallback; // the default is no change

    const SpecialKeys special = FindSpecialKeys(ownerKind, Configuration.Name);
    auto key = [&](std::string_view own, const char* usual) {
        return std::string(prefix) + (own.empty() ? usual + Configuration.Name : std::string(own));
    };
    amountKey = key(special.amount, IsFloat() ? "CF." : "CI.");
    bestKey = key(special.best, IsFloat() ? "CFH." : "CIH.");
}

void Counter::Reset()
{
    IsFloat() ? SetFloatAmount(Configuration.FloatDefault) : SetIntAmount(Configuration.IntDefault);
}

void Counter::Add(long long change)
{
    constexpr long long Lowest = std::numeric_limits<int>::min(), Highest = std::numeric_limits<int>::max();
    SetIntAmount(static_cast<int>(Clamp(ints.amount + change, Lowest, Highest)));
}

template <class T>
void Counter::Write(Amounts<T>& amounts, T value)
{
    if (Of<T>::Same(value, amounts.amount)) return;
    const T old = amounts.amount;
    amounts.amount = Clamp(value, Configuration.*Of<T>::Minimum, Configuration.*Of<T>::Maximum);
    if (Configuration.Save == SaveType::Always) amounts.amountSaved = amounts.amount;
    if (callback) (callback->*Of<T>::Changed)(*this, old);
    if (amounts.best < amounts.amount) WriteBest(amounts, amounts.amount);
}

template <class T>
void Counter::WriteBest(Amounts<T>& amounts, T value)
{
    if (Of<T>::Same(value, amounts.best)) return;
    const T old = std::exchange(amounts.best, value);
    if (Configuration.SaveBest == SaveType::Always) amounts.bestSaved = value;
    if (callback) (callback->*Of<T>::BestChanged)(*this, old);
}

float Counter::GetNormalisedAmount() const
{
    if (IsFloat()) return InverseLerp(Configuration.FloatMinimum, Configuration.FloatMaximum, floats.amount);
    return InverseLerp(Configuration.IntMinimum, Configuration.IntMaximum, ints.amount);
}

// ---- preferences

template <class T>
void Counter::Load(Amounts<T>& amounts)
{
    const T fallback = Configuration.*Of<T>::Default;
    auto read = [&](SaveType save, const std::string& key) {
        return save == SaveType::None ? fallback : LoadStored<T>(key, fallback);
    };
    const T amount = read(Configuration.Save, amountKey);
    Write(amounts, amount);
    amounts.amountSaved = amount;
    const T best = read(Configuration.SaveBest, bestKey);
    WriteBest(amounts, best);
    amounts.bestSaved = best;
}

void Counter::LoadFromPrefs() { IsFloat() ? Load(floats) : Load(ints); }

void Counter::UpdatePreferences() const
{
    auto write = [&](const auto& amounts) {
        if (Configuration.Save != SaveType::None) SaveStored(amountKey, amounts.amountSaved);
        if (Configuration.SaveBest != SaveType::None) SaveStored(bestKey, amounts.bestSaved);
    };
    IsFloat() ? write(floats) : write(ints);
}

}
