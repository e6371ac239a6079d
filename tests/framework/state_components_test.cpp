// Components that work at a chosen point of their life, once, or while a flag is set.

#include "framework/preferences/preferences_factory.h"
#include "framework/utilities/auto_destruct_when_no_children.h"
#include "framework/utilities/enable_disable_game_object.h"
#include "framework/utilities/enable_once.h"
#include "framework/utilities/game_object_helper.h"
#include "framework/utilities/min_max.h"
#include "support/engine_test.h"

using namespace framework;

namespace
{
class Counts : public RunOnState
{
    COMPONENT(Counts)

public:
    int runs = 0;
    void RunMethod() override { ++runs; }
};
class StateTest : public AssetTest
{
};
}

TEST_F(StateTest, RunsWhenTheSceneSays)
{
    WriteScene("A", R"(
        {"name": "OnAwake", "components": [{"type": "Counts"}]},
        {"name": "OnEnable", "components": [{"type": "Counts", "Run": "OnEnable"}]},
        {"name": "OnStart", "components": [{"type": "Counts", "Run": "OnStart"}]},
        {"name": "OnUpdate", "components": [{"type": "Counts", "Run": "OnUpdate"}]},
        {"name": "Periodically", "components": [{"type": "Counts", "Run": "Periodically", "RunFrequency": 0.1}]})");
    engine::scenes::Load("A");
    Frames(1);
    auto runs = [](const char* name) { return engine::FindObject(name)->Get<Counts>()->runs; };
    EXPECT_EQ(runs("OnAwake") + runs("OnEnable"), 2);
    EXPECT_EQ(runs("OnStart") + runs("OnUpdate") + runs("Periodically"), 0);
    Frames(11);
    EXPECT_EQ(runs("OnStart"), 1);
    EXPECT_EQ(runs("OnUpdate"), 11);
    EXPECT_EQ(runs("Periodically"), 3);
    engine::Object& hidden = *engine::FindObject("Periodically");
    hidden.SetActive(false);
    Frames(5);
    hidden.SetActive(true); // it has gone on
    EXPECT_EQ(runs("Periodically"), 4);
    engine::FindObject("OnEnable")->Get<Counts>()->SetEnabled(false);
    engine::FindObject("OnEnable")->Get<Counts>()->SetEnabled(true);
    EXPECT_EQ(runs("OnEnable"), 2);
}

TEST_F(StateTest, ShowsOnceForEachInstallationAndByFlag)
{
    WriteScene("A", R"(
        {"name": "Hint"}, {"name": "Lamp", "components": [{"type": "Counts"}]},
        {"name": "Once", "components": [{"type": "EnableGameObjectOnce", "Target": "/Hint", "Key": "HintShown"},
            {"type": "EnableComponentOnce", "Target": "/Lamp", "Component": "Counts", "Key": "LampShown",
             "EnableAfterKey": "Night"}]},
        {"name": "Open"}, {"name": "Closed"},
        {"name": "Door", "components": [{"type": "EnableBasedUponFlag", "Run": "OnEnable", "Key": "DoorOpen",
            "ConditionMetGameObject": "/Open", "ConditionNotMetGameObject": "/Closed"}]})");
    LoadScene("A");
    auto root = [](int index) { return engine::scenes::Active()->Roots()[index]; };
    EXPECT_TRUE(root(0)->IsActive());
    EXPECT_FALSE(root(1)->Get<Counts>()->IsEnabled());
    EXPECT_FALSE(root(3)->IsActive());
    EXPECT_TRUE(root(4)->IsActive());
    PreferencesFactory::SetFlag("Night");
    root(5)->Get<EnableBasedUponFlag>()->SetFlag();
    Restart();
    LoadScene("A");
    EXPECT_FALSE(root(0)->IsActive());
    EXPECT_TRUE(root(1)->Get<Counts>()->IsEnabled());
    EXPECT_TRUE(root(3)->IsActive());
    EXPECT_FALSE(root(4)->IsActive());
}

TEST_F(StateTest, ObjectsAreFoundByNameInTheTree)
{
    using namespace GameObjectHelper;
    WriteScene("A", R"({"name": "Panel", "children": [
        {"name": "Hidden", "active": false, "children": [{"name": "Ok", "tag": "hidden"}]},
        {"name": "Row", "children": [{"name": "Ok", "tag": "shown"}]}]})");
    LoadScene("A");
    engine::Object& panel = *engine::FindObject("Panel");
    EXPECT_EQ(GetChildNamedGameObject(panel, "Ok")->tag, "shown");
    EXPECT_EQ(GetChildNamedGameObject(panel, "Ok", true)->tag, "hidden");
    EXPECT_EQ(GetChildNamedGameObject(panel, "Panel"), &panel);
    EXPECT_EQ(GetParentNamedGameObject(*GetChildNamedGameObject(panel, "Ok"), "Panel"), &panel);
    EXPECT_EQ(GetParentNamedGameObject(panel, "Row"), nullptr);
    panel.Add<AutoDestructWhenNoChildren>();
    Frames(2);
    ASSERT_TRUE(engine::FindObject("Panel"));
    DestroyChildren(panel);
    Frames(3);
    EXPECT_FALSE(engine::FindObject("Panel"));
}

TEST_F(StateTest, RangesIncludeBothEnds)
{
    constexpr MinMax range{2, 5};
    EXPECT_FALSE(range.Overlaps({6, 8}));
    EXPECT_TRUE(range.Overlaps({0, 2}));
    EXPECT_TRUE(range.Overlaps({3, 4}));
    std::set<int> drawn;
    for (int i = 0; i < 200; ++i) drawn.insert(range.RandomValue());
    EXPECT_EQ(drawn, (std::set<int>{2, 3, 4, 5}));
}
