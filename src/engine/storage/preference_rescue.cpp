// What becomes of a broken file of preferences.
#include "engine/core/log.h"
#include "engine/storage/files.h"
#include "engine/storage/preference_file.h"
#include "engine/storage/save_state.h"

#include <sqlite3.h>

namespace engine
{

namespace
{

constexpr size_t Page = 4096, NumberOfPages = 28; // bytes; where the number is 0, SQLite counts

void Remove(const std::filesystem::path& database)
{
    std::error_code error;
    for (const char* part : {"", "-wal", "-shm", ".new"}) std::filesystem::remove(database.string() + part, error);
}

}

void PreferenceFile::Salvage(PreferenceMap& values)
{
    ReadCopies(values);
    if (const auto content = files::Read(file); content && content->size() >= Page)
    {
        const std::string firstPage = FirstPageOfEmpty();
        if (values.empty() && OpenRenewed(*content, firstPage)) ReadCopies(values);
        ReadMovedPages(*content, firstPage, values);
    }
    Close();
    log::Error("the preferences {} are broken: {} values could be saved", file.string(), values.size());
    values[std::string(preferences::WereBroken)] = 1;
}

void PreferenceFile::ReadCopies(PreferenceMap& values) const
{
    // Without this SQLite refuses a file that is shorter than it was.
    sqlite3_exec(database.get(), "PRAGMA writable_schema = ON", nullptr, nullptr, nullptr);
    PreferenceMap table, second, third;
    // The rows before and behind the damage, then each for itself: a long text may lie in a lost part of the file.
    std::set<sqlite3_int64> ids;
    for (const char* sql : {"SELECT rowid FROM preferences NOT INDEXED ORDER BY rowid",
                            "SELECT rowid FROM preferences NOT INDEXED ORDER BY rowid DESC"})
        for (Statement row = Prepare(sql); sqlite3_step(row.get()) == SQLITE_ROW;)
            ids.insert(sqlite3_column_int64(row.get(), 0));
    Statement row = Prepare("SELECT key, value FROM preferences NOT INDEXED WHERE rowid = ?");
    for (sqlite3_int64 id : ids)
    {
        sqlite3_bind_int64(row.get(), 1, id);
        if (sqlite3_step(row.get()) == SQLITE_ROW) table[TextAt(row.get(), 0)] = ValueAt(row.get(), 1);
        sqlite3_reset(row.get());
    }
    for (auto [copy, name] : {std::pair(&second, "second"), std::pair(&third, "third")})
        for (const char* order : {"", " DESC"})
            for (Statement row =
                     Prepare(fmt::format("SELECT key, value FROM preferences INDEXED BY {} ORDER BY key{}", name, order)
                                 .c_str());
                 sqlite3_step(row.get()) == SQLITE_ROW;)
                (*copy)[TextAt(row.get(), 0)] = ValueAt(row.get(), 1);

    // Damage can also change a value. What two say is right.
    values = third;
    for (const auto& [key, value] : second) values[key] = value;
    for (const auto& [key, value] : table)
    {
        const auto other = second.find(key), last = third.find(key);
        if (other == second.end() || last == third.end() || other->second != last->second) values[key] = value;
    }
    values.erase(""); // a row without a key is none
}

// Bytes too many or too few somewhere move all pages behind them. At one of the pages they are right again without the difference.
void PreferenceFile::ReadMovedPages(const std::string& content, const std::string& firstPage, PreferenceMap& values)
{
    size_t pages = 0;
    for (size_t i = 0; i < 4; ++i) pages = pages << 8 | static_cast<uint8_t>(content[NumberOfPages + i]);
    const auto extra = static_cast<ptrdiff_t>(content.size() - pages * Page);
    if (extra == 0 || pages > content.size() / Page * 2) return;
    for (size_t end = Page; end < pages * Page; end += Page)
    {
        std::string moved = content;
        extra > 0 ? moved.erase(std::min(end, moved.size()), extra)
                  : moved.insert(std::min(end + extra, moved.size()), -extra, '\0');
        PreferenceMap found;
        if (OpenRenewed(std::move(moved), firstPage)) ReadCopies(found);
        if (found.size() > values.size()) values = std::move(found);
    }
}

// It says where the table lies, and is the same in all saves, but for the number of pages.
std::string PreferenceFile::FirstPageOfEmpty() const
{
    const std::filesystem::path empty = file.string() + ".new";
    Remove(empty);
    PreferenceMap none;
    PreferenceFile(empty, none).Close();
    return files::Read(empty).value_or("").substr(0, Page);
}

// Opens a copy of the file, in which that page stands in for its own.
bool PreferenceFile::OpenRenewed(std::string content, const std::string& firstPage)
{
    if (firstPage.size() < Page) return false;
    const std::filesystem::path copy = file.string() + ".new";
    Close();
    Remove(copy);
    content.replace(0, Page, firstPage);
    content.replace(NumberOfPages, 4, 4, '\0');
    std::error_code error;
    std::filesystem::copy_file(file.string() + "-wal", copy.string() + "-wal", error); // of a game that was killed
    sqlite3* opened = nullptr;
    if (!files::WriteCache(copy, content) || sqlite3_open(copy.c_str(), &opened) != SQLITE_OK) return false;
    database.reset(opened);
    return true;
}

// The game may have been killed when the broken file was gone and the new one not yet in its place.
void PreferenceFile::FinishReplacing() const
{
    std::error_code error;
    const std::string fresh = file.string() + ".new";
    if (std::filesystem::exists(file, error) || !std::filesystem::exists(fresh, error)) return;
    for (const char* part : {"-wal", "-shm"}) std::filesystem::remove(file.string() + part, error);
    std::filesystem::rename(fresh, file, error);
}

bool PreferenceFile::Replace(const PreferenceMap& values)
{
    Close();
    std::error_code error;
    const std::string fresh = file.string() + ".new";
    Remove(fresh);
    std::set<std::string> keys;
    for (auto& [key, value] : values) keys.insert(key);
    PreferenceMap none;
    const bool isWritten = PreferenceFile(fresh, none).Write(keys, values);
    if (!isWritten || std::filesystem::exists(fresh + "-wal", error))
        return false; // all of it has to be in the one file
    KeepAside();
    std::filesystem::rename(fresh, file, error);
    return !error;
}

void PreferenceFile::KeepAside() const
{
    std::filesystem::path aside;
    for (int i = 1; aside.empty() || std::filesystem::exists(aside); ++i)
        aside = file.string() + ".broken" + std::to_string(i);
    std::error_code error;
    std::filesystem::rename(file, aside, error);
    for (const char* part : {"-wal", "-shm"})
        std::filesystem::rename(file.string() + part, aside.string() + part, error);
    log::Info("the broken file is kept as {}", aside.string());
}

}
