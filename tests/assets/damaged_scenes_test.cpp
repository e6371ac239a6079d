// The game's own scenes with mistakes in every place: the rest is read and goes on.

#include "engine/input/input.h"
#include "support/engine_test.h"
#include <nlohmann/json.hpp>

using namespace engine;

namespace
{

class DamagedScenesTest : public AssetTest
{
protected:
    DamagedScenesTest()
    {
        for (const char* part : {"resources", "settings"})
            std::filesystem::create_directory_symlink(own / part, folder / part);
    }

    static void Gather(Json& json, std::vector<Json*>& values)
    {
        values.push_back(&json);
        if (json.is_structured())
            for (Json& part : json) Gather(part, values);
    }
    // Puts something else in place of one value, often something that belongs elsewhere.
    static void Damage(Json& objects)
    {
        static const Json wrong[] = {nullptr,       true,           -1,       7, 1e9, "", "..", "nobody", "/Witness",
                                     Json::array(), Json::object(), {0, 0, 0}};
        std::vector<Json*> values;
        Gather(objects, values);
        const int last = static_cast<int>(values.size()) - 1;
        const Json other =
            random::Chance(0.5f) ? *values[random::Int(1, last)] : wrong[random::Int(0, std::size(wrong) - 1)];
        *values[random::Int(1, last)] = other;
    }
    void TapAround()
    {
        const Vector2 point(random::Float(0, 1280), random::Float(0, 720));
        input::SendTouch(1, input::Phase::Began, point);
        input::SendTouch(1, input::Phase::Ended, point);
        Frames(2);
    }
};

}

TEST_F(DamagedScenesTest, GoOnWithWhatIsWhole)
{
    static unsigned seed = 0;              // goes on when the test is repeated
    std::set<std::filesystem::path> files; // in one order, for the same damage on every machine
    for (const auto& file : std::filesystem::directory_iterator(own / "scenes")) files.insert(file.path());
    for (const auto& file : files)
    {
        const std::string name = file.stem().stem();
        if (name.starts_with("Level_") && std::isdigit(name[6]) && name != "Level_1") continue; // alike, and slow
        const Json whole = Json::parse(std::ifstream(file), nullptr, true, true);
        for (int round = 0; round < 3; ++round)
        {
            random::Seed(++seed);
            Json damaged = whole;
            for (int i = 0; i < 8; ++i) Damage(damaged["objects"]);
            damaged["objects"].push_back({{"name", "Witness"}});
            Write("scenes/Damaged.scene.json", damaged.dump());
            Restart();
            log::Capture log;
            LoadScene("Damaged");
            EXPECT_TRUE(FindObject("/Witness")) << file.filename() << " damaged by " << seed;
            for (int i = 0; i < 20; ++i) TapAround();
        }
    }
}
