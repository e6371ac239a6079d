// The settings as a player changes them, and what screens make of the language and the device.

#include "core/state/settings.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "framework/game/game_manager.h"
#include "framework/items/player.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"
#include "ui/helpers/screen_adaptation.h"
#include "ui/settings/language_page.h"

namespace
{

// Works the settings dialog through presses on named controls, then reads the global game state,
// the stored name or the menu itself to see what came of them. The constructor opens the dialog,
// so a test body starts inside it. Restart takes the dialog away, and OpenSettings has to be
// called again before the next press. Press uses bare names such as "Save" as well as full paths.
// The language table and the screen sharpness are asked directly, without the dialog.
class SettingsTest : public EngineTest
{
protected:
    SettingsTest() { OpenSettings(); }

    void OpenSettings()
    {
        scenes::Load("Main_Menu_Day");
        Frames(3);
        Press("/Menu/Settings");
    }
    void Press(const std::string& element)
    {
        // A press that fails is reported with the element's name, but the test goes on, so the
        // first failure in a log is usually the one that explains the rest.
        EXPECT_TRUE(ui::Press(element)) << element;
        Seconds(0.3f);
    }
    static std::string Name() { return SelectedOf<Player>()->Variables.GetString("PlayerName")->Value; }
    // Gives the middle of an element as a share of the screen width: 0 is the left edge, 1 the
    // right. A centre at 320 on a screen 1280 wide gives 0.25, so tests need not know the window
    // size.
    static float PlaceOf(const char* element)
    {
        const Box& box = *FindObject(element)->Get<Box>();
        return box.ToScreen(box.Area().Center()).x / static_cast<float>(screen::Width());
    }

    // Members are built before the constructor's body runs, so these services are in place by the
    // time OpenSettings loads the menu.
    ScriptedServices services;
};

}

TEST_F(SettingsTest, EveryOneHoldsAtOnceAndOnTheNextDay)
{
    const std::string pages = "/Settings/Dialog/Content/Pages/";
    EXPECT_FALSE(FindObject(pages + "Driving/Steering/Choice/Tilt")->IsActive()) << "a desktop can't be tilted";
    Restart();
    // A reading from the sensor has to arrive before the dialog opens: without one the Tilt choice
    // stays hidden, as checked above, and could not be pressed.
    input::SendAcceleration({0, -1, 0});
    OpenSettings();
    for (const char* control : {"Driving/Steering/Choice/Tilt", "Driving/Hand/Switch", "Driving/Gears/Switch",
                                "Driving/Brakes/Switch", "Driving/Parking/Switch"})
        Press(pages + control);
    Press("SoundTab");
    Press(pages + "Sound/Master/Switch/Off");
    Press("NameTab");
    Press("PlayerName");
    input::SendText(" Ada"); // begins with a blank
    Frames(2);
    // A name with a leading blank must not be saved: something has to stand in the way of the Save
    // button until the blank is gone.
    EXPECT_FALSE(ui::ObstacleTo("Save").empty());
    // Home puts the caret before the blank and Delete removes it, which leaves "Ada". Press and
    // release get frames of their own, so that neither is lost within a single frame.
    for (const char* key : {"Home", "Delete"})
    {
        input::SendKey(key, true);
        Frames(2);
        input::SendKey(key, false);
        Frames(2);
    }
    Press("Save");
    // The first pass sees the values as they stand right after saving, the second what a restart
    // has read back from storage. The toggle is checked after the restart in both.
    for (int day = 0; day < 2; ++day)
    {
        using namespace KRVGameConstants;
        EXPECT_EQ(CurrentControlType, ControlType::TILTACCELEROMETER);
        EXPECT_EQ(CurrentDrivingType, DrivingType::RIGHTHAND);
        EXPECT_TRUE(IsManualTransmission);
        EXPECT_FALSE(ABSOn);
        EXPECT_FALSE(AutoParkingOn);
        EXPECT_EQ(MasterVolume, -80);
        EXPECT_EQ(Name(), "Ada");
        Restart();
        OpenSettings();
        Press("SoundTab");
        EXPECT_TRUE(FindObject(pages + "Sound/Master/Switch/Off")->Get<Toggle>()->IsOn());
    }
}

TEST_F(SettingsTest, ANameIsShownAsItWasWrittenWhateverItsSigns)
{
    Press("NameTab");
    Press("PlayerName");
    input::SendText("<size=300>Ada<b>");
    Frames(2);
    Press("Save");
    scenes::Load("Main_Menu_Day");
    Seconds(1);
    auto& name = *FindObject("/Menu/PlayerName")->Get<Text>();
    // Parsing with the label's own richText flag gives the letters a player sees. The test
    // therefore holds whether tags are switched off or escaped, and fails if one takes effect.
    EXPECT_EQ(RichText::Parse(name.text, name.richText).letters, U"<size=300>Ada<b>");
}

TEST_F(SettingsTest, ArabicTurnsTheMenuRoundAndEnglishTurnsItBack)
{
    Press("LanguageTab");
    // The order matters: English comes second, so its pass shows that the mirrored layout is
    // undone and not merely that it was never applied.
    for (const auto& [language, isLeft] : {std::pair("Arabic", true), std::pair("English", false)})
    {
        Press(language);
        EXPECT_EQ(GlobalLocalisation::Language(), language);
        EXPECT_EQ(PlaceOf("/Menu/Quit") < 0.5f, isLeft);
        EXPECT_EQ(PlaceOf("LanguageTab") < PlaceOf("SoundTab"), isLeft);
    }
}

TEST_F(SettingsTest, APageMayHaveMoreRowsThanFit)
{
    Object& page = *FindObject("DrivingTab")->Parent()->Parent()->Find("Pages/Driving");
    Seconds(1);
    const Object& parking = *page.Find("Parking/Switch");
    // An empty answer means that nothing covers the control. This is the state before the page
    // overflows, against which the later checks are measured.
    EXPECT_EQ(ui::ObstacleTo(parking.Path()), "");
    for (const char* name : {"Seventh", "Eighth"}) Instantiate(*page.Find("Parking"), &page).name = name;
    Frames(2);
    const std::string last = page.Find("Eighth/Switch")->Path();
    EXPECT_NE(ui::ObstacleTo(last), "");
    // The wheel acts on what lies under the pointer, so the mouse is first put on the middle of
    // the page.
    input::SendMouse(page.Get<Box>()->ToScreen(page.Get<Box>()->Area().Center()));
    input::SendWheel({0, -5});
    Seconds(1);
    EXPECT_EQ(ui::ObstacleTo(last), "");
}

TEST(LanguageFixTest, KnowsTheLanguagesThatTheSystemNamesInItsOwnWay)
{
    // "fil_PH" also begins with "fi", so a comparison of two letters would take Filipino for
    // Finnish. A locale outside the table, such as "de_DE", gives an empty string.
    for (const auto& [locale, language] :
         {std::pair("ms_MY", "Malay"), std::pair("fi_FI", "Finnish"), std::pair("fil_PH", "Filipino"),
          std::pair("kk_KZ", "Kazakh"), std::pair("de_DE", "")})
        EXPECT_EQ(LanguageFix::LanguageOf(locale), language);
}

TEST_F(SettingsTest, OnlyWeakDevicesDrawTheWorldWithFewerPixels)
{
    const auto& manager = CreateObject("Screen").Add<ScreenResManager>();
    // The part falls as the screen gets wider: in tier 1 a width of 1280 gives 0.7 (896 of 1280),
    // and 2400 gives 0.4 (960 of 2400). Tier 2 keeps the full 1 even at 2400.
    const struct
    {
        int tier, width;
        float part;
    } cases[] = {{0, 1280, 0.6f}, {0, 1920, 0.5f}, {1, 1280, 0.7f}, {1, 2400, 0.4f}, {2, 2400, 1}};
    for (const auto& c : cases)
        EXPECT_FLOAT_EQ(manager.SharpnessFor(c.tier, c.width), c.part) << c.tier << " " << c.width;
}
