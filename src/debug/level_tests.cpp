/*
 * Tries out the goals of a level in the running game and tells the log what it finds. CarLevelTest
 * does so by hand: keys measure the car, put it into the next goal and watch whether that goal
 * goes off. CarLevelTestAuto goes from level to level by itself, checks the zones, wins and moves
 * on. Both share the functions that collect goals, measure heights and judge zones.
 * LevelTestLoader tells the game which level is running when its scene was opened by hand.
 */
#include "debug/level_tests.h"

#include "core/open_screens.h"
#include "core/state/progress.h"
#include "engine/app/app.h"
#include "engine/core/assets.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/runtime.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "framework/game/game_manager.h"
#include "levels/level_data_manager.h"
#include "play/results/game_over_panel.h"
#include "vehicle/drive/level_controller.h"

#include <charconv>

SCENE_FIELDS(CarLevelTest, playerCar, playerOffset, counter, allParkings)
SCENE_FIELDS(CarLevelTestAuto, testingStarted, parkObj)
SCENE_OPERATIONS(CarLevelTestAuto, Begin)
SCENE_FIELDS(LevelTestLoader, LevelNo, _levelToLoad)

namespace
{

void LayToolsOverLevel()
{
    if (const auto* tools = resources::Load<Object>("Debug/LevelTools")) Instantiate(*tools);
}
BEFORE_FIRST_SCENE([] {
    // Added before the first scene, so that a level the game starts with gets its tools too.
    if (app::IsDevelopmentEditor()) LevelController::levelBegan.Add(nullptr, &LayToolsOverLevel);
})

std::vector<Ref<MainParker>> GoalsOfLevel()
{
    std::vector<MainParker*> goals = FindComponents<MainParker>(true);
    // Sorted by number, so that `counter` goes through the goals in that order, however they were
    // found.
    std::ranges::sort(goals, {}, &MainParker::myParkingNumber);
    return {goals.begin(), goals.end()};
}

// Cars on the road would be hit by the rays that look for the ground.
void HideTraffic()
{
    for (const char* name : {"TrafficCarsContainer", "Traffic"})
        if (Object* traffic = FindObject(name)) traffic->SetActive(false);
}

// Gives nothing if there is no collider straight below the point. Callers have to tell that from a
// height of zero.
std::optional<float> HeightAboveGround(Vector3 point)
{
    const auto ground = physics::Raycast({point, -Up});
    return ground ? std::optional(ground->distance) : std::nullopt;
}

// How the lines in the log speak of a goal.
struct GoalWords
{
    // `kind` follows the number of the goal, as in "3 parking". AnyGoal leaves it empty.
    const char *collider, *difference, *kind;
};
constexpr GoalWords AnyGoal{" Collider", "height and collider", ""},
    Parking{"AutoLevel Parking Collider", "Parking  Height and Collider", " parking"},
    Checkpoint{"AutoLevel Checkpoint Collider", "Checkpoint Height and Collider", " checkpoint"};

// Good findings are answers and bad ones are warnings, so the bad ones can be told apart by level
// as well as by colour.
void TellOf(bool isWell, const std::string& finding, const std::string& goal)
{
    const std::string line = fmt::format("<color={}>---{} : </color>{}", isWell ? "green" : "red", finding, goal);
    isWell ? CheatModeButtonBase::Answer(line) : log::Warning("{}", line);
}

// A zone stands well where the body of a car touches it: its middle is no lower than a sill, and it ends no higher than that.
void CheckZones(MainParker& goal, int number, const GoalWords& words)
{
    constexpr float Sill = 0.4f; // metres
    // The goal stays switched on afterwards, also for the checks that follow.
    goal.Owner().SetActive(true);
    const std::string name = fmt::format("{}{}", number, words.kind);
    for (const ParkCheck* zone : goal.Owner().GetAllInChildren<ParkCheck>())
    {
        const auto* collider = zone->Get<Collider>();
        if (!collider) continue;
        const Bounds box = collider->WorldBounds();
        const auto height = HeightAboveGround(box.center);
        const bool isHigh = height && *height >= Sill;
        TellOf(isHigh,
               words.collider + std::string(isHigh ? " is placed sufficiently high" : " is not placed high enough"),
               name);
        // With no ground below, the zone has been reported as too low, and there is nothing more
        // to measure.
        if (!height) continue;
        // How far the box reaches below the ground; negative if it ends above. A middle at 0.6 and
        // half a height of 0.5 give -0.1, which a car still touches. Half a height of 0.1 gives
        // -0.5, which is over the sill.
        const float below = box.extents.y - *height;
        CheatModeButtonBase::Answer(fmt::format("difference between {} : {:.2f}", words.difference, below));
        const bool reaches = below > -Sill;
        TellOf(reaches,
               fmt::format("{} is {} than distance from ground", words.collider, reaches ? "bigger" : "smaller"), name);
    }
}

}

// ---- By hand

void CarLevelTest::OnStart() { counter = 0; }

void CarLevelTest::OnFrame()
{
    // True for an empty list, and also when all goals have gone with their level: then those of
    // the present one are collected.
    if (std::ranges::none_of(allParkings, [](const auto& goal) { return bool(goal); })) allParkings = GoalsOfLevel();
    if (const auto level = LevelController::Instance(); level && !playerCar) playerCar = level->myCar;
    if (!playerCar) return;
    if (input::WasKeyPressed("0")) Measure();
    if (allParkings.empty()) return;
    // Needs a list that isn't empty, hence the return above. After the last goal it begins again
    // with the first.
    counter %= static_cast<int>(allParkings.size());
    if (input::WasKeyPressed("1")) GoToNext();
    if (input::WasKeyPressed("L")) CheckZones(*allParkings[counter], counter, AnyGoal), ++counter;
}

void CarLevelTest::Measure()
{
    counter = 0;
    HideTraffic();
    // The ray starts half a metre up, so that it finds the road even if the car's origin lies
    // level with it. That half metre is taken off again: a hit at 0.7 gives an offset of 0.2.
    const auto height = HeightAboveGround(playerCar->Owner().Position() + Up * 0.5f);
    if (!height) return;
    playerOffset = *height - 0.5f;
    Answer(fmt::format("Found an object - distance: {:.2f}", playerOffset));
}

void CarLevelTest::GoToNext()
{
    for (size_t i = 0; i < allParkings.size(); ++i) CheckZones(*allParkings[i], static_cast<int>(i), AnyGoal);
    MainParker& goal = *allParkings[counter];
    const Vector3 place = goal.Owner().Position();
    const auto height = HeightAboveGround(place + Up);
    // The ray began one metre above the goal: at a height of 10 and with a hit at 1.2 the ground
    // is at 9.8. Without a hit the goal's own height is taken.
    const float ground = place.y + 1 - height.value_or(1);
    const Quaternion into =
        goal._checkpoint ? Quaternion(1, 0, 0, 0) : FromEuler({0, 90, 0}); // into a bay along its right axis
    // Physics must not move the car while it is being watched. Watch lets it go again.
    playerCar->myRigidbody->SetKinematic(true);
    playerCar->Owner().SetPlace({place.x, ground + playerOffset, place.z}, goal.Owner().Rotation() * into);
    // An earlier Watch would otherwise go on and raise `counter` as well. Since it ends before
    // doing so, pressing the key again during the wait tries the same goal once more.
    StopRoutines();
    StartRoutine(Watch(&goal));
}

// A goal that is switched off or gone within the time counts as reached. It is held by a Ref, as
// it may be destroyed while the routine waits.
Routine CarLevelTest::Watch(Ref<MainParker> goal)
{
    constexpr float Patience = 5; // seconds
    const double begin = time::Now();
    while (goal && goal->IsEnabled() && time::Now() - begin < Patience) co_await NextFrame();
    const bool isDone = !goal || !goal->IsEnabled();
    TellOf(isDone, isDone ? " checkpoint is okay!" : " Something wrong with checkpoint", std::to_string(counter));
    // Goes on after a failure too, so that one bad goal doesn't hold up the rest. OnFrame brings
    // the number back into range.
    ++counter;
    if (playerCar) playerCar->myRigidbody->SetKinematic(false);
}

// ---- By itself

Routine level_tests::WinAndGoOn()
{
    constexpr float Moment = 2; // seconds of real time
    if (const auto level = LevelController::Instance()) level->WinTheGame();
    co_await NextFrame();
    co_await NextFrame(); // the level has counted it
    scenes::Load("GameOver");
    co_await Until([] { return GameOverPanel::Instance() != nullptr; });
    // Real time, so that the wait ends even if the game's own clock stands still.
    co_await RealSeconds(Moment);
    if (const auto end = GameOverPanel::Instance()) end->NextLevel();
    // First the panel has to go, then a level or the main menu has to be there. The menu ends the
    // wait when no level follows.
    co_await Until([] { return GameOverPanel::Instance() == nullptr; });
    co_await Until([] { return LevelController::Instance() || OpenScreens::Has(GameScreen::MainMenu); });
}

void CarLevelTestAuto::OnCreate()
{
    // It lives on across scenes, so a scene that brings another one would give two walkers. The
    // later one removes itself.
    if (instance) return Destroy(&Owner());
    CheatModeButtonBase::OnCreate();
    instance = this;
    KeepAcrossScenes(Owner());
}

void CarLevelTestAuto::OnStart() { StartRoutine(Walk()); }

void CarLevelTestAuto::Begin() { levels::Load(1, ChapterMode::Career); }

// One round for each level, without an end: after the main menu it waits until a level is opened
// again.
Routine CarLevelTestAuto::Walk()
{
    constexpr float Look = 10; // seconds of real time for whoever watches
    while (true)
    {
        co_await Until([] { return LevelController::Instance() != nullptr; });
        co_await RealSeconds(Look);
        HideTraffic();
        Answer(fmt::format("LEVELNO, {}", KRVGameConstants::CurrentLevelNumber()));
        testingStarted = true;
        allParkings = GoalsOfLevel();
        for (counter = 0; counter < std::ssize(allParkings); ++counter)
        {
            MainParker& goal = *allParkings[counter];
            // Holds the last parking that was checked; checkpoints leave it alone.
            if (!goal._checkpoint) parkObj = goal.Owner();
            CheckZones(goal, counter, goal._checkpoint ? Checkpoint : Parking);
        }
        testingStarted = false;
        // The two times enclose the change of level, from before the win until the next level or
        // the menu is there.
        resetTime = time::Now();
        co_await level_tests::WinAndGoOn();
        resetTime2 = time::Now();
    }
}

// ---- A level that was loaded by hand

void LevelTestLoader::OnStart() { StartRoutine(Select()); }

Routine LevelTestLoader::Select()
{
    const auto game = GameManager::Instance();
    for (const Scene* scene : scenes::All())
    {
        const size_t mark = scene->name.find("Level_");
        if (mark == std::string::npos || !game) continue;
        const std::string_view number = std::string_view(scene->name).substr(scene->name.find('_') + 1);
        int level = 0;
        // Reading stops at the first character that is no digit: "Level_12_night" gives 12.
        // Without a digit `level` stays 0, and the scene is passed over.
        std::from_chars(number.data(), number.data() + number.size(), level);
        if (level <= 0) continue;
        _levelToLoad = scene->name;
        game->Levels->SetSelected(level);
    }
    co_await EndOfFrame();
    // The second of the loaded scenes becomes the active one. With a single scene there is nothing
    // to change.
    if (scenes::All().size() > 1) scenes::SetActive(scenes::All()[1]->name);
}
