// The preferences on disk: an SQLite database with one row for each key.
#pragma once

#include <filesystem>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

namespace engine
{

using Preference = std::variant<int, float, std::string>;

struct KeyHash : std::hash<std::string_view> // finds a text without copying it
{
    using is_transparent = void;
};
using PreferenceMap = std::unordered_map<std::string, Preference, KeyHash, std::equal_to<>>;

namespace preferences
{
const PreferenceMap& All(); // in no order
}

class PreferenceFile
{
public:
    // Reads all values, also where nothing can be written. A broken file is kept aside, and what can still be read of it
    // goes on in a new one.
    PreferenceFile(std::filesystem::path file, PreferenceMap& values);

    bool IsWritable() const { return database != nullptr; } // as far as is known before a Write
    // Brings the rows of these keys in line with the values, in one transaction. False where that fails; another time it
    // may work, as when the disk is no longer full. Where somebody has deleted the file they become all keys, for a new one.
    bool Write(std::set<std::string>& keys, const PreferenceMap& values);
    void CopyLog();

private:
    struct Closer
    {
        void operator()(sqlite3* database) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Closer>;

    int Open(); // these answer with SQLite's own codes
    int Open(const char* locking);
    int OpenToRead();
    int Load(PreferenceMap& values);
    bool IsBroken(int result) const;
    bool IsOfNewerVersion() const;
    bool WasTakenAway() const;
    void Close();
    Statement Prepare(const char* sql) const;
    static std::string TextAt(sqlite3_stmt* row, int column);
    static Preference ValueAt(sqlite3_stmt* row, int column);

    // For a broken file: preference_rescue.cpp
    void Salvage(PreferenceMap& values);
    void ReadCopies(PreferenceMap& values) const;
    void ReadMovedPages(const std::string& content, const std::string& firstPage, PreferenceMap& values);
    std::string FirstPageOfEmpty() const;
    bool OpenRenewed(std::string content, const std::string& firstPage);
    // A new file with these values takes the place of the broken one. Where it can't be written nothing changes.
    bool Replace(const PreferenceMap& values);
    void FinishReplacing() const;
    void KeepAside() const;

    std::filesystem::path file;
    std::unique_ptr<sqlite3, Closer> database;
    Statement begin, put, remove, commit;
    int logged = 0;       // pages
    bool wasRead = false; // else writing could put an empty save in place of one that can't be read now
};

}
