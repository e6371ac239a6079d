// Some disks take a third of a second to say that something is safe. Nobody who drives may wait for that.
#include "engine/storage/preferences.h"
#include "platform/remote_values.h"
#include "support/started_level.h"

#include <thread>
#include <unistd.h>

namespace
{
int waits = 0; // of the main thread
const std::thread::id mainThread = std::this_thread::get_id();
}

// In place of the system's, for SQLite too.
extern "C" int fsync(int)
{
    waits += std::this_thread::get_id() == mainThread;
    return 0;
}
extern "C" int fdatasync(int file) { return fsync(file); }

using SlowDiskTest = StartedLevel;

TEST_F(SlowDiskTest, HoldsUpNobodyWhoDrives)
{
    ASSERT_NO_FATAL_FAILURE(StartLevel("Level_1"));
    waits = 0;
    input::SendKey("Up", true);
    for (int i = 0; i < 300; ++i) preferences::SetInt("coins", i), preferences::Save(), Frames(1);
    Detach(platform::RemoteValues().Fetch(0));
    Frames(10);
    platform::RemoteValues().Activate();
    Press("Escape");
    runtime->SetPaused(true); // in the background the game may be ended without notice
    EXPECT_EQ(waits, 0);

    scenes::Load("Level_1"); // behind its loading screen all that was saved gets its place
    Frames(2);
    EXPECT_GT(waits, 0);
}
