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
    // Authors give an amount for each kind of counter: the one for this.
    double OfKind(int whole, float fraction) const { return IsFloat() ? double{fraction} : whole; }

    // For both kinds; a whole number leaves the fraction out. The amount is held within the configured range, and told even
    // where that leaves it as it was.
    void Set(double value);
    void Increase(double by = 1) { Set(amount.now + by); }
    void Decrease(double by = 1) { Set(amount.now - by); }
    void Reset(); // to the default; the best stays

    // 0 for a counter of the other kind.
    int IntAmount() const { return Int(amount.now); }
    int IntAmountSaved() const { return Int(amount.saved); } // what the next UpdatePreferences writes
    int IntAmountBest() const { return Int(best.now); }
    int IntAmountBestSaved() const { return Int(best.saved); }
    float FloatAmount() const { return Float(amount.now); }
    float FloatAmountSaved() const { return Float(amount.saved); }
    float FloatAmountBest() const { return Float(best.now); }
    float FloatAmountBestSaved() const { return Float(best.saved); }

    // Where the amount lies in its range, 0..1.
    float GetNormalisedAmount() const;
    float GetAsPercent() const { return GetNormalisedAmount() * 100; }

    void LoadFromPrefs();
    void UpdatePreferences() const;

private:
    struct Amount
    {
        std::string key;
        CounterConfiguration::SaveType save;
        double now = 0, saved = 0; // finer than a float, so that many small steps add up
    };
    int Int(double value) const { return IsFloat() ? 0 : static_cast<int>(value); }
    float Float(double value) const { return IsFloat() ? static_cast<float>(value) : 0; }
    double Default() const { return OfKind(Configuration.IntDefault, Configuration.FloatDefault); }
    void SetBest(double value);
    double Load(const Amount& from) const;

    ICounterChangedCallback* callback = nullptr;
    Amount amount, best;
};

}
