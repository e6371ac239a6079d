#include "engine/storage/preference_file.h"

#include "engine/core/log.h"

#include <cmath>
#include <cstring>
#include <sqlite3.h>

namespace engine
{

namespace
{

// Numbers keep their kind by that of their column. SQLite has no NaN: it stores none.
void Bind(sqlite3_stmt* statement, int index, const Preference& value)
{
    if (auto* number = std::get_if<int>(&value))
        sqlite3_bind_int(statement, index, *number);
    else if (auto* real = std::get_if<float>(&value))
        sqlite3_bind_double(statement, index, *real);
    else
    {
        auto& text = std::get<std::string>(value);
        sqlite3_bind_text64(statement, index, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    }
}

// Leaves the statement ready for its next use.
bool Finish(sqlite3_stmt* statement)
{
    if (!statement) return false; // SQLite would call that a success
    sqlite3_step(statement);
    return sqlite3_reset(statement) == SQLITE_OK;
}

}

void PreferenceFile::Closer::operator()(sqlite3* database) const { sqlite3_close(database); }
void PreferenceFile::Closer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

PreferenceFile::PreferenceFile(std::filesystem::path path, PreferenceMap& values) : file(std::move(path))
{
    FinishReplacing();
    std::error_code error; // a folder that can't be looked into may hold a file
    const auto has = [&](const char* part) { return std::filesystem::exists(file.string() + part, error); };
    // SQLite would take an emptied file for a new one, and delete its log, which may still hold all. A new one has only a journal.
    const bool hasLog = has("-wal"), isEmptied = file_size(file, error) == 0 && (hasLog || !has("-journal"));
    if (isEmptied) resize_file(file, 4096, error);
    int result = Open();
    if (result == SQLITE_OK) result = Load(values);
    if (IsBroken(result))
    {
        Salvage(values);
        if (Replace(values))
            result = Open();
        else if (isEmptied && !hasLog)
            std::filesystem::remove(file, error); // it held nothing; once there is room, Write makes a new one
    }
    wasRead = result == SQLITE_OK || status(file, error).type() == std::filesystem::file_type::not_found;
    if (result == SQLITE_OK) return;
    log::Error("the preferences {} can't be written, nothing new is kept: {}", file.string(), sqlite3_errstr(result));
    if (!wasRead && OpenToRead() == SQLITE_OK) wasRead = Load(values) == SQLITE_OK;
    Close();
}

// What the disk or another program is to blame for may be over the next time.
bool PreferenceFile::IsBroken(int result) const
{
    constexpr int Passing[] = {SQLITE_OK,    SQLITE_PERM,     SQLITE_BUSY,      SQLITE_LOCKED,
                               SQLITE_NOMEM, SQLITE_READONLY, SQLITE_INTERRUPT, SQLITE_IOERR,
                               SQLITE_FULL,  SQLITE_CANTOPEN, SQLITE_PROTOCOL,  SQLITE_NOLFS};
    if (std::ranges::count(Passing, result)) return false;
    // A table of another version is whole.
    return result != SQLITE_ERROR || sqlite3_step(Prepare("SELECT count(*) FROM sqlite_master").get()) != SQLITE_ROW;
}

// By one damaged byte: SQLite reads such a file, and says only when it has to write that it may not.
bool PreferenceFile::IsOfNewerVersion() const
{
    constexpr int WriteVersion = 18; // 1 or 2
    std::ifstream content(file, std::ios::binary);
    return content.seekg(WriteVersion) && content.peek() > 2;
}

void PreferenceFile::Close()
{
    for (Statement* statement : {&begin, &put, &remove, &commit}) statement->reset();
    database.reset();
}

int PreferenceFile::Open()
{
    // The second way does without a file of shared memory, for which a full disk has no room.
    int result = Open("PRAGMA locking_mode = NORMAL");
    if (result != SQLITE_OK) result = Open("PRAGMA locking_mode = EXCLUSIVE");
    std::error_code error;
    if (result != SQLITE_OK && file_size(file, error) == 0)
    {
        Close();
        std::filesystem::remove(file, error); // a new one, which the next start would take for a broken one
    }
    return result;
}

int PreferenceFile::Open(const char* locking)
{
    Close();
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    database.reset(opened);
    if (result != SQLITE_OK) return result;
    if (sqlite3_db_readonly(opened, "main") == 1) return SQLITE_READONLY;
    if (IsOfNewerVersion()) return SQLITE_NOTADB; // before anything is locked: closing the file would free it
    sqlite3_busy_timeout(opened, 1000);
    sqlite3_exec(opened, locking, nullptr, nullptr, nullptr);
    // With a write-ahead log a commit is one append that need not wait for the disk. After a power cut the
    // last ones may be missing, each as a whole.
    constexpr const char* Prepared = "PRAGMA journal_mode = WAL;"
                                     "PRAGMA synchronous = NORMAL;"
                                     "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY NOT NULL, value);"
                                     // Each row stands there three times, so that no damaged page takes a value along.
                                     "CREATE INDEX IF NOT EXISTS second ON preferences (key, value);"
                                     "CREATE INDEX IF NOT EXISTS third ON preferences (key, value)";
    if (int failure = sqlite3_exec(opened, Prepared, nullptr, nullptr, nullptr)) return failure;
    // In place of SQLite's own copying, in the middle of a drive.
    const auto count = [](void* pages, sqlite3*, const char*, int now) {
        *static_cast<int*>(pages) = now;
        return SQLITE_OK;
    };
    sqlite3_wal_hook(opened, count, &logged);
    begin = Prepare("BEGIN IMMEDIATE");
    put = Prepare(
        "INSERT INTO preferences (key, value) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value");
    remove = Prepare("DELETE FROM preferences WHERE key = ?");
    commit = Prepare("COMMIT");
    return begin && put && remove && commit ? SQLITE_OK : SQLITE_ERROR; // a table of another version
}

// In a folder that can't be written SQLite reads a write-ahead log that a killed game has left, but can't make a new one.
int PreferenceFile::OpenToRead()
{
    Close();
    std::string address = "file:";
    for (char letter : file.string())
        address += std::strchr("%?#", letter) ? fmt::format("%{:02x}", letter) : std::string(1, letter);
    std::error_code error;
    if (!std::filesystem::exists(file.string() + "-wal", error)) address += "?immutable=1";
    sqlite3* opened = nullptr;
    const int result = sqlite3_open_v2(address.c_str(), &opened, SQLITE_OPEN_READONLY | SQLITE_OPEN_URI, nullptr);
    database.reset(opened);
    return result;
}

int PreferenceFile::Load(PreferenceMap& values)
{
    Statement check = Prepare("PRAGMA integrity_check(1)");
    if (int result = sqlite3_step(check.get()); result != SQLITE_ROW) return result;
    if (TextAt(check.get(), 0) != "ok") return SQLITE_CORRUPT;

    Statement rows = Prepare("SELECT key, value FROM preferences");
    if (!rows) return SQLITE_ERROR;
    while (sqlite3_step(rows.get()) == SQLITE_ROW) values[TextAt(rows.get(), 0)] = ValueAt(rows.get(), 1);
    return sqlite3_reset(rows.get());
}

std::string PreferenceFile::TextAt(sqlite3_stmt* row, int column)
{
    auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    return text ? std::string(text, sqlite3_column_bytes(row, column)) : "";
}

Preference PreferenceFile::ValueAt(sqlite3_stmt* row, int column)
{
    switch (sqlite3_column_type(row, column))
    {
    case SQLITE_INTEGER: return sqlite3_column_int(row, column);
    case SQLITE_FLOAT: return static_cast<float>(sqlite3_column_double(row, column));
    case SQLITE_NULL: return std::nanf("");
    default: return TextAt(row, column);
    }
}

void PreferenceFile::CopyLog()
{
    constexpr int Long = 250; // pages
    if (!database || logged < Long) return;
    sqlite3_wal_checkpoint_v2(database.get(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    sqlite3_exec(database.get(), "PRAGMA user_version = 0", nullptr, nullptr,
                 nullptr); // the first save after it waits too
}

PreferenceFile::Statement PreferenceFile::Prepare(const char* sql) const
{
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(database.get(), sql, -1, &statement, nullptr);
    return Statement(statement);
}

// SQLite would go on writing into a file that nobody finds again.
bool PreferenceFile::WasTakenAway() const
{
    int hasMoved = 0;
    if (database) sqlite3_file_control(database.get(), "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    return hasMoved;
}

bool PreferenceFile::Write(std::set<std::string>& keys, const PreferenceMap& values)
{
    if (WasTakenAway())
    {
        std::error_code error;
        if (exists(file, error))
        {
            // Else the next start would read what stands in the log into the other one.
            sqlite3_wal_checkpoint_v2(database.get(), nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
            log::Error("another file lies in place of the preferences {}, nothing new is kept", file.string());
            return false;
        }
        Close();
        for (auto& [key, value] : values) keys.insert(key);
    }
    if (!database && !(wasRead && Open() == SQLITE_OK))
    {
        Close();
        return false;
    }
    bool written = Finish(begin.get());
    for (auto& key : keys)
    {
        if (!written) break;
        auto found = values.find(key);
        sqlite3_stmt* statement = found == values.end() ? remove.get() : put.get();
        sqlite3_bind_text64(statement, 1, key.data(), key.size(), SQLITE_STATIC, SQLITE_UTF8);
        if (found != values.end()) Bind(statement, 2, found->second);
        written = Finish(statement);
    }
    if (written && Finish(commit.get())) return true;
    log::Error("the preferences {} can't be written: {}", file.string(), sqlite3_errmsg(database.get()));
    sqlite3_exec(database.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    return false;
}

}
