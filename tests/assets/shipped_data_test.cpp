// All that ships is read, and every scene begins, without a complaint: no unknown field, no missing asset, no reference
// left open.

#include "debug/data_check.h"
#include "support/engine_test.h"

using namespace engine;

namespace
{
void ExpectNoComplaint(const log::Capture& log, const std::string& about)
{
    for (const log::Capture::Line& line : log.Lines())
        EXPECT_LT(line.level, log::Level::Warning) << about << ": " << line.text;
}
}

using ShippedDataTest = EngineTest;

TEST_F(ShippedDataTest, HasNoMistake)
{
    for (const std::string& mistake : FindMistakes()) ADD_FAILURE() << mistake;
}

TEST_F(ShippedDataTest, ScenesBeginWithoutAComplaint)
{
    const std::vector<std::string> names = scenes::Names();
    ASSERT_FALSE(names.empty());
    for (const std::string& name : names)
    {
        if (name.starts_with("Level_") && std::isdigit(name[6])) continue; // levels_test.cpp has them all in one city
        Restart();
        log::Capture log;
        scenes::Load(name);
        Seconds(2);
        ExpectNoComplaint(log, name);
    }
}
