#include "framework/localisation/localisation_data.h"

#include "engine/core/log.h"
#include "engine/storage/files.h"

#include <algorithm>
#include <fstream>

namespace framework
{

SCENE_FIELDS(LocalisationData)

namespace log = engine::log;

Language& LocalisationData::AddLanguage(std::string_view name, std::string_view code)
{
    int index = GetLanguageIndex(name);
    if (index >= 0) return languages[index];
    for (LocalisationEntry& entry : entries) entry.Languages.emplace_back();
    return languages.emplace_back(Language{std::string(name), std::string(code)});
}

void LocalisationData::RemoveLanguage(std::string_view name)
{
    int index = GetLanguageIndex(name);
    if (index < 0) return;
    languages.erase(languages.begin() + index);
    for (LocalisationEntry& entry : entries) entry.Languages.erase(entry.Languages.begin() + index);
}

const Language* LocalisationData::GetLanguage(std::string_view name) const
{
    int index = GetLanguageIndex(name);
    return index < 0 ? nullptr : &languages[index];
}

int LocalisationData::GetLanguageIndex(std::string_view name) const
{
    auto found = std::ranges::find(languages, name, &Language::Name);
    return found == languages.end() ? -1 : static_cast<int>(found - languages.begin());
}

std::vector<std::string> LocalisationData::GetLanguageNames() const
{
    std::vector<std::string> names;
    for (const Language& language : languages) names.push_back(language.Name);
    return names;
}

LocalisationEntry& LocalisationData::AddEntry(std::string_view key)
{
    if (auto found = positions.find(key); found != positions.end()) return entries[found->second];
    if (languages.empty()) AddLanguage("English", "en");
    positions.emplace(key, entries.size());
    return entries.emplace_back(LocalisationEntry{std::string(key), "", {languages.size(), std::nullopt}});
}

void LocalisationData::RemoveEntry(std::string_view key)
{
    auto found = positions.find(key);
    if (found == positions.end()) return;
    const size_t gone = found->second;
    entries.erase(entries.begin() + gone);
    positions.erase(found);
    for (auto& [name, position] : positions)
        if (position > gone) --position;
}

void LocalisationData::ClearEntries()
{
    entries.clear();
    positions.clear();
}

const LocalisationEntry* LocalisationData::GetEntry(std::string_view key) const
{
    auto found = positions.find(key);
    return found == positions.end() ? nullptr : &entries[found->second];
}

std::optional<std::string> LocalisationData::GetText(std::string_view key, std::string_view language) const
{
    return GetText(key, GetLanguageIndex(language));
}

std::optional<std::string> LocalisationData::GetText(std::string_view key, int language) const
{
    const LocalisationEntry* entry = GetEntry(key);
    if (!entry || language < 0 || language >= static_cast<int>(languages.size())) return std::nullopt;
    return entry->Languages[language];
}

void LocalisationData::Merge(const LocalisationData& other)
{
    std::vector<size_t> columns; // where each of the other's languages stands here
    for (const Language& language : other.languages)
    {
        AddLanguage(language.Name, language.Code);
        columns.push_back(GetLanguageIndex(language.Name));
    }
    for (const LocalisationEntry& theirs : other.entries)
    {
        LocalisationEntry& ours = AddEntry(theirs.Key);
        for (size_t i = 0; i < columns.size(); ++i) ours.Languages[columns[i]] = theirs.Languages[i];
    }
}

std::optional<std::string> LocalisationData::InternalVerifyState() const
{
    for (const LocalisationEntry& entry : entries)
    {
        if (!positions.contains(entry.Key)) return fmt::format("Missing {} from dictionary", entry.Key);
        if (entry.Languages.size() != languages.size()) return fmt::format("Missing languages from {}", entry.Key);
    }
    if (entries.size() != positions.size())
        return fmt::format("Counts different - {} different from {}", entries.size(), positions.size());
    return std::nullopt;
}

// ---- CSV

namespace
{

bool IsLineEnd(char c) { return c == '\n' || c == '\r'; }

// The rows of a table, without the fields behind the last separator. Lines without fields are skipped.
class CsvRows
{
public:
    explicit CsvRows(std::string_view text) : text(text) {}

    std::vector<std::string> fields;
    int line = 0;               // where the row begins, from 1
    const char* slip = nullptr; // what is odd about its quotes; it is read all the same

    bool Next()
    {
        fields.clear();
        slip = nullptr;
        while (!text.empty())
        {
            if (fields.empty()) line = lines + 1;
            const char c = text[0];
            if (IsLineEnd(c))
            {
                Skip(1);
                if (!fields.empty()) return true;
                continue;
            }
            fields.push_back(c == '"' || c == '\'' ? QuotedField(c) : PlainField());
            if (!text.empty() && text[0] == ',') Skip(1);
        }
        return !fields.empty();
    }

private:
    std::string PlainField()
    {
        const size_t end = std::min(text.find_first_of(",\r\n"), text.size());
        const std::string field(text.substr(0, end));
        Skip(end);
        return field;
    }

    std::string QuotedField(char quote)
    {
        std::string field;
        size_t at = 1;
        for (; at < text.size(); ++at)
        {
            if (text[at] == quote && (at + 1 >= text.size() || text[at + 1] != quote)) break;
            if (text[at] == quote) ++at; // a doubled quote stands for one
            field += text[at];
        }
        if (at >= text.size())
            slip = "a quote is never closed";
        else if (at + 1 < text.size() && text[at + 1] != ',' && !IsLineEnd(text[at + 1]))
            slip = "a text goes on behind its closing quote";
        Skip(std::min(at + 1, text.size()));
        return field;
    }

    void Skip(size_t count)
    {
        lines += static_cast<int>(std::ranges::count(text.substr(0, count), '\n'));
        text.remove_prefix(count);
    }

    std::string_view text;
    int lines = 0; // that lie behind
};

// Quotes whatever would be read back as something else.
std::string Quoted(const std::string& value)
{
    bool plain = !value.empty() && value[0] != '\'' && value.find_first_of("\",\r\n") == std::string::npos;
    if (plain) return value;
    std::string quoted = "\"";
    for (char c : value) quoted += c == '"' ? "\"\"" : std::string(1, c);
    return quoted + '"';
}

}

std::unique_ptr<LocalisationData> LocalisationData::LoadCsv(std::istream& reader)
{
    const std::string content(std::istreambuf_iterator<char>(reader), {});
    std::string_view text = content;
    if (text.starts_with("\xef\xbb\xbf")) text.remove_prefix(3);

    CsvRows rows(text);
    rows.Next();
    auto table = std::make_unique<LocalisationData>();
    std::vector<int> columns; // -1 for one without a name, as spreadsheets like to add them
    for (size_t i = 1; i < rows.fields.size(); ++i)
    {
        if (!rows.fields[i].empty()) table->AddLanguage(rows.fields[i]);
        columns.push_back(table->GetLanguageIndex(rows.fields[i]));
    }
    if (table->languages.empty())
    {
        log::Warning("File should contain at least 2 columns (KEY,<Language>");
        return nullptr;
    }
    while (rows.Next())
    {
        const std::string& key = rows.fields[0];
        const size_t count = rows.fields.size() - 1;
        if (rows.slip)
            log::Warning("line {}: {}: {}", rows.line, key, rows.slip);
        else if (count > columns.size())
            log::Warning("line {}: {} has {} texts for {} languages: one with a comma needs quotes", rows.line, key,
                         count, columns.size());
        if (table->positions.contains(key)) log::Warning("line {}: the text {} stands twice", rows.line, key);
        LocalisationEntry& entry = table->AddEntry(key);
        for (size_t i = 0; i < std::min(count, columns.size()); ++i)
            if (columns[i] >= 0) entry.Languages[columns[i]] = std::move(rows.fields[i + 1]);
    }
    return table;
}

std::unique_ptr<LocalisationData> LocalisationData::LoadCsv(const std::filesystem::path& fileName)
{
    std::ifstream stream(fileName, std::ios::binary);
    if (stream) return LoadCsv(stream);
    log::Warning("An error occurred loading the csv file: {} can't be opened", fileName.string());
    return nullptr;
}

std::unique_ptr<LocalisationData> LocalisationData::Read(const std::filesystem::path& file)
{
    if (auto table = LoadCsv(file)) return table;
    throw std::runtime_error("it holds no table of texts");
}

bool LocalisationData::WriteCsv(const std::filesystem::path& fileName) const
{
    std::string text = "KEY";
    for (const Language& language : languages) text += ',' + Quoted(language.Name);
    text += '\n';
    for (const LocalisationEntry& entry : entries)
    {
        text += Quoted(entry.Key);
        for (const auto& value : entry.Languages) text += ',' + (value ? Quoted(*value) : "");
        text += '\n';
    }
    return files::Write(fileName, text);
}

}
