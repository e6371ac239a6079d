// The languages that a table may name, with their codes.
#pragma once

#include <span>
#include <string_view>
#include <vector>

namespace framework::Languages
{

struct LanguageDefinition
{
    std::string_view Name, Code;
};

std::span<const LanguageDefinition> All();
const LanguageDefinition* Find(std::string_view name);
const LanguageDefinition* FindByCode(std::string_view code); // as devices have it too: "de_AT", "zh_HK"
std::vector<std::string_view> GetLanguageCodes();
bool RunsFromRight(std::string_view code);

}
