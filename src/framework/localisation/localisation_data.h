// A table of texts: a row for each key, a column for each language. Packaged as CSV files, and downloaded as
// such.
#pragma once

#include "engine/core/assets.h"

#include <deque>
#include <filesystem>
#include <istream>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace framework
{

struct Language
{
    std::string Name;
    std::string Code; // may be empty
};

struct LocalisationEntry
{
    std::string Key;
    std::string Description;
    std::vector<std::optional<std::string>> Languages; // in the order of the table's languages
};

class LocalisationData final : public Asset
{
    SCENE_CLASS(LocalisationData)

public:
    const std::vector<Language>& Languages() const { return languages; }
    const std::deque<LocalisationEntry>& Entries() const { return entries; }

    Language& AddLanguage(std::string_view name, std::string_view code = "");
    void RemoveLanguage(std::string_view name);
    const Language* GetLanguage(std::string_view name) const;
    int GetLanguageIndex(std::string_view name) const; // -1 when absent
    std::vector<std::string> GetLanguageNames() const;
    bool ContainsLanguage(std::string_view name) const { return GetLanguageIndex(name) >= 0; }

    // A table without languages gets "English" first.
    LocalisationEntry& AddEntry(std::string_view key);
    void RemoveEntry(std::string_view key);
    void ClearEntries();
    const LocalisationEntry* GetEntry(std::string_view key) const;
    bool ContainsEntry(std::string_view key) const { return GetEntry(key) != nullptr; }

    std::optional<std::string> GetText(std::string_view key, std::string_view language) const;
    std::optional<std::string> GetText(std::string_view key, int language) const;

    // The other's texts replace those that stand here, also where they are absent or empty.
    void Merge(const LocalisationData& other);
    // What is wrong with the table's own bookkeeping; nothing in a sound one.
    std::optional<std::string> InternalVerifyState() const;

    // KEY,English,German,... None where the file can't be read or has no language; that is logged.
    static std::unique_ptr<LocalisationData> LoadCsv(const std::filesystem::path& fileName);
    static std::unique_ptr<LocalisationData> LoadCsv(std::istream& reader);
    bool WriteCsv(const std::filesystem::path& fileName) const;

    static constexpr std::string_view Endings[] = {".csv"};
    static std::unique_ptr<LocalisationData> Read(const std::filesystem::path& file);

private:
    std::vector<Language> languages;
    std::deque<LocalisationEntry> entries;                // where they stay while others are added
    std::map<std::string, size_t, std::less<>> positions; // of the keys
};

}
