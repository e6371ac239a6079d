// Flags, and values of several numbers in the preferences.

#include "engine/storage/stored.h"
#include "framework/preferences/preferences_factory.h"
#include "support/engine_test.h"

using namespace framework;
using namespace engine;

namespace
{
class PreferencesTest : public EngineTest
{
};
}

TEST_F(PreferencesTest, AFlagAnswersOnceAndOnlyAfterTheOther)
{
    EXPECT_FALSE(PreferencesFactory::CheckAndSetFlag("Shop", "Intro"));
    EXPECT_TRUE(PreferencesFactory::CheckAndSetFlag("Intro"));
    EXPECT_TRUE(PreferencesFactory::CheckAndSetFlag("Shop", "Intro"));
    EXPECT_FALSE(PreferencesFactory::CheckAndSetFlag("Intro"));
    PreferencesFactory::ClearFlag("Intro");
    EXPECT_FALSE(PreferencesFactory::IsFlagSet("Intro"));
}

TEST_F(PreferencesTest, VectorsAndColoursComeBackExactly)
{
    SaveStored("v", Vector3(0.1f, -2e-9f, 3e20f));
    SaveStored("c", Color{0.2f, 1, 0, 0.5f});
    EXPECT_EQ(LoadStored("v", Vector3(0)), Vector3(0.1f, -2e-9f, 3e20f));
    EXPECT_EQ(LoadStored("c", Color()), (Color{0.2f, 1, 0, 0.5f}));
    for (const char* broken : {"", "1 2", "1 2 3 4", "1 x 3", "1  2 3", "1 2 3 "})
    {
        preferences::SetText("v", broken);
        EXPECT_EQ(LoadStored("v", Vector3(7)), Vector3(7)) << broken;
    }
}
