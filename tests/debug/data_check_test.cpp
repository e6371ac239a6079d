// What authors mistype is told with its place, and with what they probably meant.

#include "debug/data_check.h"
#include "support/engine_test.h"

class DataCheckTest : public AssetTest
{
};

TEST_F(DataCheckTest, TextsAreReadAsStrictlyAsScenes)
{
    Write("resources/Localisation.csv", "KEY,English,Germn,French\n"
                                        "Road.Stop,Stop!,Halt!,Stop !\n"
                                        "Road.Comma,\"Slow, please\",Langsam, bitte,Doucement\n"
                                        "Road.Lost,{0} coins,{1} weg,{0} pièces\n"
                                        "Road.Late,Late,Spät\n"
                                        "Road.Open,\"Wait here,Warte hier,Attends\n"
                                        "Road.Swallowed,Go,Los,Allez\n"
                                        "Road.Next,\"Left, then right\",Links,Gauche\n");
    WriteScene("Street", R"({"components": [{"type": "Canvas"}], "children": [
                              {"components": [{"type": "Text", "text": "Road.Stpo"}]},
                              {"components": [{"type": "Text", "text": "Road.Stop"}]}]})");
    Write("../src/street.cpp", "Say(\"Road.Stop\");\nSay(\"Road.Sotp\");\nSay(\"Road.\" + name);\n");

    const auto mistakes = FindMistakes();
    for (const char* expected : {"there is no language \"Germn\"; did you mean \"German\"?",
                                 "line 3: Road.Comma has 4 texts for 3 languages: one with a comma needs quotes",
                                 "the text Road.Lost: Germn has other placeholders than English: \"{1} weg\"",
                                 "the text Road.Late is missing in French: players read it in English",
                                 "line 6: Road.Open: a text goes on behind its closing quote",
                                 "Street.scene.json: there is no text \"Road.Stpo\"; did you mean \"Road.Stop\"?",
                                 "street.cpp:2: there is no text \"Road.Sotp\"; did you mean \"Road.Stop\"?"})
        EXPECT_TRUE(std::ranges::any_of(mistakes, [&](const std::string& told) { return told.ends_with(expected); }))
            << expected;
    EXPECT_EQ(mistakes.size(), 7u) << testing::PrintToString(mistakes);
}
