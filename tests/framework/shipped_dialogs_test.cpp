// The dialogs that the game ships, answered as a player would.

#include "engine/app/app.h"
#include "engine/app/locale.h"
#include "engine/app/screen.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "framework/components/dummy_game_loop.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/dialogs/game_feedback.h"
#include "framework/dialogs/game_over.h"
#include "framework/dialogs/pause_window.h"
#include "framework/dialogs/settings.h"
#include "framework/game/enable_based_upon_plays.h"
#include "framework/items/level_manager.h"
#include "framework/preferences/preferences_factory.h"
#include "support/engine_test.h"
#include "support/killed_after_payment.h"
#include "support/scripted_services.h"
#include "support/texts.h"

using namespace framework;

namespace
{

class ShippedDialogs : public EngineTest
{
protected:
    ShippedDialogs()
    {
        engine::screen::SetSize(1280, 720);
        engine::locale::Set("English");
        GlobalLocalisation::Clear();
        Add("GameManager");
        engine::CreateObject("Dialogs").Add<DialogManager>();
    }

    static engine::Object& Add(const std::string& resource)
    {
        return engine::Instantiate(*engine::resources::Load<engine::Object>(resource));
    }
    void Press(const std::string& element)
    {
        Frames(1); // it is laid out
        EXPECT_TRUE(engine::ui::Press(element)) << engine::ui::ObstacleTo(element);
        Frames(2);
    }
    static GameManager& Game() { return *GameManager::Instance(); }
    LevelManager& StartLevel(int number)
    {
        Game().Levels->SetSelected(number);
        LevelManager& run = engine::CreateObject("Run").Add<LevelManager>();
        run.StartLevel();
        return run;
    }
    template <class T>
    static T* On(std::string_view object)
    {
        engine::Object* found = engine::FindObject(object);
        return found ? found->Get<T>() : nullptr;
    }
    static std::string Read(std::string_view object)
    {
        auto* text = On<engine::Text>(object);
        return text ? text->text : "-";
    }

    ScriptedServices services;
};

}

TEST_F(ShippedDialogs, EscapeChoosesTheFirstOfSeveralTexts)
{
    DialogManager::Show("VehiclePopUp", {.TitleKey = "NoInternetPopup.Title",
                                         .Buttons = DialogButtonsType::Text,
                                         .ButtonText = {{true, "GarageWelcome.Later"}, {true, "Button.Yes"}}});
    Seconds(0.5f);
    engine::input::SendKey("Escape", true);
    Frames(2);
    engine::input::SendKey("Escape", false);
    Frames(3);
    EXPECT_EQ(DialogManager::Count(), 0);
}

TEST_F(ShippedDialogs, OpenWithoutComplaintAndCloseWithOk)
{
    engine::log::Capture log;
    for (const char* name : {"GeneralMessage", "NoInternetPopup", "DownloadErrorPopup", "GameFeedbackDialog"})
    {
        DialogManager::Show(name, {.TitleKey = "NoInternetPopup.Title", .TextKey = "NoInternetPopup.Message"});
        Frames(1);
        EXPECT_TRUE(engine::ui::Shows("No internet connection")) << name;
        EXPECT_TRUE(engine::ui::Shows("Please check your connection")) << name;
        Press("OkButton");
        EXPECT_EQ(DialogManager::Count(), 0) << name;
    }
    for (auto& line : log.Lines()) EXPECT_LT(line.level, engine::log::Level::Warning) << line.text;
}

TEST_F(ShippedDialogs, AskForARating)
{
    Game().PlayMarketUrl = "https://store.example/game";
    Game().TimesPlayedForRatingPrompt = 9;
    GameFeedback::GameFeedbackAssumeTheyLikeOptional();
    const size_t pages = engine::app::OpenedWebPages().size();
    Press("LaterButton");
    EXPECT_EQ(Game().TimesPlayedForRatingPrompt, 0); // counts up to the next question
    EXPECT_TRUE(GameFeedback::HasAskedToRate);
    EXPECT_FALSE(GameFeedback::HasRated);

    GameFeedback::GameFeedbackUnsureIfTheyLike();
    Frames(1);
    EXPECT_FALSE(engine::ui::Shows("Later")); // belongs to the other question
    Press("NoButton");
    EXPECT_TRUE(Says("GameFeedback.Unsure.No"));
    Press("OkButton");
    EXPECT_EQ(engine::app::OpenedWebPages().size(), pages);

    GameFeedback::GameFeedbackUnsureIfTheyLike();
    Press("YesButton");
    ASSERT_EQ(engine::app::OpenedWebPages().size(), pages + 1);
    EXPECT_EQ(engine::app::OpenedWebPages().back(), Game().PlayMarketUrl);
    EXPECT_TRUE(GameFeedback::HasRated);
}

TEST_F(ShippedDialogs, SettingsKeepWhatIsConfirmed)
{
    Add("Dialog/Settings");
    Game().SetBackGroundAudioVolume(0.5f);
    Game().SetEffectAudioVolume(0.5f);
    for (const bool isKept : {false, true})
    {
        Settings::Instance()->Show();
        Press("SoundTab");
        On<engine::Slider>("MusicSlider")->SetValue(0.25f);
        On<engine::Slider>("SfxSlider")->SetValue(0.75f);
        EXPECT_EQ(Game().BackGroundAudioVolume(), 0.25f);                                // one hears it while it moves
        isKept ? Press("OkButton") : Settings::Instance()->DialogInstance->DoneCancel(); // by a dialog that offers it
        EXPECT_EQ(Game().BackGroundAudioVolume(), isKept ? 0.25f : 0.5f);
        EXPECT_EQ(Game().EffectAudioVolume(), isKept ? 0.75f : 0.5f);
        // Stored at once, should the game never come to its proper end.
        EXPECT_EQ(PreferencesFactory::GetFloat("BackGroundAudioVolume"), isKept ? 0.25f : 0.5f);
        EXPECT_EQ(PreferencesFactory::GetFloat("EffectAudioVolume"), isKept ? 0.75f : 0.5f);
    }

    Settings::Instance()->Show();
    Press("LanguageTab");
    Press("German");
    EXPECT_TRUE(engine::ui::Shows("Einstellungen"));
    Press("OkButton");
    EXPECT_EQ(GlobalLocalisation::Language(), "German");
}

TEST_F(ShippedDialogs, PauseALevel)
{
    Add("Dialog/PauseWindow");
    Add("Dialog/Settings");
    LevelManager& run = StartLevel(1);
    run.PauseLevel();
    EXPECT_EQ(engine::time::Scale(), 0);
    Press("Options");
    Press("OkButton");
    Press("Resume");
    EXPECT_EQ(engine::time::Scale(), 1);
    EXPECT_TRUE(run.IsLevelRunning());
    EXPECT_EQ(DialogManager::Count(), 0);
    EXPECT_EQ(services.analytics.Last("tap_screen_button").Text("button_name"), "resume");

    run.PauseLevel();
    PauseWindow::Instance()->ExitLevelScene = "InterfaceGallery";
    Press("ExitLevel");
    EXPECT_EQ(services.analytics.Last("tap_screen_button").Text("button_name"), "level_select");
    EXPECT_TRUE(engine::scenes::IsLoaded("InterfaceGallery"));
    EXPECT_EQ(engine::time::Scale(), 1);

    Add("Dialog/PauseWindow"); // in the new scene
    StartLevel(1).PauseLevel();
    Press("Restart");
    EXPECT_FALSE(LevelManager::IsActive());
    EXPECT_TRUE(engine::scenes::IsLoaded("InterfaceGallery"));
}

TEST_F(ShippedDialogs, SumUpALevel)
{
    using enum GameOver::CopyType;
    struct
    {
        bool isWon;
        GameOver::CopyType coins;
        int paid;
        int score;
        std::string said;
    } cases[] = {{true, OnWin, 40, 7, "7 points\n" + Said("GameOver.NewHighScore")},
                 {false, OnWin, 0, 7, "7 points"},
                 {false, Always, 40, 3, "3 points"},
                 {true, None, 0, 8, "8 points\n" + Said("GameOver.NewHighScore")}};
    for (const auto& c : cases)
    {
        engine::Ref<engine::Object> dialog = Add("Dialog/GameOver");
        GameOver& summary = *GameOver::Instance();
        summary.UpdatePlayerCoins = c.coins;
        summary.PauseWhenShown = true;
        summary.TimeScale = 0;
        LevelManager& run = StartLevel(2);
        Level& level = *LevelManager::Level();
        level.SetStarsWon(1);
        run.StartLevel();
        level.SetStarsWon(3);
        level.SetCoins(40);
        level.SetScore(c.score);
        run.SecondsRunning = 3600 + 2 * 60 + 5;
        const int before = Game().GetPlayer()->Coins();

        run.GameOver(c.isWon);
        Frames(1);
        EXPECT_TRUE(Says(c.isWon ? "GameOver.Won" : "GameOver.Lost"));
        EXPECT_EQ(Game().GetPlayer()->Coins() - before, c.paid);
        EXPECT_EQ(Read("TimeResult"), "02.05"); // no hours
        EXPECT_EQ(Read("CoinsResult"), "40");
        EXPECT_EQ(Read("ScoreResult"), c.said);
        EXPECT_EQ(Read("TargetCoins"), "-"); // no level is sold for coins
        EXPECT_EQ(summary.GetNewStarsWon(), 2);
        EXPECT_TRUE(dialog->Find("Dialog/Content/Stars/Star2/Won")->IsActive());
        EXPECT_FALSE(dialog->Find("Dialog/Content/Stars/Star3/Won")->IsActive());
        EXPECT_EQ(engine::time::Scale(), 0);
        EXPECT_EQ(services.analytics.Last("GameOver").Text("level"), "2");

        GameOver::Instance()->DialogInstance->Done();
        engine::Destroy(&run.Owner());
        Frames(1);
        EXPECT_FALSE(dialog);
        EXPECT_EQ(engine::time::Scale(), 1);
    }
    EXPECT_TRUE(Game().Levels->GetItem(3)->IsUnlocked); // by the win

    // Its coins are not paid again by a start at the wrong moment.
    Add("Dialog/GameOver");
    GameOver::Instance()->UpdatePlayerCoins = Always;
    StartLevel(4).StartLevel();
    LevelManager::Level()->SetCoins(40);
    LevelManager::Level()->SetStarsWon(7);
    const int before = coinWallet.GetCoinBalance();
    KilledAfterPayment killed;
    GameOver::Instance()->Show(true);
    EXPECT_EQ(coinWallet.GetCoinBalance(), before + 40);
    EXPECT_EQ(PreferencesFactory::GetInt("P0.L4.SW"), 7);
    killed.Restart();
    EXPECT_EQ(coinWallet.GetCoinBalance(), PreferencesFactory::Has("P0.L4.SW") ? before + 40 : before);
}

TEST_F(ShippedDialogs, ASummarySlowsTheGameForAsLongAsItsAuthorWants)
{
    using enum GameOver::ResetTimeScaleType;
    for (const auto until : {Close, OnDestroy, None})
    {
        Add("Dialog/GameOver");
        GameOver& summary = *GameOver::Instance();
        summary.PauseWhenShown = true;
        summary.TimeScale = 0.5f;
        summary.ResetTimeScale = until;
        LevelManager& run = StartLevel(2);
        summary.Show(true);
        EXPECT_EQ(engine::time::Scale(), 0.5f);
        summary.DialogInstance->Done();
        Frames(1);
        EXPECT_EQ(engine::time::Scale(), until == None ? 0.5f : 1);
        engine::Destroy(&run.Owner());
        Frames(1);
        EXPECT_EQ(engine::time::Scale(), 1);
    }
}

TEST_F(ShippedDialogs, PlaysDecideWhatIsShown)
{
    engine::Object& from = engine::CreateObject("From");
    engine::Object& every = engine::CreateObject("Every");
    auto& number = engine::CreateObject("A").Add<EnableBasedUponNumberOfLevelsPlayed>();
    number.Run = RunOnState::RunType::OnUpdate;
    number.NumberOfLevels = 2;
    number.ConditionMetGameObject = from;
    auto& modulus = engine::CreateObject("B").Add<EnableBasedUponModulusOfLevelsPlayed>();
    modulus.Run = RunOnState::RunType::OnUpdate;
    modulus.Modulus = 3;
    modulus.ConditionMetGameObject = every;
    std::string shown;
    for (Game().TimesLevelsPlayed = 0; Game().TimesLevelsPlayed < 5; ++Game().TimesLevelsPlayed)
    {
        Frames(1);
        shown += std::string(from.IsActive() ? "f" : "-") + (every.IsActive() ? "e " : "- ");
    }
    EXPECT_EQ(shown, "-e -- f- fe f- ");
    modulus.Modulus = 0;
    Frames(1);
    EXPECT_FALSE(every.IsActive());
}

// Through the scene, as a player goes: the prize is due after five seconds.
TEST_F(ShippedDialogs, AreWiredInTheirGallery)
{
    engine::log::Capture log;
    engine::Destroy(&Game().Owner());
    engine::scenes::Load("DialogGallery");
    Frames(3);
    for (const char* button : {"Message", "NoInternet", "DownloadError", "Rate"})
    {
        Press(button);
        Press("OkButton");
    }
    Press("PauseLevel");
    Press("ExitLevel");
    Press("Lose");
    Press("Continue");
    engine::time::SetDate(engine::time::Date() + std::chrono::seconds(6));
    Seconds(1.1f);
    Press("Gift");
    Press("OkButton");
    EXPECT_GE(Game().GetPlayer()->Coins(), 10);
    for (auto& line : log.Lines()) EXPECT_LT(line.level, engine::log::Level::Warning) << line.text;
}

TEST_F(ShippedDialogs, DevelopersEndALevelFromTheCornerOfTheirChoice)
{
    for (const std::string_view corner : {"TopRight", "TopLeft", "BottomRight", "BottomLeft"})
    {
        engine::Object& tool = engine::Instantiate(
            *engine::resources::Load<engine::Object>("Debug/DummyGameLoop"), nullptr, [&](engine::Object& made) {
                made.Get<DummyGameLoop>()->Placement = *engine::ParseEnum<DummyGameLoop::PlacementType>(corner);
            });
        LevelManager& run = StartLevel(1);
        Frames(1);
        for (const char* button : {"Win", "Lose"})
        {
            const auto place = engine::ui::FreePointOf(*engine::FindObject(button));
            ASSERT_TRUE(place) << corner;
            EXPECT_EQ(place->x < 640, corner.ends_with("Left")) << corner;
            EXPECT_EQ(place->y < 360, corner.starts_with("Bottom")) << corner;
        }
        Press("Lose");
        EXPECT_TRUE(run.IsLevelFinished);
        for (engine::Object* gone : {&tool, &run.Owner()}) engine::Destroy(gone);
        Frames(1);
    }
}
