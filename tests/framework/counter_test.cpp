// Counters and variables: what they hold, tell and store.

#include "engine/storage/preferences.h"
#include "framework/items/counter.h"
#include "framework/items/variables.h"
#include "support/engine_test.h"

#include <climits>

using namespace framework;
namespace preferences = engine::preferences;

namespace
{

using Type = CounterConfiguration::CounterTypeEnum;
using Save = CounterConfiguration::SaveType;

class CounterNotes : public ICounterChangedCallback
{
public:
    void CounterIntAmountChanged(Counter& c, int old) override { Note("amount", old, c.IntAmount()); }
    void CounterIntAmountBestChanged(Counter& c, int old) override { Note("best", old, c.IntAmountBest()); }
    void CounterFloatAmountChanged(Counter& c, float old) override { Note("amount", old, c.FloatAmount()); }
    void CounterFloatAmountBestChanged(Counter& c, float old) override { Note("best", old, c.FloatAmountBest()); }

private:
    template <class T>
    void Note(const char* what, T old, T now)
    {
        notes.push_back(fmt::format("{} {}>{}", what, old, now));
    }
};

class CounterTest : public EngineTest
{
};

}

TEST_F(CounterTest, StaysInItsRangeAndTellsTheBest)
{
    CounterNotes listener;
    Counter counter({.Name = "Score", .IntMaximum = 100}, "", "", 0, &listener);
    counter.Increase(60);
    EXPECT_EQ(Taken(), (Notes{"amount 0>60", "best 0>60"}));
    counter.Decrease(100);
    EXPECT_EQ(Taken(), (Notes{"amount 60>0"}));
    counter.Decrease(5); // told, though it changes nothing
    EXPECT_EQ(Taken(), (Notes{"amount 0>0"}));
    counter.Set(0);
    EXPECT_TRUE(Taken().empty());
    EXPECT_EQ(counter.IntAmountBest(), 60);
    EXPECT_FLOAT_EQ(counter.GetAsPercent(), 0);

    Counter health({.CounterType = Type::Float, .FloatMaximum = 1, .FloatDefault = 1}, "", "", 0, &listener);
    health.Decrease(0.75f);
    EXPECT_FLOAT_EQ(health.GetAsPercent(), 25);
    health.Reset();
    EXPECT_EQ(Taken(), (Notes{"amount 1>0.25", "amount 0.25>1"}));
}

TEST_F(CounterTest, SumsBeyondAllNumbersEndAtTheLimit)
{
    Counter counter({.IntMinimum = INT_MIN});
    counter.Set(INT_MAX - 1);
    counter.Increase(INT_MAX);
    EXPECT_EQ(counter.IntAmount(), INT_MAX);
    counter.Set(-2);
    counter.Decrease(INT_MAX);
    EXPECT_EQ(counter.IntAmount(), INT_MIN);
    counter.Decrease(INT_MIN);
    EXPECT_EQ(counter.IntAmount(), 0);
}

TEST_F(CounterTest, SmallStepsAddUpAndWhatIsNoNumberChangesNothing)
{
    Counter distance({.Name = "Distance", .CounterType = Type::Float, .Save = Save::Always});
    distance.Set(100000);
    for (int i = 0; i < 1000; ++i) distance.Increase(0.001);
    EXPECT_NEAR(distance.FloatAmount(), 100001, 0.01);

    engine::log::Capture log;
    distance.Increase(std::nan(""));
    distance.UpdatePreferences();
    EXPECT_TRUE(log.Contains("\"Distance\""));
    EXPECT_NEAR(preferences::GetFloat("CF.Distance"), 100001, 0.01);
    preferences::SetFloat("CF.Distance", std::nanf("")); // by an earlier version
    distance.LoadFromPrefs();
    EXPECT_EQ(distance.FloatAmount(), 0);
}

TEST_F(CounterTest, StoredUnderTheKeysOfOldSaves)
{
    struct
    {
        const char *owner, *name;
        Type type;
        const char *amount, *best;
    } cases[] = {
        {"", "Score", Type::Int, "CI.Score", "CIH.Score"},
        {"World", "Coins", Type::Int, "CI.Coins", "CIH.Coins"},
        {"World", "Score", Type::Int, "CI.Score", "HS"},
        {"Player", "Score", Type::Int, "TotalScore", "HS"},
        {"Player", "Coins", Type::Int, "TotalCoins", "CIH.Coins"},
        {"Player", "Lives", Type::Int, "Lives", "CIH.Lives"},
        {"Player", "Health", Type::Float, "Health", "CFH.Health"},
        {"Player", "Progress", Type::Float, "CF.Progress", "CFH.Progress"},
        {"Level", "Score", Type::Int, "TotalScore", "HS"},
        {"Level", "Coins", Type::Int, "CI.Coins", "CIH.Coins"},
        {"Level", "Progress", Type::Float, "CF.Progress", "ProgressBest"},
    };
    for (auto& c : cases)
    {
        SCOPED_TRACE(fmt::format("{} {}", c.owner, c.name));
        preferences::DeleteAll();
        CounterConfiguration configuration{.Name = c.name, .CounterType = c.type, .Save = Save::Always};
        Counter counter(configuration, "P0.", c.owner);
        counter.Set(7);
        counter.Set(5);
        counter.UpdatePreferences();
        auto stored = [&](const std::string& key) {
            return c.type == Type::Int ? preferences::GetInt(key) : preferences::GetFloat(key);
        };
        EXPECT_EQ(stored(std::string("P0.") + c.amount), 5);
        EXPECT_EQ(stored(std::string("P0.") + c.best), 7);

        Counter again(configuration, "P0.", c.owner);
        again.LoadFromPrefs();
        EXPECT_EQ(again.IntAmount() + again.FloatAmount(), 5);
        EXPECT_EQ(again.IntAmountBest() + again.FloatAmountBest(), 7);
    }
}

TEST_F(CounterTest, KeepsOnlyWhatItsConfigurationSaves)
{
    Counter counter({.Name = "Coins", .IntDefault = 3, .SaveBest = Save::None});
    counter.Set(8);
    counter.UpdatePreferences();
    EXPECT_FALSE(preferences::Has("CI.Coins"));
    EXPECT_FALSE(preferences::Has("CIH.Coins"));
    counter.LoadFromPrefs();
    EXPECT_EQ(counter.IntAmount(), 3);
}

TEST_F(CounterTest, VariablesOfEveryKindPersist)
{
    auto make = [] {
        Variables v;
        v.BoolVariables = {{.Tag = "b", .PersistChanges = true}};
        v.IntVariables = {{.Tag = "i", .DefaultValue = 5, .PersistChanges = true}, {.Tag = "lost", .DefaultValue = 1}};
        v.FloatVariables = {{.Tag = "f", .PersistChanges = true}};
        v.StringVariables = {{.Tag = "s", .DefaultValue = "?", .PersistChanges = true}, {.Tag = "s"}};
        v.Vector2Variables = {{.Tag = "v2", .PersistChanges = true}};
        v.Vector3Variables = {{.Tag = "v3", .DefaultValue = {1, 2, 3}, .PersistChanges = true}};
        v.ColorVariables = {{.Tag = "c", .PersistChanges = true}};
        v.Load("P0.");
        return v;
    };
    Variables first = make();
    EXPECT_EQ(first.GetInt("i")->Value, 5);
    EXPECT_EQ(first.GetVector3("v3")->Value, engine::Vector3(1, 2, 3));
    EXPECT_EQ(first.GetString("x"), nullptr);
    first.GetBool("b")->Value = true;
    first.GetInt("i")->Value = 8;
    first.GetInt("lost")->Value = 9;
    first.GetFloat("f")->Value = 0.1f;
    first.GetString("s")->Value = "Ann";
    first.GetVector2("v2")->Value = {1, -2};
    first.GetVector3("v3")->Value = {0.5f, 0, 9};
    first.GetColor("c")->Value = {1, 0, 0, 0.5f};
    first.UpdatePreferences("P0.");
    EXPECT_EQ(preferences::GetInt("P0.b"), 1);

    Variables second = make();
    EXPECT_TRUE(second.GetBool("b")->Value);
    EXPECT_EQ(second.GetInt("i")->Value, 8);
    EXPECT_EQ(second.GetInt("lost")->Value, 1);
    EXPECT_EQ(second.GetFloat("f")->Value, 0.1f);
    EXPECT_EQ(second.GetString("s")->Value, "Ann");
    EXPECT_EQ(second.GetVector2("v2")->Value, engine::Vector2(1, -2));
    EXPECT_EQ(second.GetVector3("v3")->Value, engine::Vector3(0.5f, 0, 9));
    EXPECT_EQ(second.GetColor("c")->Value, (engine::Color{1, 0, 0, 0.5f}));
}
