#include "engine/app/locale.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite.h"
#include "engine/ui/text.h"
#include "framework/components/language_components.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/languages.h"
#include "framework/localisation/localise_components.h"
#include "framework/preferences/preferences_factory.h"
#include "support/engine_test.h"

using namespace engine;
using namespace framework;

TEST(FormatText, FillsPlaceholdersAndLeavesNonsense)
{
    struct Case
    {
        const char* text;
        TextParameters parameters;
        const char* expected;
    };
    const Case cases[] = {
        {"{0} of {1}", {3, "many"}, "3 of many"},
        {"{1}{0}{1}", {"b", "a"}, "aba"},
        {"{0:00}:{1:D2}", {5, 42}, "05:42"},
        {"{0:#0} {1:000}", {0, 7}, "0 007"},
        {"{0:F3} {1:0.00}", {1.5, 2.345f}, "1.500 2.35"},
        {"{0:0.##} {1:0.##}", {2.5, 3}, "2.5 3"},
        {"{0:0.0#}", {-2.0}, "-2.0"},
        {"{0}", {0.1f}, "0.1"},
        {"{0:0} {0:N0} {1:0.00}", {2.5, -0.001}, "3 3 0.00"},
        {"{{0}} {0}", {1}, "{0} 1"},
        {"{2} {x} {0:yy} {0:F-1} {0", {1}, "{2} {x} {0:yy} {0:F-1} {0"},
    };
    for (const Case& c : cases) EXPECT_EQ(FormatText(c.text, c.parameters), c.expected) << c.text;
}

TEST(Text, CapitalsOfAnyLanguage)
{
    using namespace engine::text;
    EXPECT_EQ(ToUpper("Straße, éß жук"), "STRASSE, ÉSS ЖУК");
    EXPECT_EQ(ToTitle("stop the BUS, öl"), "Stop The BUS, Öl");
    EXPECT_EQ(ToSentence("ÉCOLE Rules"), "École rules");
    EXPECT_EQ(ToUpper("iyi ışık", "tr") + ToSentence("İYİ IŞIK", "tr"), "İYİ IŞIKİyi ışık");
    EXPECT_EQ(Encode(Decode("a\xff€😀")), "a\xef\xbf\xbd€😀");
}

TEST(LocalisationData, ReadsWhatAuthorsWriteInCsv)
{
    std::istringstream csv("\xef\xbb\xbfKEY,English,German\r\n"
                           "a,\"one, \"\"two\"\"\nthree\",'it''s'\r\n\r\n"
                           "b,first\nb,second,zweites,ignored\n"
                           "c, spaced ,last");
    auto table = LocalisationData::LoadCsv(csv);
    ASSERT_TRUE(table);
    EXPECT_EQ(table->GetText("a", "English"), "one, \"two\"\nthree");
    EXPECT_EQ(table->GetText("a", "German"), "it's");
    EXPECT_EQ(table->GetText("b", "English"), "second");
    EXPECT_EQ(table->GetText("c", "English"), " spaced ");
    EXPECT_EQ(table->GetText("c", "German"), "last");
    EXPECT_EQ(table->GetText("c", "French"), std::nullopt);
    EXPECT_EQ(table->InternalVerifyState(), std::nullopt);

    std::istringstream spreadsheet("KEY,English,,German,,\na,one,,eins,,\n");
    table = LocalisationData::LoadCsv(spreadsheet);
    EXPECT_EQ(table->GetLanguageNames(), (std::vector<std::string>{"English", "German"}));
    EXPECT_EQ(table->GetText("a", "German"), "eins");

    engine::log::Capture log;
    for (const char* text : {"KEY\na\n", "KEY,,\na,,\n"})
    {
        std::istringstream noLanguage(text);
        EXPECT_FALSE(LocalisationData::LoadCsv(noLanguage));
    }
    EXPECT_FALSE(LocalisationData::LoadCsv(std::filesystem::path("/nowhere.csv")));
    EXPECT_EQ(log.Count(engine::log::Level::Warning), 3);
}

TEST(LocalisationData, WhatIsWrittenReadsBackTheSame)
{
    LocalisationData table;
    const std::string awkward[] = {"'quoted' first", "a,b", "line\nbreak", "carriage\rreturn", "say \"hi\"", "", "'"};
    for (const std::string& text : awkward) table.AddEntry("key " + text).Languages[0] = text;
    auto file = std::filesystem::temp_directory_path() / "table.csv";
    ASSERT_TRUE(table.WriteCsv(file));
    auto read = LocalisationData::LoadCsv(file);
    std::filesystem::remove(file);
    ASSERT_TRUE(read);
    for (const std::string& text : awkward) EXPECT_EQ(read->GetText("key " + text, "English"), text);
    read->ClearEntries();
    EXPECT_EQ(read->GetText("key ", "English"), std::nullopt);
    EXPECT_TRUE(read->GetLanguage("English"));
    EXPECT_FALSE(read->GetLanguage("German"));
}

TEST(LocalisationData, AnEntryStaysWhereItIsWhileOthersAreAdded)
{
    LocalisationData table;
    LocalisationEntry& first = table.AddEntry("first");
    for (int i = 0; i < 1000; ++i) table.AddEntry(std::to_string(i));
    first.Languages[0] = "here";
    EXPECT_EQ(table.GetText("first", "English"), "here");
}

TEST(LocalisationData, MergingReplacesAndAddsLanguagesEverywhere)
{
    LocalisationData ours, theirs;
    ours.AddEntry("a").Languages[0] = "old";
    ours.AddEntry("only here").Languages[0] = "kept";
    theirs.AddLanguage("French", "fr");
    theirs.AddLanguage("English", "en");
    theirs.AddEntry("a").Languages = {"vieux", ""};
    theirs.AddEntry("b").Languages = {"nouveau", std::nullopt};
    ours.Merge(theirs);
    EXPECT_EQ(ours.GetText("a", "English"), "");
    EXPECT_EQ(ours.GetText("a", "French"), "vieux");
    EXPECT_EQ(ours.GetText("only here", "English"), "kept");
    ours.RemoveEntry("a");
    ours.RemoveLanguage("English");
    EXPECT_EQ(ours.GetText("b", "French"), "nouveau");
    EXPECT_EQ(ours.InternalVerifyState(), std::nullopt);
}

TEST(Languages, HebrewRunsFromTheRightAsArabicDoes)
{
    const auto runsFromRight = [](std::string_view name) {
        return Languages::RunsFromRight(Languages::Find(name)->Code);
    };
    EXPECT_TRUE(runsFromRight("Arabic"));
    EXPECT_TRUE(runsFromRight("Hebrew"));
    EXPECT_FALSE(runsFromRight("German"));
}

TEST(Languages, ADeviceAndATableMeanTheSameOne)
{
    for (const auto& [device, name] :
         {std::pair("de_AT", "German"), std::pair("zh_CN", "Chinese(Simplified)"),
          std::pair("zh", "Chinese(Simplified)"), std::pair("zh_HK", "Chinese(Traditional)"),
          std::pair("he_IL", "Hebrew"), std::pair("nb_NO", "Norwegian")})
        EXPECT_EQ(Languages::FindByCode(device)->Name, name) << device;
    EXPECT_FALSE(Languages::FindByCode("tlh"));
}

class GlobalLocalisationTest : public AssetTest
{
protected:
    GlobalLocalisationTest()
    {
        Write("resources/Default/Localisation.csv", "KEY,English,German\nhello,Hello,Hallo\nbye,Bye,Servus\n");
        Write("resources/Localisation.csv",
              "KEY,English,German,French,Arabic\nhello,Hi {0},Hallo {0},,\u0645\u0631\u062d\u0628\u0627\n");
        GlobalLocalisation::Clear();
        engine::locale::Set("de");
        CreateObject("manager").Add<GameManager>();
    }
};

TEST_F(GlobalLocalisationTest, FollowsTheDeviceThenThePlayer)
{
    EXPECT_EQ(GlobalLocalisation::FormatText("hello", {"Ann"}), "Hallo Ann");
    EXPECT_EQ(GlobalLocalisation::GetText("bye"), "Servus");
    EXPECT_EQ(GlobalLocalisation::GetText("bye", "English"), "Bye");
    EXPECT_EQ(GlobalLocalisation::GetText("hello", "French"), "Hi {0}"); // until somebody translates it
    EXPECT_EQ(GlobalLocalisation::GetText("nothing"), std::nullopt);
    EXPECT_EQ(LocalisableText::CreateLocalised("nothing").FormatValue({1}), "nothing");
    EXPECT_EQ(GlobalLocalisation::SupportedLanguages().size(), 3u);

    GlobalLocalisation::SetLanguage("Klingon");
    EXPECT_EQ(GlobalLocalisation::Language(), "German");
    const auto next = [](std::string_view device) { // start of the game
        engine::locale::Set(device);
        GlobalLocalisation::Reload();
        return GlobalLocalisation::Language();
    };
    EXPECT_EQ(next("en"), "English");
    EXPECT_EQ(next("de"), "German");
    GlobalLocalisation::SetLanguage("English");
    GlobalLocalisation::SetLanguage("German");
    EXPECT_EQ(next("en"), "German") << "the player's choice";
}

TEST_F(AssetTest, WhereNobodyTellsTheLanguageOfTheDeviceTheLastOneStays)
{
    Write("resources/Localisation.csv", "KEY,English,German\nhello,Hello,Hallo\n");
    for (const char* key : {"Language", "DefaultLanguage"}) PreferencesFactory::SetText(key, "German");
    EXPECT_EQ(GlobalLocalisation::GetText("hello"), "Hallo");
    EXPECT_EQ(PreferencesFactory::GetText("DefaultLanguage"), "German") << "he hasn't chosen it";
}

TEST_F(GlobalLocalisationTest, APictureKnowsTheLanguageBeforeAnyTextIsAskedFor)
{
    Sprite plain, german;
    const LocalisableSprite picture{.Default = plain, .LocalisedObjects = {{"German", german}}};
    EXPECT_EQ(picture.GetObject(), &german);
}

TEST_F(GlobalLocalisationTest, TextsOnTheScreenChangeWithTheLanguage)
{
    auto& object = CreateObject("title");
    auto& text = object.Add<Text>();
    text.SetText("bye");
    object.Add<LocaliseText>().Modifier = LocaliseText::ModifierType::UpperCase;
    Frames(1);
    EXPECT_EQ(text.text, "SERVUS");
    GlobalLocalisation::SetLanguage("English");
    Frames(1);
    EXPECT_EQ(text.text, "BYE");
    object.SetActive(false); // a page that is not open
    GlobalLocalisation::SetLanguage("German");
    Frames(1);
    object.SetActive(true);
    EXPECT_EQ(text.text, "SERVUS");
}

TEST_F(GlobalLocalisationTest, WhatAppearsDuringAFrameIsDrawnWithItsWords)
{
    Object& page = CreateObject("page");
    page.SetActive(false);
    auto& text = page.Add<Text>();
    text.SetText("bye");
    page.Add<LocaliseText>();
    Frames(1);
    page.SetActive(true);
    EXPECT_EQ(text.text, "Servus");
}

TEST_F(GlobalLocalisationTest, AButtonChangesTheLanguage)
{
    WriteScene("Languages", R"(
        {"name": "Flag", "components": [{"type": "Button"}, {"type": "OnButtonClickSetLanguage", "Language": "English"}]},
        {"name": "Watch", "components": [{"type": "EnableIfLanguage", "Language": "German", "Run": "OnUpdate",
            "ConditionMetGameObject": "/Hallo", "ConditionNotMetGameObject": "/Hello"},
            {"type": "EnableIfMultipleLanguages", "ConditionMetGameObject": "/Flag"}]},
        {"name": "Hallo"}, {"name": "Hello"})");
    LoadScene("Languages");
    auto shown = [] { return std::pair(FindObject("Hallo") != nullptr, FindObject("Hello") != nullptr); };
    EXPECT_EQ(shown(), std::pair(true, false));
    FindObject("Flag")->Get<Button>()->Click();
    Frames(1);
    EXPECT_EQ(shown(), std::pair(false, true));
    EXPECT_EQ(GlobalLocalisation::Language(), "English");
}

TEST_F(GlobalLocalisationTest, AnUnknownSupportedLanguageIsNamedAndLeftOut)
{
    Write("resources/LocalisationConfiguration.asset.json",
          R"({"type": "LocalisationConfiguration", "SupportedLanguages": ["Latin", "English"]})");
    log::Capture log;
    EXPECT_EQ(GlobalLocalisation::SupportedLanguages(), std::vector<std::string>{"English"});
    EXPECT_TRUE(log.Contains("'Latin'"));
    EXPECT_EQ(GlobalLocalisation::Language(), "English"); // the device's German is not offered
}
