#include "debug/text_check.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/storage/files.h"
#include "framework/localisation/languages.h"

#include <regex>
#include <set>

namespace
{

// What the game fills in: {0}, {1:00}.
std::multiset<std::string> Placeholders(const std::string& text)
{
    static const std::regex placeholder(R"(\{[^}]*\})");
    return {std::sregex_token_iterator(text.begin(), text.end(), placeholder), std::sregex_token_iterator()};
}

std::vector<std::string> Keys(const LocalisationData& table)
{
    std::vector<std::string> keys;
    for (const LocalisationEntry& entry : table.Entries()) keys.push_back(entry.Key);
    return keys;
}

void CompareWithEnglish(const LocalisationData& table, const Language& language)
{
    std::vector<std::string> missing;
    size_t there = 0;
    for (const LocalisationEntry& entry : table.Entries())
    {
        const std::string english = table.GetText(entry.Key, "English").value_or("");
        const std::string text = table.GetText(entry.Key, language.Name).value_or("");
        there += !text.empty();
        if (text.empty() && !english.empty())
            missing.push_back(entry.Key);
        else if (!text.empty() && Placeholders(text) != Placeholders(english))
            log::Warning("the text {}: {} has other placeholders than English: \"{}\"", entry.Key, language.Name, text);
    }
    if (there < missing.size()) return; // somebody has just begun with it
    for (const std::string& key : missing)
        log::Warning("the text {} is missing in {}: players read it in English", key, language.Name);
}

}

void text_check::CompareLanguages(const LocalisationData& table)
{
    std::vector<std::string> known;
    for (const auto& language : Languages::All()) known.emplace_back(language.Name);
    for (const Language& language : table.Languages())
    {
        if (!std::ranges::count(known, language.Name))
            log::Warning("there is no language \"{}\"{}", language.Name,
                         text::DidYouMean(text::Nearest(language.Name, known)));
        CompareWithEnglish(table, language);
    }
}

void text_check::ReadLabel(const LocalisationData& table, const std::string& label, const std::string& place)
{
    static const std::regex key(R"([A-Z]\w*(\.\w+)+)"); // no sentence, and no number
    if (std::regex_match(label, key) && !table.ContainsEntry(label))
        log::Warning("{}: there is no text \"{}\"{}", place, label,
                     text::DidYouMean(text::Nearest(label, Keys(table))));
}

void text_check::ReadCode(const LocalisationData& table, const std::filesystem::path& folder)
{
    // A constant called SomethingKey is that of a stored value.
    static const std::regex literal(R"re(([^.\w]\w+Key = )?"([A-Z]\w*(?:\.\w+)+)")re");
    const std::vector<std::string> keys = Keys(table);
    const auto begins = [&](const std::string& name) { // the game completes it: "PauseWindow.Lesson" + ".Title"
        return std::ranges::any_of(keys, [&](const std::string& key) { return key.starts_with(name); });
    };
    std::error_code isMissing;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder, isMissing))
    {
        if (file.path().extension() != ".cpp") continue;
        const std::string code = files::Read(file.path()).value_or("");
        for (std::sregex_iterator each(code.begin(), code.end(), literal), end; each != end; ++each)
        {
            const std::string name = (*each)[2];
            const std::string meant = (*each)[1].matched || begins(name) ? "" : text::Nearest(name, keys);
            if (meant.empty()) continue;
            const auto line = 1 + std::count(code.begin(), code.begin() + each->position(), '\n');
            log::Warning("{}:{}: there is no text \"{}\"{}",
                         file.path().lexically_relative(folder.parent_path()).string(), line, name,
                         text::DidYouMean(meant));
        }
    }
}
