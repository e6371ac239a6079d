// A thousand values, each saved at once, against the bare database writing them with the same safety: each three times, on
// different pages.

#include "comparison.h"
#include "engine/storage/preferences.h"

#include <filesystem>
#include <sqlite3.h>
#include <unistd.h>

using namespace engine;

namespace
{

constexpr int Values = 1000;

// The bare side of the comparison. In WAL mode, NORMAL syncs at checkpoints and not at each
// commit, so a write costs mostly the pages added to the log.
struct Database
{
    sqlite3* database = nullptr;
    sqlite3_stmt* put = nullptr;

    explicit Database(const std::filesystem::path& file)
    {
        sqlite3_open(file.c_str(), &database);
        sqlite3_exec(database,
                     "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
                     "CREATE TABLE preferences (key TEXT PRIMARY KEY NOT NULL, value);"
                     "CREATE INDEX second ON preferences (key, value); CREATE INDEX third ON preferences (key, value)",
                     nullptr, nullptr, nullptr);
        // Prepared once, so parsing the SQL isn't part of any write. The first round inserts the
        // keys, later rounds update them.
        sqlite3_prepare_v2(
            database, "INSERT INTO preferences VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value",
            -1, &put, nullptr);
    }
    ~Database()
    {
        // The statement goes first: sqlite3_close refuses to close a database that still has one.
        sqlite3_finalize(put);
        sqlite3_close(database);
    }
    bool Write(const std::string& key, int value) // a transaction of its own
    {
        // SQLITE_STATIC makes no copy, so key must stay alive until the step is done.
        sqlite3_bind_text(put, 1, key.data(), static_cast<int>(key.size()), SQLITE_STATIC);
        sqlite3_bind_int(put, 2, value);
        const bool written = sqlite3_step(put) == SQLITE_DONE;
        // Without a reset the next call could not bind new values.
        sqlite3_reset(put);
        return written;
    }
};

}

static void PreferenceWrites(benchmark::State& state)
{
    // The process number keeps runs at the same time out of each other's files.
    const auto folder = std::filesystem::temp_directory_path() / ("bench-preferences-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    {
        preferences::Open(folder / "ours.db");
        Database bare(folder / "bare.db");
        std::vector<std::string> keys;
        for (int i = 0; i < Values; ++i) keys.push_back("Level_" + std::to_string(i) + "_Stars");
        // Counting up gives each round a new value, so no write repeats what is already stored.
        int ours = 0, theirs = 0;
        Compare(
            state, 1.5,
            [&] {
                ++ours;
                for (const std::string& key : keys)
                {
                    preferences::SetInt(key, ours);
                    preferences::Save();
                }
            },
            [&] {
                ++theirs;
                for (const std::string& key : keys)
                    if (!bare.Write(key, theirs)) state.SkipWithError("the bare database does not write");
            });
        preferences::Close();
    }
    // Both databases are closed by now, ours by the call above and the bare one at the end of the
    // block.
    std::filesystem::remove_all(folder);
}
BENCHMARK(PreferenceWrites)->Unit(benchmark::kMillisecond)->Iterations(15);
