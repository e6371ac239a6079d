// One player plays the whole career with keys and buttons, from the first start to the driving licence, twelve
// lessons an evening. Two lessons are too hard for him at first: he is led past them, and comes back. The diary tells
// all that is shown between the lessons, for those who change a screen, a prize or a price. Only when asked for:
// tools/levels/play_career.

#include "core/once.h"
#include "core/state/city_level.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/experience/experience.h"
#include "engine/app/app.h"
#include "engine/core/text.h"
#include "engine/net/http.h"
#include "engine/render/renderer.h"
#include "engine/storage/files.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "engine/ui/text/rich_text.h"
#include "framework/game/game_manager.h"
#include "framework/items/world.h"
#include "garage/car_deal.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "support/first_street.h"
#include "support/lesson_driver.h"
#include "support/started_level.h"

#include <set>

namespace
{

constexpr const char* Start = "/Intro/Panel/Start";
constexpr const char* NextLesson = "/Result/Next";
constexpr const char* AfterLoss = "/Result/Skip"; // the same
constexpr const char* Again = "/Result/Retry";
constexpr const char* Licence = "/Licence/Page/Continue";

struct Habit
{
    const char* button;
    enum { Always, EachEvening, Once } often = Always;
};
// What is pressed once a page has been read: the first of these that stands there.
constexpr Habit habits[] = {
    // What lies over the page goes first.
    {"CloseAd"},
    {"/Title/Anywhere"},
    {"OkButton"},
    {"YesButton"},
    {"LetsPlay"},
    {"/Promotion/Passengers/Window/Buttons/Later"},
    {"/Promotion/Blueprints/Window/Buttons/Later"},
    {"/Result/RateUs/Window/Buttons/Later"},
    {"/Dialogs/CarUpsellCanvas(Clone)/Dialog/Content/Cards/Third/Buy", Habit::EachEvening},
    {"/Dialogs/CarUpsellCanvas(Clone)/Dialog/Content/Cards/Close"},
    {"/Dialogs/CarUpsellCanvas(Clone)/Dialog/Content/Reveal/Drive"},
    {"/Experience/New/Level/Continue"},
    {"/Experience/New/Car/Buttons/Continue"},
    {"/Experience/New/Chapter/Buttons/Continue"},
    {Licence},
    {"/Crates/Opened/Free/Buttons/Continue"},
    {"/Crates/Opened/Vip/Buttons/Continue"},
    {"/Rewards/GiftOpened/Buttons/Continue"},
    {"/Rewards/FreeOpened/Buttons/Continue"},
    {"/Rewards/VipOpened/Buttons/Continue"},
    {"/Revive/Dialog/Content/GiveUp"},
    {Start},
    // Takes what is free.
    {"/Crates/Shown/Free/Open"},
    {"/Crates/Shown/Vip/Open"},
    {"/Rewards/Free/Open"},
    {"/Rewards/Vip/Open"},
    {"/Rewards/Gift/Boxes/Green"},
    {"/Result/Panel/Won/Next/Gift/Waiting/Open"},
    // On.
    {"/Rewards/Back"},
    {"/Garage/Back"},
    {"/Store/Back"},
    {NextLesson},
    {"/Result/Continue"},
    {AfterLoss},
    {Again},
    // Looks around in the menu.
    {"/Menu/Rewards", Habit::EachEvening},
    {"/Menu/Garage", Habit::EachEvening},
    {"/Menu/Tabs/Shop", Habit::Once},
    {"/Menu/Tabs/Challenge", Habit::Once},
    {"/Menu/Tabs/FreeDrive", Habit::Once},
    // Still on the road: the car is stuck, and the lesson begins anew.
    {"/PauseWindow/Dialog/Content/Message/Restart"},
    {"Pause"},
};

class WholeCareer : public StartedLevel
{
protected:
    // ---- What is pressed

    static bool IsThere(const std::string& button) { return FindObject(button) && ui::ObstacleTo(button).empty(); }

    // Of the menu: the newest lesson, or the difficulty that it belongs to.
    static std::string NewestLesson()
    {
        const framework::Level* newest = nullptr;
        for (const auto& lesson : framework::GameManager::Instance()->Worlds->GetItem(1)->Levels->Items)
            if (lesson->IsUnlocked) newest = lesson.get();
        const std::string lesson = fmt::format("/Menu/Levels/Content/Level_{}", newest->Number);
        if (IsThere(lesson)) return lesson;
        const std::string name = text::ToLower(EnumName(dynamic_cast<const CampusLevel&>(*newest).Difficulty));
        return "/Career/Difficulties/" + text::ToUpper(name.substr(0, 1)) + name.substr(1);
    }

    // Empty where there is nothing. After a loss the next lesson opens in time, but the licence wants all of them.
    std::string Choose(bool presses)
    {
        const int patience = tooHard.contains(KRVGameConstants::LastPlayedLevelNo) ? 2 : 12;
        for (const Habit& habit : habits)
            if (IsThere(habit.button) && (habit.often == Habit::Always || !done.contains(&habit)))
            {
                if (presses) done.insert(&habit);
                const bool triesAgain = habit.button == AfterLoss && losses < patience && IsThere(Again);
                return triesAgain ? Again : habit.button;
            }
        if (!FindObject("/Menu")) return "";
        const std::string lesson = NewestLesson(), career = "/Menu/Tabs/Career";
        return IsThere(lesson) ? lesson : IsThere(career) ? career : "";
    }

    // ---- The diary

    std::string Clock() const { return fmt::format("{:4}:{:02}", int(played) / 60, int(played) % 60); }

    // What is to be read here, and wasn't on the page before.
    std::string NewTexts()
    {
        std::string said;
        std::set<std::string> now;
        for (const Text* text : FindComponents<Text>())
        {
            if (!text->IsEnabled() || !ui::IsShown(text->Owner())) continue;
            const std::string words = text::Encode(RichText::Parse(text->text, text->richText).letters);
            const std::string place = text->Owner().Path() + words;
            if (!words.empty() && now.insert(place).second && !page.contains(place)) said += words + " | ";
        }
        page = std::move(now);
        return said;
    }

    // One for each button that is pressed for the first time.
    void TakePicture(const std::string& button)
    {
        const bool isNew = pictures.insert(button.substr(0, button.find("Level_"))).second;
        if (!isNew || !render::OpenOffscreen(1280, 720)) return;
        Wait(FrameTime);
        const std::string name = fmt::format("{:03}.png", pictures.size());
        render::SaveShot(folder / name);
        render::Close();
        diary << "         " << name << "\n";
    }

    void NoteWhatHeOwns()
    {
        const auto cars = CarDynamicData::Ids();
        const auto isOwn = [](const std::string& car) { return CarDeal(*CarDynamicData::Find(car)).isOwn; };
        diary << fmt::format("{} owns {} coins, {} keys, {} blueprints, {} stars, experience {:.1f}, {} cars\n",
                             Clock(), CurrencyOf(PriceOptions::COINS)->Balance(),
                             CurrencyOf(PriceOptions::KEYS)->Balance(), CurrencyOf(PriceOptions::BLUEPRINTS)->Balance(),
                             KRVGameConstants::CollectedStars.Get(), experience::Now() + 1,
                             std::ranges::count_if(cars, isOwn));
    }

    // ---- What is done

    void Wait(float seconds)
    {
        for (; seconds > 0; seconds -= FrameTime) Frames(1), played += FrameTime;
    }

    void Drive()
    {
        for (int i = 0; i < 500 && !IsThere("/HUD/Controls/LeftHand/Accelerator"); ++i) Wait(FrameTime);
        for (const char* key : {"G", "X"}) Press(key); // belt, engine
        const double from = played;
        const int coins = CurrencyOf(PriceOptions::COINS)->Balance();
        std::string way;
        const auto hard = tooHard.find(KRVGameConstants::LastPlayedLevelNo);
        if (const bool fails = hard != tooHard.end() && hard->second-- > 0; fails || isQuick)
        {
            app::SetDevelopmentEditor(true);
            Press(fails ? "Left Alt" : "Left Shift"), Wait(2); // developers lose and win so
            app::SetDevelopmentEditor(isQuick);
        }
        else if (scenes::IsLoaded("Suburb"))
            for (FirstStreetDriver driver; driver.Drive();) Wait(FrameTime);
        else
        {
            constexpr float Longest = 300; // seconds
            LessonDriver driver;
            for (; played < from + Longest && driver.Drive(); Wait(FrameTime))
                if (framework::DialogManager::Count() > 0) Press("Return"); // the toll
            way = driver.Tell();
        }
        Wait(0.1f);
        const auto& result = KRVGameConstants::driveResult;
        const bool isPerfect = result.Level_win_lose && result.currentStarCount == 3;
        losses = result.Level_win_lose ? 0 : losses + 1;
        diary << fmt::format("\n{} LESSON {} {} in {:.0f} s: {} stars, {} coins. {}\n", Clock(),
                             KRVGameConstants::LastPlayedLevelNo.Get(), result.Level_win_lose ? "won" : "LOST",
                             played - from, result.Level_win_lose ? result.currentStarCount : 0,
                             CurrencyOf(PriceOptions::COINS)->Balance() - coins, isPerfect ? "" : way);
        NoteWhatHeOwns();
    }

    // From where another player stopped.
    void GoOnFrom(const char* data)
    {
        runtime.reset();
        preferences::Close();
        std::filesystem::remove_all(files::DataFolder());
        std::filesystem::copy(data, files::DataFolder(), std::filesystem::copy_options::recursive);
        preferences::Open(files::DataFolder() / "preferences.db");
        runtime.emplace();
        if (long seconds; std::ifstream(files::DataFolder() / DateFile) >> seconds)
            date = std::chrono::system_clock::time_point(std::chrono::seconds(seconds));
    }

    void BeginEvening()
    {
        preferences::Save();
        const auto saved = folder / fmt::format("evening_{}", ++evening);
        std::filesystem::remove_all(saved);
        std::filesystem::copy(files::DataFolder(), saved, std::filesystem::copy_options::recursive);
        diary << fmt::format("\n======== Evening {}\n", evening);
        std::erase_if(done, [](const Habit* habit) { return habit->often == Habit::EachEvening; });
        lessons = 0;
        if (evening > 1) date = time::Date() + std::chrono::hours(23);
        std::ofstream(saved / DateFile)
            << std::chrono::duration_cast<std::chrono::seconds>(date.time_since_epoch()).count();
        Restart();
        time::SetManual(true);
        time::SetDate(date);
        scenes::Load("Boot");
    }

    static constexpr const char* DateFile = "date";
    const std::filesystem::path folder = std::getenv("DIARY") ? std::getenv("DIARY") : "";
    std::ofstream diary;
    const bool isQuick = std::getenv("QUICK");
    double played = 0; // seconds
    int evening = 0, lessons = 0;
    int losses = 0;                                            // in a row
    std::map<int, int> tooHard{{12, 2}, {71, 2}};              // lessons, and how often he will fail them
    std::chrono::system_clock::time_point date = time::Date(); // on which the evening begins
    std::set<const Habit*> done;                               // but for what is always done
    std::set<std::string> page, pictures;                      // the texts of the last page; the buttons that have one
};

}

TEST_F(WholeCareer, LeadsToTheDrivingLicence)
{
    if (folder.empty()) GTEST_SKIP();
    diary.open(folder / "diary.txt");
    constexpr int LessonsOfAnEvening = 12, MostPages = 30; // between two lessons
    constexpr float Reading = 4, Longest = 30;             // seconds
    net::SetOnline(true);
    app::SetDevelopmentEditor(isQuick);
    if (const char* from = std::getenv("FROM")) GoOnFrom(from);
    BeginEvening();
    for (int pages = 0; !WasOnce("driving_licence") || IsThere(Licence);)
    {
        const double from = played;
        while (Choose(false).empty() && played < from + Longest) Wait(FrameTime);
        const double waited = played - from;
        std::string button;
        do Wait(Reading); // more may come over it, such as an advert that can't be closed at once
        while ((button = Choose(true)).empty() && played < from + Longest);
        diary << fmt::format("{} {:.1f} s {}: {}-> {}\n", Clock(), waited, scenes::All().back()->name, NewTexts(),
                             button)
              << std::flush;
        TakePicture(button);
        ASSERT_FALSE(button.empty()) << "he doesn't know how to go on";
        ASSERT_LT(++pages, MostPages) << "he doesn't find the way to the next lesson";
        if (button == NextLesson && lessons >= LessonsOfAnEvening)
        {
            BeginEvening();
            continue;
        }
        ui::Press(button);
        Wait(0.1f);
        if (button != Start) continue;
        Drive();
        pages = 0;
        ++lessons;
    }
}
