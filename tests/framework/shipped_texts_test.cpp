// The texts that the game ships.

#include "framework/localisation/localisation_data.h"
#include "support/engine_test.h"

#include <regex>

using namespace framework;

namespace
{

class ShippedTexts : public EngineTest
{
protected:
    const LocalisationData& table = *engine::resources::Load<LocalisationData>("Localisation");
};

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
