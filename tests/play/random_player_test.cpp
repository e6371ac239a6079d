// Somebody who taps whatever there is, presses any key, wipes, and pulls at the window. Days pass, the net comes and goes, and
// on a drive he is put where something happens. Whatever the purse gets or gives off the road has to be shown, and nothing else
// that he owns may go. Other walks each day; SEED repeats one, WALKS=100 makes it long.

#include "city/road_graph.h"
#include "core/open_screens.h"
#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/settings.h"
#include "economy/crates/crate_prizes.h"
#include "economy/currency.h"
#include "economy/scratch/scratch_cards.h"
#include "engine/app/screen.h"
#include "engine/core/scene_requests.h"
#include "engine/net/http.h"
#include "engine/physics/collider.h"
#include "engine/storage/files.h"
#include "engine/ui/box.h"
#include "engine/ui/control.h"
#include "engine/ui/key_binding.h"
#include "engine/ui/scratch_cover.h"
#include "engine/ui/text.h"
#include "framework/items/world.h"
#include "freedrive/pass/free_drive_gameplay_interval_manager.h"
#include "freedrive/places/free_drive_point_manager.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/campus_difficulty_button.h"
#include "levels/level_data_manager.h"
#include "play/hud/ui_manager.h"
#include "play/level/game_play_manager.h"
#include "play/results/interim_displays.h"
#include "play/results/interim_screen.h"
#include "play/results/race_result_panel.h"
#include "rules/goals/main_parker.h"
#include "support/sample.h"
#include "support/started_level.h"
#include "ui/rewards/purse.h"
#include "vehicle/driving/vehicle_control.h"

#include <random>
#include <regex>
#include <set>

namespace
{

constexpr const char* DriveOff = "/Intro/Panel/Start";

void Win() { UIManager::Instance()->WinLevel(); }
void Lose() { UIManager::Instance()->LoseLevel(); }

struct Beginning
{
    const char* name;
    std::vector<const char*> taps; // from the menu
    void (*then)() = [] {};
};
const Beginning beginnings[] = {
    {"Menu", {}},
    {"Settings", {"/Menu/Settings"}},
    {"Gifts", {"/Menu/Rewards"}},
    {"Store", {"/Menu/Tabs/Shop"}},
    {"Garage", {"/Menu/Garage"}},
    {"FreeDrive", {"/Menu/Tabs/FreeDrive", "/FreeDrive/Open/Pass/Ready/Drive", "Night", DriveOff}},
    {"Race", {"/Menu/Tabs/Challenge", "/Challenge/Ladder/Race/Play"}},
    {"Pause", {"/Menu/Tabs/Career", "DriveOn", DriveOff, "/HUD/Controls/Pause"}},
    {"Won", {"/Menu/Tabs/Career", "DriveOn", DriveOff}, &Win},
    {"Lost", {"/Menu/Tabs/Career", "DriveOn", DriveOff}, &Lose},
    {"Older", {}},
};
std::ostream& operator<<(std::ostream& out, const Beginning& beginning) { return out << beginning.name; }

int NumberFrom(const char* variable, int otherwise)
{
    const char* value = std::getenv(variable);
    return value ? std::atoi(value) : otherwise;
}

std::vector<int> NumbersIn(const std::string& text)
{
    std::vector<int> numbers;
    static const std::regex markup("<[^>]*>"), digits("[0-9]{1,9}");
    const std::string plain = std::regex_replace(text, markup, " ");
    for (std::sregex_iterator found(plain.begin(), plain.end(), digits), none; found != none; ++found)
        numbers.push_back(std::stoi(found->str()));
    return numbers;
}

// "+60 while driving", and below it "−20 paid": 40.
int SumOf(const std::string& text)
{
    int sum = 0;
    static const std::regex change("(\\+|−)([0-9]+)");
    for (std::sregex_iterator found(text.begin(), text.end(), change), none; found != none; ++found)
        sum += std::stoi((*found)[2]) * ((*found)[1] == "+" ? 1 : -1);
    return sum;
}

class RandomPlayer : public StartedLevel, public testing::WithParamInterface<Beginning>
{
protected:
    void TearDown() override { std::printf("%d taps and keys\n", pressed); }
    int Roll(int below) { return static_cast<int>(dice() % static_cast<unsigned>(below)); }

    // ---- What the purse gets, and what the player is told of it

    struct Change
    {
        const Currency* currency;
        int amount;
    };
    static std::set<int> NumbersShown()
    {
        std::set<int> shown;
        for (const Text* text : FindComponents<Text>())
            if (const auto numbers = NumbersIn(text->text); !numbers.empty() && ui::IsShown(text->Owner()))
                shown.insert(numbers.begin(), numbers.end());
        return shown;
    }
    void Frames(int count) override // those of all waits, too: a scene comes when its files have been read
    {
        for (int i = 0; i < count; ++i)
        {
            StartedLevel::Frames(1);
            Watch();
        }
    }
    void Watch()
    {
        constexpr int Last = 2; // frames, in which the car is put somewhere as its drive ends
        sinceDrive = IsOnTheWay() ? 0 : sinceDrive + 1;
        for (const PriceOptions option : {PriceOptions::COINS, PriceOptions::BLUEPRINTS, PriceOptions::KEYS})
        {
            const Currency* currency = CurrencyOf(option);
            const int now = currency->Balance(), change = now - std::exchange(purse[option], now);
            if (change != 0 && sinceDrive > Last) untold.push_back({currency, change});
        }
        CompareResult();
        if (untold.empty()) return;
        const std::set<int> shown = NumbersShown();
        std::erase_if(untold, [&](const Change& change) {
            return shown.contains(std::abs(change.amount)) || shownBefore.contains(std::abs(change.amount)) ||
                   IsOnResult(change);
        });
    }
    // For the stars, or for a won race.
    static int CoinsOnResult()
    {
        if (const auto won = InterimScreen::Instance())
            return ui::IsShown(won->CoinsEarnedText->Owner()) ? won->CoinsEarnedAmount() : 0;
        const auto race = RaceResultPanel::Instance();
        const bool isWon = race && ui::IsShown(race->earnedCoinsText->Owner());
        return isWon ? NumbersIn(race->earnedCoinsText->text).at(0) : 0;
    }
    // It counts up to all that the drive has brought. After a threefold prize, two thirds of that are new.
    static bool IsOnResult(const Change& change)
    {
        const int coins = CoinsOnResult();
        return change.currency->option == PriceOptions::COINS &&
               (coins == change.amount || coins * 2 == change.amount * 3);
    }
    // A result tells all that the drive has brought, in one number or two.
    void CompareResult()
    {
        const int coins = purse[PriceOptions::COINS];
        if (FindObject(DriveOff)) beforeDrive = coins, carsBefore = KRVGameConstants::CoinsSpentOnCars;
        constexpr GameScreen results[] = {GameScreen::Interim, GameScreen::RaceResult, GameScreen::GameOver};
        const bool mayHaveResult = std::ranges::any_of(results, &OpenScreens::Has);
        const auto ways = mayHaveResult ? FindComponents<EarnedOnTheWay>(true) : std::vector<EarnedOnTheWay*>();
        if (const bool isResult = !ways.empty(); std::exchange(hadResult, isResult) != isResult && isResult)
        {
            hasDriven = true;
            brought = coins - beforeDrive + KRVGameConstants::CoinsSpentOnCars -
                      carsBefore; // with what came as the drive ended
            std::erase_if(untold, [](const Change& change) { return change.currency->option == PriceOptions::COINS; });
        }
        if (!brought || ways.empty()) return;
        const auto shown = std::ranges::find_if(ways, [](const auto* way) { return way->Owner().IsActive(); });
        const int onTheWay = shown != ways.end() ? SumOf((*shown)->amount->text) : 0;
        if (CoinsOnResult() + onTheWay == *brought) brought.reset();
    }
    // Numbers take a moment to count up.
    void ExpectToBeTold()
    {
        for (int i = 0; i < 400 && (!untold.empty() || brought); ++i) Frames(1);
        if (brought)
            ADD_FAILURE() << "the drive has brought " << *brought << ", and its result says " << ResultSays() << said;
        for (const Change& change : untold)
            ADD_FAILURE() << fmt::format("{:+} {}, and nothing says so: ", change.amount, change.currency->word)
                          << OpenScenes() << said;
        untold.clear();
        brought.reset();
    }

    // ---- What is no money, and goes only as it is opened, scratched or driven

    struct Belongings
    {
        int stars = 0, cards = 0, prizes = 0; // prizes: all that were ever paid, and cars
        bool hasGift = false, hasCrate = false, hasStarCrate = false;
        dates::Time nextGift;
    };
    static Belongings Count()
    {
        Belongings has;
        for (const auto& level : WorldOf(ChapterMode::Career)->Levels->Items) has.stars += level->StarsWonCount();
        has.cards = scratch_cards::ScratchCardsAvailableCount;
        has.prizes =
            KRVGameConstants::CoinsEarned + KRVGameConstants::TotalBlueprintsEarned + KRVGameConstants::TotalKeysEarned;
        for (const auto& car : CarDynamicData::Instance()->SortedDynamicCars)
            has.prizes += KRVGameConstants::IsCarUnlocked(car->CarName);
        has.hasGift = RewardSystem::IsGiftThere();
        has.hasCrate = RewardSystem::IsCrateThere();
        has.hasStarCrate = crates::IsVipThere();
        const auto clock = RewardSystem::Instance();
        has.nextGift = clock->now + std::max(clock->GetRemainingTime(), RewardSystem::Wait{});
        return has;
    }
    void ExpectNothingTaken()
    {
        using namespace std::chrono_literals;
        const Belongings now = Count(), before = std::exchange(belongings, now);
        EXPECT_GE(now.stars, before.stars) << said;
        if (now.prizes > before.prizes) return; // it was opened
        EXPECT_GE(now.cards, before.cards) << said;
        EXPECT_GE(now.hasGift, before.hasGift) << "a gift has gone" << said;
        EXPECT_GE(now.hasCrate, before.hasCrate) << "a crate has gone" << said;
        EXPECT_GE(now.hasStarCrate, before.hasStarCrate) << "a star crate has gone" << said;
        if (!before.hasGift && !now.hasGift)
            EXPECT_LE(now.nextGift, before.nextGift + 1min) << "the next gift comes later" << said;
    }
    // They are a short cut, and no currency.
    static void ExpectFewAdverts()
    {
        static const std::regex adverts("([0-9]+) ads");
        std::smatch found;
        for (const Text* text : FindComponents<Text>())
            if (std::regex_search(text->text, found, adverts)) EXPECT_LE(std::stoi(found[1]), 3) << text->text;
    }
    // Those that are paid for. One is used up by a drive that has come to its end, or into the free city.
    static int TestDrives()
    {
        int drives = 0;
        const auto cars = CarDynamicData::Instance();
        for (const auto& car : cars->SortedDynamicCars)
            if (KRVGameConstants::IsCarTestDriveUnlocked(car->CarName))
                drives += cars->GetTestDriveBalance(car->CarName);
        return drives;
    }

    static std::string ResultSays()
    {
        std::string says;
        for (const Text* text : FindComponents<Text>())
            if (text->Owner().Path().starts_with("/Result/Panel") && ui::IsShown(text->Owner()))
                says += "\"" + text->text + "\" ";
        return says + "in " + OpenScenes();
    }
    static std::string OpenScenes()
    {
        std::string names;
        for (const Scene* scene : scenes::All()) names += scene->name + " ";
        return names;
    }
    static bool CanDrive() { return FindObject("Accelerator") && ui::IsShown(*FindObject("Accelerator")); }
    // There the result tells of it, also where the car rolls on without pedals.
    static bool IsOnTheWay()
    {
        const auto level = GamePlayManager::Instance();
        return CanDrive() || (level && level->myCar && time::Scale() > 0 && level->myCar->speed > 0);
    }
    static bool IsMenu() { return FindObject("/Menu/Tabs") && ui::ObstacleTo("/Menu/Settings").empty(); }

    // A new game in which much is open.
    void Begin()
    {
        KRVGameConstants::KRVGDPRPopupShown = true;
        preferences::SetText("FTUE_Intro", "oneTime");
        if (Roll(2) == 0)
            files::Write(files::DataFolder() / "services.json", R"({"storePage": "https://example.org"})");
        scenes::Load("Boot");
        ASSERT_TRUE(WaitUntil(&IsMenu));
        constexpr int riches[] = {0, 30, 5000, 300000};
        for (const PriceOptions option : {PriceOptions::COINS, PriceOptions::BLUEPRINTS, PriceOptions::KEYS})
            PayOut({option, riches[Roll(std::size(riches))]});
        StartedLevel::Frames(1);
        Watch();
        untold.clear();
        const int newest = 5 + Roll(150); // the first race opens after the fourth lesson
        for (int i = 1; i <= newest; ++i)
        {
            Level* level = LevelOf(ChapterMode::Career, i);
            level->IsUnlocked = true;
            level->UpdatePreferences();
        }
        const std::string_view beginning = GetParam().name;
        if (beginning != "FreeDrive" && beginning != "Race" && Roll(2) == 0) return; // those chapters are locked
        for (const ChapterMode chapter : {ChapterMode::FreeDrive, ChapterMode::Challenge})
        {
            WorldOf(chapter)->IsUnlocked = KRVGameConstants::IsChapterUnlocked(chapter) = true;
            WorldOf(chapter)->UpdatePreferences();
            LevelOf(chapter, 1)->IsUnlocked = true;
            LevelOf(chapter, 1)->UpdatePreferences();
        }
    }

    void Tap(Object& element)
    {
        const auto point = ui::FreePointOf(element);
        if (!point) return;
        said += " > " + element.Path();
        shownBefore = NumbersShown();
        for (int clicks = isHasty || Roll(6) == 0 ? 2 : 1; clicks > 0; --clicks)
        {
            ++pressed;
            input::SendTouch(1, input::Phase::Began, *point);
            Frames(1 + Roll(4));
            input::SendTouch(1, input::Phase::Ended, *point);
            Frames(1);
        }
    }
    void PressSomething()
    {
        std::vector<std::string> keys = {"Escape", "Return", "Space", "Up", "Down", "Left", "Right"};
        if (Roll(2) == 0)
            for (const KeyBinding* binding : FindComponents<KeyBinding>())
                keys.insert(keys.end(), binding->keys.begin(), binding->keys.end());
        const std::string& key = keys[Roll(static_cast<int>(keys.size()))];
        said += " > " + key;
        ++pressed;
        if (ui::IsWriting()) input::SendText("Marie");
        input::SendKey(key, true);
        Frames(Roll(4) == 0 ? Roll(100) : 2);
        input::SendKey(key, false);
        Frames(2);
    }
    // To and fro, as one throws a list or scratches a card.
    void Wipe(const Component* card)
    {
        said += card ? " > scratches" : " > wipes";
        ++pressed;
        const auto anywhere = [&] {
            const Vector2 share{Roll(100) / 100.0f, Roll(100) / 100.0f};
            if (!card) return share * Vector2(screen::Width(), screen::Height());
            const Rect area = card->Get<Box>()->Area();
            return card->Get<Box>()->ToScreen(Vector2(area.x, area.y) + share * area.Size());
        };
        input::SendTouch(1, input::Phase::Began, anywhere());
        for (int i = Roll(60); i > 0; --i) Frames(1), input::SendTouch(1, input::Phase::Moved, anywhere());
        Frames(1);
        input::SendTouch(1, input::Phase::Ended, anywhere());
        Frames(1);
    }
    void GoBeforeZone(Object& car)
    {
        std::map<std::string, const Object*> zones; // one of each kind
        for (const Collider* zone : FindComponents<Collider>())
            if (zone->isTrigger && zone->IsRunning()) zones[zone->Owner().Path()] = &zone->Owner();
        const auto* roads = city::RoadGraph::Current();
        if (zones.empty() || !roads) return;
        const auto& [path, zone] = *std::next(zones.begin(), Roll(static_cast<int>(zones.size())));
        const city::LanePlace lane = roads->NearestLane(zone->Position());
        if (!lane) return;
        said += " > before " + path;
        const city::LanePlace place = roads->Ahead(lane, -8);
        car.SetPlace(roads->PositionOf(place) + Up * 0.3f, LookRotation(roads->WayOf(place)));
        input::SendKey("Up", true);
        Frames(Roll(200));
        input::SendKey("Up", false);
    }
    // Into a place to park, or before something that happens on the way: walks at random never get there.
    void GoElsewhere()
    {
        Object& car = GamePlayManager::Instance()->myCar->Owner();
        const auto rides = FreeDrivePointManager::Instance();
        const auto goals = FindComponents<MainParker>();
        if (rides && Roll(2) == 0)
        {
            const auto bay = rides->DropPoint ? rides->DropPoint : rides->GetClosestPickupPoint(car.Position());
            said += " > into " + bay->Owner().name;
            car.SetPlace(bay->carSpawnPoint->Position(), bay->carSpawnPoint->Rotation());
        }
        else if (!goals.empty() && Roll(4) == 0)
        {
            const Object& bay = goals[Roll(static_cast<int>(goals.size()))]->Owner();
            said += " > into " + bay.name;
            car.SetPlace(bay.Position(), LookRotation(bay.Right()));
        }
        else
            GoBeforeZone(car);
        Frames(Roll(200));
    }
    // What a drive brings, to those who drive.
    void Experience()
    {
        auto* time = FindComponent<FreeDriveGameplayIntervalManager>();
        const int what = Roll(10);
        if (what == 0)
            said += " > wins", Win();
        else if (what == 1)
            said += " > loses", Lose();
        else if (what == 2 && time)
            said += " > time is up", time->countDownTimer = 1;
        else
            GoElsewhere();
    }
    void Act()
    {
        if (CanDrive() && Roll(3) == 0) Experience();
        if (Roll(60) == 0) time::SetDate(time::Date() + std::chrono::hours(Roll(40))), said += " > later";
        if (Roll(30) == 0) net::SetOnline(Roll(3) > 0), said += net::IsOnline() ? " > online" : " > offline";
        if (Roll(40) == 0)
        {
            constexpr std::pair<int, int> windows[] = {{1280, 720}, {720, 1280}, {900, 900}, {2560, 1080}, {640, 360}};
            const auto [width, height] = windows[Roll(std::size(windows))];
            said += fmt::format(" > {}x{}", width, height);
            screen::SetSize(width, height);
        }
        std::vector<Object*> controls;
        for (Control* control : FindComponents<Control>())
            if (control->IsRunning() && control->IsInteractable() && ui::FreePointOf(control->Owner()))
                controls.push_back(&control->Owner());
        const auto* card = FindComponent<ScratchCover>();
        if (Roll(card ? 2 : 20) == 0)
            Wipe(card);
        else if (controls.empty() || Roll(4) == 0)
            PressSomething();
        else
            Tap(*controls[Roll(static_cast<int>(controls.size()))]);
        if (isHasty && Roll(3) == 0)
        {
            said += " > Escape at once";
            for (const bool isDown : {true, false}) input::SendKey("Escape", isDown), Frames(1);
        }
        Frames(Roll(5) == 0 ? Roll(200) : Roll(isHasty ? 5 : 25));
        ExpectToBeTold();
        ExpectNothingTaken();
        ExpectFewAdverts();
    }

    // Drives off wherever the game offers it.
    bool DrivesWhereHeMay()
    {
        if (!FindObject(DriveOff) || !ui::ObstacleTo(DriveOff).empty()) return true;
        said += " > drives off";
        Press("Return");
        input::SendKey("Up", true); // which hurries the getting-in
        const bool drives = WaitUntil([] { return CanDrive() || !OpenScreens::Has(GameScreen::Level); });
        input::SendKey("Up", false);
        return drives;
    }

    bool GoesTo(const Beginning& beginning)
    {
        said = std::string("\n") + beginning.name;
        OpenWorldVariables::IsTimerActive = false; // for the next free drive
        if (beginning.name == std::string_view("Older"))
        {
            KRVGameConstants::CollectedStars = Roll(2) * 200;
            scenes::Load("ChapterSelect");
            Frames(30);
        }
        for (const char* tap : beginning.taps)
        {
            if (!WaitUntil([&] { return ui::ObstacleTo(tap).empty(); }))
            {
                said += fmt::format(" > no {}: {}", tap, ui::ObstacleTo(tap));
                return false;
            }
            Tap(*FindObject(tap));
            Frames(2);
        }
        if (beginning.then == Beginning().then) return true;
        if (!WaitUntil(&CanDrive)) return false;
        beginning.then();
        return true;
    }

    // Escape leads back from anywhere. Adverts are closed by their button, and a pause asks what is wanted.
    bool ComesBack()
    {
        for (int i = 0; i < 40 && !IsMenu(); ++i)
        {
            const auto ways = {"CloseAd", "YesButton", "ExitLevel"};
            const auto* way = std::ranges::find_if(ways, [](const char* name) { return ui::ObstacleTo(name).empty(); });
            if (scenes::IsLoaded("Intro")) // one press too many leads to the title
            {
                const char* stay = "/Title/Exit/Question/Buttons/No";
                ui::ObstacleTo(stay).empty() ? Tap(*FindObject(stay)) : Press("Return");
                Seconds(4);
                continue;
            }
            way == ways.end() ? Press("Escape") : Tap(*FindObject(*way)); // Escape would answer a question with no
            Frames(60);
            ExpectToBeTold();
        }
        return IsMenu();
    }

    // All numbers of the menu: the purse, and the stars of the career.
    static std::string Shown()
    {
        std::string shown;
        for (const char* currency : {"Coins", "Keys", "BluePrints"})
            shown += FindObject(fmt::format("/Menu/Wallet/{}/Amount", currency))->Get<Text>()->text + " ";
        for (const auto* difficulty : FindComponents<CampusDifficultyButton>())
            shown += difficulty->starsCollected->text + " ";
        return shown;
    }

    std::map<PriceOptions, int> purse;
    std::set<int> shownBefore; // at the last tap: prices among them
    std::vector<Change> untold;
    int beforeDrive = 0, carsBefore = 0; // coins, and those spent on cars
    bool hadResult = false;
    bool hasDriven = false; // to an end, since the menu
    Belongings belongings;
    std::optional<int> brought; // by the last drive, until its result says so
    int sinceDrive = 0;         // frames
    std::mt19937 dice;
    bool isHasty = false; // clicks everything twice, presses Escape at once, and closes the game while something loads
    std::string said;     // what was done since the menu
    int pressed = 0;      // taps and keys
};

}

TEST_P(RandomPlayer, AlwaysComesBackAndCanDriveWhereHeHasDrivenOff)
{
    const int number = NumberFrom("SEED", NumberFrom("SAMPLE_OF_DAY", 0));
    SCOPED_TRACE("SEED=" + std::to_string(number));
    dice.seed(static_cast<unsigned>(number));
    isHasty = Roll(3) == 0;
    log::Capture log;
    net::SetOnline(true);
    Begin();
    belongings = Count();
    for (int walk = 0, walks = NumberFrom("WALKS", 6); walk < walks; ++walk)
    {
        hasDriven = false;
        const int drives = TestDrives();
        const bool isThere = GoesTo(GetParam()); // later a race may have to be opened first
        ASSERT_TRUE(isThere || walk > 0) << OpenScenes() << said;
        for (int i = 0; i < 25; ++i)
        {
            Act();
            ASSERT_TRUE(DrivesWhereHeMay()) << OpenScenes() << said;
        }
        ASSERT_TRUE(ComesBack()) << OpenScenes() << said;
        Seconds(2);
        if (!hasDriven && KRVGameConstants::chapterMode != ChapterMode::FreeDrive)
            EXPECT_GE(TestDrives(), drives) << "a test drive has gone" << said;
        for (const Purse* purse : FindComponents<Purse>())
            EXPECT_EQ(purse->coins->Get<Text>()->text, std::to_string(CurrencyOf(PriceOptions::COINS)->Balance()))
                << said;
        for (const auto& line : log.Lines()) ASSERT_NE(line.level, log::Level::Error) << line.text << said;
    }
    if (!scenes::IsLoaded("Campus_Menu")) Tap(*FindObject("/Menu/Tabs/Career"));
    Seconds(2);
    const std::string shown = Shown();
    if (isHasty) Tap(*FindObject("/Career/DriveOn")), Frames(Roll(60));
    Restart();
    scenes::Load("Main_Menu_Day");
    Seconds(2);
    EXPECT_EQ(shown, Shown()) << "kept is something else" << said;
}
INSTANTIATE_TEST_SUITE_P(From, RandomPlayer, testing::ValuesIn(SampleOf(beginnings, 3)),
                         [](const auto& test) { return std::string(test.param.name); });
