// What the game remembers: kinds, saves, and files that were damaged.

#include "engine/storage/files.h"
#include "engine/storage/preference_file.h"
#include "engine/storage/save_state.h"
#include "engine/storage/stored.h"
#include "support/engine_test.h"

#include <bit>
#include <csignal>
#include <random>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;

namespace
{

enum class Gear { Park, Drive };

const std::filesystem::path& File()
{
    static std::filesystem::path file;
    return file = files::DataFolder() / "preferences.db";
}

// Reads the file again, as the next start of the game does.
void Reopen() { preferences::Open(File()); }

// Writes from a process of its own, which is killed after so many microseconds. The last save that it
// reported.
int LastSaveBeforeKill(int microseconds)
{
    int channel[2];
    if (pipe(channel) != 0) return -1;
    const pid_t writer = fork();
    if (writer == 0)
    {
        for (int i = preferences::GetInt("first") + 1;; ++i)
        {
            preferences::SetInt("first", i);
            preferences::SetText("long", std::string(i % 9000, 'x'));
            preferences::SetInt("last", i);
            preferences::Save();
            if (write(channel[1], &i, sizeof i) != sizeof i) _exit(1);
        }
    }
    close(channel[1]);
    int saved = 0;
    if (read(channel[0], &saved, sizeof saved) == sizeof saved) usleep(microseconds);
    kill(writer, SIGKILL);
    while (read(channel[0], &saved, sizeof saved) == sizeof saved)
    {
    }
    close(channel[0]);
    waitpid(writer, nullptr, 0);
    return saved;
}

// While one lives, neither the folder nor what is in it can be written.
class ReadOnly
{
public:
    explicit ReadOnly(std::filesystem::path folder) : folder(std::move(folder))
    {
        Change(std::filesystem::perm_options::remove);
        EXPECT_EQ(getuid() == 0 ? seteuid(65534) : 0, 0); // an administrator may write everything
    }
    ~ReadOnly()
    {
        EXPECT_EQ(seteuid(getuid()), 0);
        Change(std::filesystem::perm_options::add);
    }

private:
    void Change(std::filesystem::perm_options how) const
    {
        for (auto& entry : std::filesystem::directory_iterator(folder))
            permissions(entry.path(), std::filesystem::perms::owner_write, how);
        permissions(folder, std::filesystem::perms::owner_write, how);
    }
    std::filesystem::path folder;
};

// While one lives, no file can grow beyond so many bytes.
class FullDisk
{
public:
    explicit FullDisk(rlim_t most = 0)
    {
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit full{most, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }

private:
    rlimit before;
};

}

TEST(Preferences, KeepTheirKindToTheLastBit)
{
    EXPECT_FALSE(preferences::Has("coins"));
    EXPECT_EQ(preferences::GetInt("coins", 7), 7);
    preferences::SetInt("coins", 0);
    preferences::SetText("name", std::string_view("Zo\xc3\xab\0!", 6));
    const float numbers[] = {0.0f, -0.0f, 0.1f, 3.0f, 1e-45f, -3.4e38f, INFINITY};
    for (int i = 0; i < 7; ++i) preferences::SetFloat("f" + std::to_string(i), numbers[i]);
    preferences::SetFloat("turned", 0.0f);
    preferences::Save();
    preferences::SetFloat("turned", -0.0f);
    Reopen();

    EXPECT_TRUE(preferences::Has("coins"));
    EXPECT_EQ(preferences::GetInt("coins", 7), 0);
    EXPECT_EQ(preferences::GetText("name"), std::string("Zo\xc3\xab\0!", 6));
    for (int i = 0; i < 7; ++i)
        EXPECT_EQ(std::bit_cast<int>(preferences::GetFloat("f" + std::to_string(i), 9)),
                  std::bit_cast<int>(numbers[i]));
    EXPECT_TRUE(std::signbit(preferences::GetFloat("turned")));
    EXPECT_EQ(preferences::GetInt("f3", 5), 5) << "another kind of value is as good as none";

    preferences::Delete("coins");
    Reopen();
    EXPECT_FALSE(preferences::Has("coins"));
    EXPECT_TRUE(preferences::Has("name"));
    preferences::DeleteAll();
    preferences::SetInt("new", 1);
    Reopen();
    EXPECT_FALSE(preferences::Has("name"));
    EXPECT_EQ(preferences::GetInt("new"), 1);
}

TEST(Preferences, EverySaveIsFoundWheneverTheGameDies)
{
    for (int round = 0; round < 25; ++round)
    {
        preferences::Close(); // a database must not pass a fork
        const int saved = LastSaveBeforeKill(round * 397 % 5000);
        ASSERT_GT(saved, 0);
        if (round == 0) // the log of a first evening holds all
        {
            std::filesystem::resize_file(File(), 0);
            files::Write(File().string() + "-journal", std::string(512, '\0'));
        }
        const int found = preferences::GetInt("first");
        EXPECT_GE(found, saved);
        EXPECT_LE(found, saved + 1) << "at most the save that was cut off before its report";
        EXPECT_EQ(preferences::GetInt("last"), found);
        EXPECT_EQ(preferences::GetText("long").size(), found % 9000u);
    }
}

TEST(Preferences, ABrokenFileIsKeptAsideAndWhatItHoldsIsSaved)
{
    for (int i = 0; i < 1000; ++i) preferences::SetInt("level" + std::to_string(i), i);
    preferences::Save();
    preferences::SetText("level3", std::string(20000, 'x')); // lies at the end of the file
    preferences::Close();
    const auto size = std::filesystem::file_size(File());
    std::filesystem::resize_file(File(), size / 2);
    {
        const FullDisk full;
        log::Capture log;
        EXPECT_EQ(preferences::GetInt("level10"), 10);
        EXPECT_FALSE(preferences::AreKept());
        preferences::Close();
        EXPECT_EQ(std::filesystem::file_size(File()), size / 2) << "nothing is lost by trying";
    }
    {
        log::Capture log;
        EXPECT_EQ(preferences::GetInt("level10"), 10);
        EXPECT_TRUE(log.Contains("are broken"));
    }
    EXPECT_FALSE(preferences::Has("level3"));
    int saved = 0;
    for (int i = 0; i < 1000; ++i) saved += preferences::GetInt("level" + std::to_string(i), -1) == i;
    EXPECT_GT(saved, 300);
    EXPECT_EQ(std::filesystem::file_size(File().string() + ".broken1"), size / 2);

    preferences::SetInt("level3", 4);
    Reopen();
    EXPECT_EQ(preferences::GetInt("level3"), 4);
    EXPECT_EQ(preferences::GetInt("level10"), 10);

    for (const char* content : {"this is no database, whatever its name may say", ""})
    {
        preferences::Close();
        files::Write(File(), content);
        log::Capture log;
        EXPECT_FALSE(preferences::Has("level3"));
        EXPECT_TRUE(preferences::Has(preferences::WereBroken));
        preferences::SetInt("level3", 5);
        Reopen();
        EXPECT_EQ(preferences::GetInt("level3"), 5);
    }
    EXPECT_TRUE(std::filesystem::exists(File().string() + ".broken3"));
}

TEST(Preferences, OneDamagedPageTakesNothingAlong)
{
    for (int i = 0; i < 240; ++i) preferences::SetInt("P0.L" + std::to_string(i) + ".IsU", i % 2);
    preferences::SetText("Cars", std::string(6000, 'x')); // has pages of its own
    preferences::SetFloat("Volume", 0.1f);
    const PreferenceMap before = preferences::All();
    preferences::Close();
    const std::string whole = *files::Read(File());
    constexpr size_t Page = 4096, Sector = 512;
    std::mt19937 chance(1);
    for (size_t page = 0; page < whole.size(); page += Page)
        for (const char* damage : {"zeros", "noise", "a sector", "a byte"})
        {
            SCOPED_TRACE(fmt::format("{} in page {}", damage, page / Page));
            std::string broken = whole;
            const std::string_view kind = damage;
            if (kind == "zeros") broken.replace(page, Page, Page, '\0');
            if (kind == "a sector") broken.replace(page + chance() % 8 * Sector, Sector, Sector, '\0');
            if (kind == "a byte") broken[page + chance() % Page] ^= 0x55;
            if (kind == "noise")
                for (size_t i = 0; i < Page; ++i) broken[page + i] = static_cast<char>(chance());
            files::Write(File(), broken);
            log::Capture log;
            int lost = 0;
            for (const auto& [key, value] : before)
            {
                const auto found = preferences::All().find(key);
                lost += found == preferences::All().end() || found->second != value;
            }
            EXPECT_EQ(lost, 0);
            EXPECT_TRUE(preferences::AreKept());
            preferences::Close();
            for (const auto& entry : std::filesystem::directory_iterator(files::DataFolder()))
                std::filesystem::remove(entry);
        }
}

// Two bytes say which SQLite may read the file, and which may write it; bytes too many or too few move all that lies behind them.
TEST(Preferences, ChangedOrMovedBytesHideNoSave)
{
    constexpr int Levels = 900, PageHolds = 40;
    for (int i = 0; i < Levels; ++i) preferences::SetInt("P0.L" + std::to_string(i) + ".Stars", i % 4);
    preferences::SetText("Cars", std::string(6000, 'x'));
    preferences::Close();
    const std::string whole = *files::Read(File());

    std::string otherFormat = whole, otherVersion = whole, longer = whole, shorter = whole;
    otherFormat[47] = 5;
    otherVersion[18] = 9;
    longer.insert(whole.size() / 2, 100, 'a');
    shorter.erase(whole.size() / 2, 100);
    for (const std::string& broken : {otherFormat, otherVersion, longer, shorter})
    {
        files::Write(File(), broken);
        log::Capture log;
        int saved = 0;
        for (int i = 0; i < Levels; ++i)
            saved += preferences::GetInt("P0.L" + std::to_string(i) + ".Stars", -1) == i % 4;
        EXPECT_GE(saved, Levels - PageHolds) << broken.size() - whole.size();
        preferences::SetInt("new", 1);
        Reopen();
        EXPECT_EQ(preferences::GetInt("new"), 1);
        preferences::Close();
    }
}

TEST(Preferences, ARescueThatWasCutOffIsFinished)
{
    preferences::SetInt("coins", 3);
    preferences::Close();
    // The broken file is aside but for its log, and the new one waits.
    std::filesystem::rename(File(), File().string() + ".new");
    files::Write(File().string() + "-wal", std::string(5000, 'x'));
    EXPECT_EQ(preferences::GetInt("coins"), 3);
    EXPECT_TRUE(preferences::AreKept());
}

TEST(Preferences, AFirstStartThatWasCutOffHasDamagedNothing)
{
    files::Write(File(), "");
    files::Write(File().string() + "-journal", std::string(512, '\0'));
    EXPECT_FALSE(preferences::Has(preferences::WereBroken));
    preferences::SetInt("coins", 3);
    Reopen();
    EXPECT_EQ(preferences::GetInt("coins"), 3);
}

TEST(Preferences, WhereNothingCanBeWrittenOldValuesAreReadAndNewOnesWait)
{
    const auto clean = files::DataFolder() / "clean", killed = files::DataFolder() / "killed %41? #";
    preferences::Open(clean / "preferences.db");
    preferences::SetInt("coins", 3);
    preferences::Save();
    copy(clean, killed); // with the write-ahead log, as a killed game leaves it
    preferences::Close();

    auto expectUnsaved = [](const std::filesystem::path& file) {
        preferences::Open(file);
        EXPECT_EQ(preferences::GetInt("coins"), 3);
        preferences::SetInt("coins", 4);
        preferences::Save();
        EXPECT_FALSE(preferences::AreKept());
        EXPECT_EQ(preferences::GetInt("coins"), 4);
    };
    for (const auto& folder : {killed, clean})
        for (const bool isFull : {false, true})
        {
            SCOPED_TRACE(folder.string() + (isFull ? ", full" : ", read-only"));
            const auto file = folder / "preferences.db";
            log::Capture log;
            if (isFull)
            {
                const FullDisk full;
                expectUnsaved(file);
            }
            else
            {
                const ReadOnly readOnly(folder);
                expectUnsaved(file);
            }
            EXPECT_GT(log.Count(log::Level::Error), 0);
            preferences::Save();
            EXPECT_TRUE(preferences::AreKept());
            preferences::Open(file);
            EXPECT_EQ(preferences::GetInt("coins"), 4);
            preferences::SetInt("coins", 3);
            preferences::Close();
        }
}

TEST(Preferences, AGameThatBeginsOnAFullDiskIsSavedOnceThereIsRoom)
{
    log::Capture log;
    {
        const FullDisk full;
        preferences::SetInt("coins", 3);
        preferences::Save();
        EXPECT_FALSE(preferences::AreKept());
    }
    preferences::Save();
    EXPECT_TRUE(preferences::AreKept());
    Reopen();
    EXPECT_EQ(preferences::GetInt("coins"), 3);
    EXPECT_FALSE(preferences::Has(preferences::WereBroken));

    preferences::Close();
    std::filesystem::resize_file(File(), 0);
    {
        const FullDisk full(4096); // zeros need no room
        preferences::SetInt("coins", 4);
        preferences::Save();
        EXPECT_FALSE(preferences::AreKept());
    }
    preferences::Save();
    EXPECT_TRUE(preferences::AreKept());
    Reopen();
    EXPECT_EQ(preferences::GetInt("coins"), 4);
}

TEST(Preferences, WhoeverDeletesTheFolderWhilePlayingLosesNothing)
{
    const auto save = [](int coins) { preferences::SetInt("coins", coins), preferences::Save(); };
    preferences::SetInt("keys", 2);
    save(3);
    std::filesystem::remove_all(files::DataFolder());
    {
        log::Capture log;
        const FullDisk full;
        save(4);
        EXPECT_FALSE(preferences::AreKept());
    }
    save(5);
    Reopen();
    EXPECT_EQ(preferences::GetInt("coins"), 5);
    EXPECT_EQ(preferences::GetInt("keys"), 2);

    // A save that he has put there instead is not written over.
    const std::filesystem::path older = File().string() + ".older";
    copy_file(File(), older);
    save(6);
    rename(older, File());
    log::Capture log;
    save(7);
    EXPECT_FALSE(preferences::AreKept());
    Reopen();
    EXPECT_EQ(preferences::GetInt("coins"), 5);
}

TEST(Preferences, AFileOfANewerVersionWorksOrIsLeftAlone)
{
    auto change = [](const char* sql) {
        preferences::Close();
        sqlite3* database = nullptr;
        sqlite3_open(File().c_str(), &database);
        EXPECT_EQ(sqlite3_exec(database, sql, nullptr, nullptr, nullptr), SQLITE_OK);
        sqlite3_close(database);
    };
    preferences::SetInt("coins", 3);
    change("ALTER TABLE preferences ADD COLUMN device TEXT");
    preferences::SetInt("coins", 4);
    Reopen();
    EXPECT_EQ(preferences::GetInt("coins"), 4);
    EXPECT_TRUE(preferences::AreKept());

    change("ALTER TABLE preferences RENAME COLUMN value TO content");
    log::Capture log;
    preferences::SetInt("coins", 5);
    preferences::Save();
    EXPECT_FALSE(preferences::AreKept());
    EXPECT_TRUE(log.Contains("nothing new is kept"));
}

TEST(Preferences, TheGameGoesOnWhereNothingCanBeKept)
{
    files::Write(files::DataFolder() / "file", "");
    preferences::Open(files::DataFolder() / "file" / "preferences.db");
    log::Capture log;
    preferences::SetInt("coins", 3);
    preferences::Save();
    EXPECT_EQ(preferences::GetInt("coins"), 3);
    EXPECT_EQ(log.Count(log::Level::Error), 1);
}

// SQLite would do it in the middle of a drive, for as long as the disk takes.
TEST(Preferences, ALongLogIsCopiedOnlyWhenTheGameSaysSo)
{
    const auto log = files::DataFolder() / "preferences.db-wal";
    const auto save = [](int times) {
        for (int i = 0; i < times; ++i)
            preferences::SetInt("coins", preferences::GetInt("coins") + 1), preferences::Save();
    };
    save(400);
    const auto length = std::filesystem::file_size(log);
    EXPECT_GT(length, 1100 * 4096u);
    preferences::CopyLog();
    save(100);
    EXPECT_EQ(std::filesystem::file_size(log), length) << "it begins anew";
}

class StoredTest : public EngineTest
{
protected:
    Stored<int> won{"LevelsWon", 2};
    Stored<bool> sound{"Sound", [] { return true; }};
    Stored<Gear> gear{"Gear", Gear::Drive, Saves::Later};
    Stored<std::string> name{"Name", "nobody"};
};

TEST_F(StoredTest, ReadsItsDefaultUntilItIsSet)
{
    EXPECT_EQ(won, 2);
    EXPECT_TRUE(sound);
    EXPECT_FALSE(won.IsSet());
    won = won + 1;
    sound = false;
    gear = Gear::Park;
    name = "Ada";
    Restart();
    EXPECT_EQ(won, 3);
    EXPECT_FALSE(sound);
    EXPECT_EQ(gear, Gear::Park);
    EXPECT_EQ(name.Get(), "Ada");
    EXPECT_EQ(preferences::GetText("Gear"), "Park");
    preferences::SetInt("Sound", 2);
    EXPECT_FALSE(sound);
    won.Reset();
    EXPECT_EQ(won, 2);

    Stored<int> other{"Other", 0};
    other = won;
    EXPECT_EQ(preferences::GetInt("Other"), 2);
    EXPECT_EQ(other.Key(), "Other");
}

TEST_F(StoredTest, ListsKeepTheirFormat)
{
    Stored<std::vector<bool>> shown{"Shown", std::vector<bool>(30)};
    Stored<std::vector<int>> counts{"Counts", std::vector<int>(49)};
    EXPECT_EQ(shown.Get(), std::vector<bool>(30));
    shown = std::vector<bool>{true, false, false, true, false, false, false, false, true};
    counts = std::vector<int>{1, -2};
    EXPECT_EQ(preferences::GetText("Shown"), "AgkAAAAJAQ=="); // 2, 9 as four bytes, 0x09, 0x01
    EXPECT_EQ(preferences::GetText("Counts"), "AQEAAAD+////");
    EXPECT_EQ(shown.Get().size(), 9u);
    EXPECT_TRUE(shown.Get()[8]);
    EXPECT_EQ(counts.Get(), (std::vector<int>{1, -2}));

    Stored<std::vector<float>> prices{"Prices", std::vector<float>()};
    Stored<std::vector<std::string>> order{"Order", std::vector<std::string>()};
    prices = std::vector{0.5f, -3.0f};
    order = std::vector<std::string>{"car", "", "Zoë"};
    EXPECT_EQ(prices.Get(), (std::vector{0.5f, -3.0f}));
    EXPECT_EQ(order.Get(), (std::vector<std::string>{"car", "", "Zoë"}));

    for (const char* broken : {"AgkAAAAJAQ==", "no Base64!", "", "AQEAAA=="})
    {
        preferences::SetText("Counts", broken);
        log::Capture log;
        EXPECT_TRUE(counts.Get().empty()) << broken;
        EXPECT_TRUE(log.Contains("Counts")) << broken;
    }
}
