// Somebody who taps whatever there is, and presses any key. Other walks each day; SEED repeats one.

#include "core/open_screens.h"
#include "core/state/economy.h"
#include "core/state/settings.h"
#include "economy/currency.h"
#include "engine/core/scene_requests.h"
#include "engine/ui/control.h"
#include "framework/items/world.h"
#include "levels/level_data_manager.h"
#include "play/level/game_play_manager.h"
#include "support/started_level.h"
#include "ui/rewards/purse.h"

#include <random>

namespace
{

class RandomPlayer : public StartedLevel, public testing::WithParamInterface<int>
{
protected:
    int Roll(int below) { return static_cast<int>(dice() % static_cast<unsigned>(below)); }

    static std::string OpenScenes()
    {
        std::string names;
        for (const Scene* scene : scenes::All()) names += scene->name + " ";
        return names;
    }
    static bool CanDrive() { return FindObject("Accelerator") && ui::IsShown(*FindObject("Accelerator")); }
    static bool IsMenu() { return FindObject("/Menu") && ui::ObstacleTo("/Menu/Settings").empty(); }

    void Tap(Object& element)
    {
        const auto point = ui::FreePointOf(element);
        if (!point) return;
        said += " > " + element.Path();
        const int finger = ui::Touch(*point);
        Frames(1 + Roll(4));
        ui::Release(finger);
    }
    void Act()
    {
        static const char* keys[] = {"Escape", "Return", "Space", "Up", "Down", "Left", "G", "X", "C", "M"};
        std::vector<Object*> controls;
        for (Control* control : FindComponents<Control>())
            if (control->IsRunning() && control->IsInteractable() && ui::FreePointOf(control->Owner()))
                controls.push_back(&control->Owner());
        if (controls.empty() || Roll(4) == 0)
        {
            const char* key = keys[Roll(std::size(keys))];
            said += std::string(" > ") + key;
            Press(key);
        }
        else
            Tap(*controls[Roll(static_cast<int>(controls.size()))]);
        Frames(Roll(5) == 0 ? Roll(200) : Roll(25));
    }

    // Wherever he is, Escape leads back. Adverts are closed by their button, and a pause asks what he wants.
    bool ComesBack()
    {
        for (int i = 0; i < 40 && !IsMenu(); ++i)
        {
            for (const char* way : {"CloseAd", "ExitLevel", "YesButton"})
                if (ui::ObstacleTo(way).empty()) Tap(*FindObject(way));
            if (scenes::IsLoaded("Intro")) Press("Return"), Seconds(4); // one press too many leads to the title
            Press("Escape");
            Seconds(1);
        }
        return IsMenu();
    }

    std::mt19937 dice;
    std::string said; // what he did since he was in the menu
};

}

TEST_P(RandomPlayer, AlwaysComesBackAndCanDriveWhereHeHasDrivenOff)
{
    const char *seed = std::getenv("SEED"), *day = std::getenv("SAMPLE_OF_DAY");
    const int number = seed ? std::atoi(seed) : (day ? std::atoi(day) * 10 : 0) + GetParam();
    SCOPED_TRACE("SEED=" + std::to_string(number));
    dice.seed(static_cast<unsigned>(number));
    KRVGameConstants::KRVGDPRPopupShown = true;
    preferences::SetText("FTUE_Intro", "oneTime");
    scenes::Load("Boot");
    ASSERT_TRUE(WaitUntil(&IsMenu));
    PayOut({PriceOptions::COINS, 5000});
    for (int i = 1; i < 40; ++i) LevelOf(ChapterMode::Career, i)->IsUnlocked = true;

    for (int walk = 0; walk < 12; ++walk)
    {
        said = "";
        for (int i = 0; i < 25; ++i)
        {
            Act();
            if (!FindObject("/Intro/Panel/Start") || !ui::ObstacleTo("/Intro/Panel/Start").empty()) continue;
            Press("Return");
            ASSERT_TRUE(WaitUntil([] { return CanDrive() || !OpenScreens::Has(GameScreen::Level); }))
                << OpenScenes() << said;
        }
        ASSERT_TRUE(ComesBack()) << OpenScenes() << said;
        Seconds(2);
        for (Purse* purse : FindComponents<Purse>())
            EXPECT_EQ(purse->coins->Get<Text>()->text, std::to_string(CurrencyOf(PriceOptions::COINS)->Balance()))
                << said;
    }
}
INSTANTIATE_TEST_SUITE_P(Walk, RandomPlayer, testing::Range(0, 3));
