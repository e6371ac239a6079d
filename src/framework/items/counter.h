// A named, bounded number that a game item keeps: its coins, a player's lives, a level's progress.
#pragma once

#include <limits>
#include <string>
#include <string_view>

namespace framework
{

struct CounterConfiguration
{
    enum class CounterTypeEnum { Int, Float };
    enum class SaveType { None, Always };

    std::string Name;
    CounterTypeEnum CounterType = CounterTypeEnum::Int; // which of the two amounts it uses
    int IntMinimum = 0, IntMaximum = std::numeric_limits<int>::max(), IntDefault = 0;
    float FloatMinimum = 0, FloatMaximum = std::numeric_limits<float>::max(), FloatDefault = 0;
    SaveType Save = SaveType::None;
    SaveType SaveBest = SaveType::Always; // the best amount ever reached
};

class Counter;

class ICounterChangedCallback
{
public:
    virtual void CounterIntAmountChanged(Counter& counter, int oldAmount) = 0;
    virtual void CounterIntAmountBestChanged(Counter& counter, int oldAmount) = 0;
    virtual void CounterFloatAmountChanged(Counter& counter, float oldAmount) = 0;
    virtual void CounterFloatAmountBestChanged(Counter& counter, float oldAmount) = 0;

protected:
    ~ICounterChangedCallback() = default;
};

class Counter
{
public:
    // The prefix and the kind of the owner ("Player", "Level", ...) make the preference keys.
    explicit Counter(const CounterConfiguration& configuration, std::string_view prefix = "",
                     std::string_view ownerKind = "", int identifier = -1, ICounterChangedCallback* callback = nullptr);

    const CounterConfiguration Configuration;
    const int Identifier; // its position among the owner's counters
    bool IsFloat() const { return Configuration.CounterType == CounterConfiguration::CounterTypeEnum::Float; }

    // A write is held within the configured range, and told even where that leaves the amount as it was.
    int IntAmount() const { return ints.amount; }
    void SetIntAmount(int amount) { Write(ints, amount); }
    int IntAmountSaved() const { return ints.amountSaved; } // what the next UpdatePreferences writes
    int IntAmountBest() const { return ints.best; }
    int IntAmountBestSaved() const { return ints.bestSaved; }
    float FloatAmount() const { return floats.amount; }
    void SetFloatAmount(float amount) { Write(floats, amount); }
    float FloatAmountSaved() const { return floats.amountSaved; }
    float FloatAmountBest() const { return floats.best; }
    float FloatAmountBestSaved() const { return floats.bestSaved; }

    void Increase(int amount = 1) { Add(amount); }
    void Decrease(int amount = 1) { Add(-static_cast<long long>(amount)); }
    void Increase(float amount) { SetFloatAmount(floats.amount + amount); }
    void Decrease(float amount) { SetFloatAmount(floats.amount - amount); }
    void Reset(); // to the default; the best stays

    // Where the amount lies in its range, 0..1.
    float GetNormalisedAmount() const;
    float GetAsPercent() const { return GetNormalisedAmount() * 100; }

    void LoadFromPrefs();
    void UpdatePreferences() const;

private:
    template <class T>
    struct Amounts
    {
        T amount = 0, amountSaved = 0, best = 0, bestSaved = 0;
    };
    template <class T>
    void Write(Amounts<T>& amounts, T value);
    template <class T>
    void WriteBest(Amounts<T>& amounts, T value);
    template <class T>
    void Load(Amounts<T>& amounts);
    void Add(long long change);

    std::string amountKey, bestKey;
    ICounterChangedCallback* callback = nullptr;
    Amounts<int> ints;
    Amounts<float> floats;
};

}
