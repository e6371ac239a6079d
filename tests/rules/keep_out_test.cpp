// What an author needs for a new rule, and where one has to stop.

#include "engine/core/enum_names.h"
#include "engine/storage/files.h"
#include "rules/instructor/advice.h"
#include "rules/zones/judge.h"
#include "rules/zones/stop_line.h"
#include "support/running_level.h"
#include "support/texts.h"
#include "vehicle/drive/speed.h"

namespace fs = std::filesystem;

namespace
{

// The game's own data, with one more template and its words.
class NewRuleTest : public AssetTest
{
protected:
    NewRuleTest()
    {
        LinkAll("", "resources");
        LinkAll("resources", "Rules");
        LinkAll("resources/Rules", "");
        const std::string texts = engine::files::Read(own / "resources/Localisation.csv").value();
        fs::remove(folder / "resources/Localisation.csv");
        Write("resources/Localisation.csv", texts + "Rules.BusLane,This lane is for buses!\n");
        Write("resources/Rules/BusLane.template.json", R"({
            "name": "BusLane",
            "children": [
                {"name": "Sign", "template": "Props/Sign", "position": [2.8, 0.15, 0], "set": {"MeshRenderer.part": "BusLane"}},
                {
                    "name": "Zone", "position": [0, 1, 10],
                    "components": [
                        {"type": "BoxCollider", "isTrigger": true, "size": [3, 2, 20]},
                        {"type": "KeepOut", "message": {"key": "Rules.BusLane"}, "sign": "Pictures/Signs/BusLane"}
                    ]
                }
            ]
        })");
    }

    void LinkAll(const fs::path& from, const std::string& except)
    {
        fs::create_directories(folder / from);
        for (const auto& entry : fs::directory_iterator(own / from))
            if (entry.path().filename() != except)
                fs::create_symlink(fs::absolute(entry.path()), folder / from / entry.path().filename());
    }
};

}

TEST_F(NewRuleTest, IsATemplateAndItsTexts)
{
    auto& level = CreateObject("Level").Add<RunningLevel>();
    auto& hud = CreateObject("Hud").Add<WrittenHud>();
    level.currentDamage = level.maxDamage;
    Object& ground = CreateObject("Ground");
    ground.SetPosition({0, -0.5f, 0});
    ground.Add<BoxCollider>().size = {1000, 1, 1000};
    Instantiate(*resources::Load<Object>("Rules/BusLane"));
    Object& car = Instantiate(*resources::Load<Object>("CarsPrefab/ts_suv_002"), {4, 0, -10}, Vector3(0));
    level.myCar = *car.Get<VehicleControl>();
    judge::ForgetDeeds();
    for (const float x : {4.0f, 0.0f})
    {
        EXPECT_EQ(hud.told, "");
        for (float z = -10; z < 30; z += 0.3f, Frames(1)) car.SetPosition({x, car.Position().y, z});
    }
    EXPECT_EQ(hud.told, "This lane is for buses! ");
    ASSERT_EQ(judge::deeds.size(), 1);
    const Advice advice(judge::deeds[0]);
    EXPECT_EQ(advice.sign, resources::Load<Sprite>("Pictures/Signs/BusLane"));
    EXPECT_EQ(advice.inFull, "This lane is for buses!");
}

using KindsTest = EngineTest;

TEST_F(KindsTest, EachMistakeHasItsRankAndItsAdvice)
{
    for (const std::string_view name : EnumNames<judge::Rule>())
    {
        const auto rule = ParseEnum<judge::Rule>(name);
        if (name.empty() || rule == judge::Rule::Any) continue;
        EXPECT_EQ(judge::KindOf(*rule).rule, *rule) << name << " has no row in kinds.cpp";
        EXPECT_TRUE(resources::Load<Sprite>(judge::KindOf(*rule).sign)) << name;
        EXPECT_NE(Said(fmt::format("Advice.{}", name)), fmt::format("Advice.{}", name));
    }
}
