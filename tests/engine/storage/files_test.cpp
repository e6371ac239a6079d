// The files that the game writes.

#include "engine/core/log.h"
#include "engine/storage/files.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Files, AreWrittenWholeOrNotAtAll)
{
    const auto folder = files::DataFolder();
    const auto file = folder / "cars" / "list.json";
    EXPECT_FALSE(files::Read(file));
    ASSERT_TRUE(files::Write(file, std::string_view("old\0\r\n", 6)));
    EXPECT_EQ(files::Read(file), std::string("old\0\r\n", 6));

    log::Capture log;
    EXPECT_FALSE(files::Write(folder / "cars", "a folder stands in the way"));
    EXPECT_FALSE(files::Write(file / "below", "a file stands in the way"));
    EXPECT_EQ(log.Count(log::Level::Error), 2);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1) << "nothing half done is left";
    EXPECT_GT(files::FreeSpace(folder), 0u);
}

TEST(Files, ANameFromOutsideStaysInItsFolder)
{
    EXPECT_EQ(files::Inside("data", "KRV/car_common"), "data/KRV/car_common");
    EXPECT_EQ(files::Inside("data", "/picture_1.png"), "data/picture_1.png");
    EXPECT_EQ(files::Inside("data", "a..b"), "data/a..b");
    for (std::string_view name :
         {"", "/", ".", "..", "../x", "a/../../x", "a/..", "//..//x", "a/.", "./", "././", ".//."})
        EXPECT_FALSE(files::Inside("data", name)) << name;
    EXPECT_FALSE(files::Inside("data", std::string_view("a\0b", 3)));
}
