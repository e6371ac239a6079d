#include "engine/app/screen.h"
#include "engine/net/http.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace
{
// Gives each test an empty data folder with fresh preferences, so that none reads what another or a player
// has stored, and the same device.
class FreshData : public testing::EmptyTestEventListener
{
    void OnTestStart(const testing::TestInfo& test) override
    {
        folder = std::filesystem::temp_directory_path() /
                 (std::string("data-") + test.name() + "-" + std::to_string(getpid()));
        std::filesystem::remove_all(folder);
        engine::files::SetDataFolder(folder);
        engine::preferences::Open(folder / "preferences.db");
        engine::net::SetOnline(false);
        engine::screen::SetSize(1280, 720);
    }
    void OnTestEnd(const testing::TestInfo&) override
    {
        engine::preferences::Close();
        std::filesystem::remove_all(folder);
    }

    std::filesystem::path folder;
};
}

int main(int argc, char** argv)
{
    setenv("ALSOFT_DRIVERS", "null", true); // no test is heard
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new FreshData);
    return RUN_ALL_TESTS();
}
