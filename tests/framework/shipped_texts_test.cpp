// The texts that the game ships.

#include "framework/localisation/languages.h"
#include "framework/localisation/localisation_data.h"
#include "support/engine_test.h"

#include <regex>
#include <set>

using namespace framework;

namespace
{

class ShippedTexts : public EngineTest
{
protected:
    const LocalisationData& table = *engine::resources::Load<LocalisationData>("Localisation");
};

// What the game fills in: {0}, {1:00}, {}.
std::multiset<std::string> Placeholders(const std::string& text)
{
    static const std::regex placeholder(R"(\{[^}]*\})");
    return {std::sregex_token_iterator(text.begin(), text.end(), placeholder), std::sregex_token_iterator()};
}

}

TEST_F(ShippedTexts, AreThereInEveryLanguage)
{
    ASSERT_GE(table.Languages().size(), 6u);
    EXPECT_TRUE(table.ContainsLanguage("Arabic"));
    for (const Language& language : table.Languages()) EXPECT_TRUE(Languages::Find(language.Name)) << language.Name;
    for (const LocalisationEntry& entry : table.Entries())
    {
        const std::string english = table.GetText(entry.Key, "English").value_or("");
        for (const Language& language : table.Languages())
        {
            const auto text = table.GetText(entry.Key, language.Name);
            ASSERT_TRUE(text) << entry.Key << " in " << language.Name;
            EXPECT_EQ(text->empty(), english.empty()) << entry.Key << " in " << language.Name;
            EXPECT_EQ(Placeholders(*text), Placeholders(english)) << entry.Key << " in " << language.Name;
        }
    }
}

TEST_F(ShippedTexts, TellLessonsApartInEveryLanguage)
{
    static const std::regex name(R"(L\d+\.Name)");
    for (const Language& language : table.Languages())
    {
        std::map<std::string, std::string> lessons;
        for (const LocalisationEntry& entry : table.Entries())
            if (std::regex_match(entry.Key, name))
            {
                const auto [other, isNew] =
                    lessons.emplace(table.GetText(entry.Key, language.Name).value_or(""), entry.Key);
                EXPECT_TRUE(isNew) << entry.Key << " and " << other->second << " in " << language.Name;
            }
    }
}

// A key that is mistyped shows itself to the player.
TEST_F(ShippedTexts, ContainEveryKeyThatScenesName)
{
    const std::regex keys(R"re("key":\s*"([^"]+)"|"LocaliseText"[^{}]*"Key":\s*"([^"]+)")re");
    for (auto& file : std::filesystem::recursive_directory_iterator(engine::resources::AssetFolder()))
    {
        if (file.path().extension() != ".json" || file.path().filename() == "remote_values.json") continue;
        std::ifstream stream(file.path());
        const std::string json(std::istreambuf_iterator<char>(stream), {});
        for (std::sregex_iterator match(json.begin(), json.end(), keys), end; match != end; ++match)
        {
            const std::string key = (*match)[1].matched ? (*match)[1] : (*match)[2];
            EXPECT_TRUE(table.ContainsEntry(key)) << key << " in " << file.path().filename();
        }
    }
}
