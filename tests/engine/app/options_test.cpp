#include "engine/app/options.h"

#include <gtest/gtest.h>

using engine::Options;

TEST(OptionsTest, ReadsWhatAPlayerTypes)
{
    Options options = Options::Read({"--scene", "Garage", "--size", "640x360", "--seed", "7", "--seconds", "2.5"});
    EXPECT_EQ(options.scene, "Garage");
    EXPECT_EQ(options.width, 640);
    EXPECT_EQ(options.height, 360);
    EXPECT_EQ(options.seed, 7u);
    EXPECT_EQ(options.seconds, 2.5f);
    EXPECT_FALSE(Options::Read({}).EndsItself());
    EXPECT_GT(Options::Read({"--headless"}).seconds, 0) << "else it would never end";
}

TEST(OptionsTest, NamesWhatIsWrong)
{
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"--sise", "640x360"}, "--sise"}, {{"--scene"}, "NAME"},       {{"--size", "640"}, "--size"},
        {{"--size", "640x3a"}, "3a"},      {{"--seconds", "-1"}, "-1"}, {{"--seed", "x"}, "--seed"},
    };
    for (auto& [arguments, named] : cases) try
        {
            Options::Read(arguments);
            ADD_FAILURE() << arguments[0] << " was taken";
        }
        catch (const std::invalid_argument& error)
        {
            EXPECT_NE(std::string(error.what()).find(named), std::string::npos) << error.what();
        }
}
