// The game manager: one for the whole game, its counters, the display and resources.

#include "engine/render/camera.h"
#include "engine/storage/preferences.h"
#include "framework/game/game_manager.h"
#include "framework/game/game_messages.h"
#include "support/engine_test.h"

using namespace framework;
namespace screen = engine::screen;

namespace
{
// Counts how many of its kind are enabled at the moment. The count is static and no test resets
// it, so each enable needs its disable for the next test to begin at 0.
class PlaysMusic : public engine::Component
{
    COMPONENT(PlaysMusic)

public:
    static inline int playing = 0;

private:
    void OnEnable() override { ++playing; }
    void OnDisable() override { --playing; }
};
SCENE_FIELDS(PlaysMusic)

class GameManagerTest : public AssetTest
{
protected:
    const std::string Manager = R"({"name": "Game", "components": [{"type": "GameManager"}]})";
};
}

// Goes through two scenes with a manager each and then a restart. The first manager has to survive
// the change of scene, and its counts have to survive the restart.
TEST_F(GameManagerTest, TheFirstStaysAndCountsTheGamesPlayed)
{
    WriteScene("First", Manager);
    // The extra object is what remains in the second scene once its own manager is gone, so the
    // single root counted below is this one.
    WriteScene("Second", Manager + R"(, {"name": "Other"})");
    LoadScene("First");
    engine::Ref<GameManager> first = GameManager::Instance();
    ASSERT_TRUE(first);
    EXPECT_TRUE(first->IsInitialised);
    EXPECT_EQ(first->TimesGamePlayed, 1);
    first->TimesLevelsPlayed = 5;

    engine::scenes::Load("Second");
    Frames(1);
    // Pausing saves the state. If the copy saved as well, its 0 levels played would replace the 5
    // that is read back after the restart.
    runtime->SetPaused(true); // while the second copy is still there: it must not write its empty state
    Frames(1);
    EXPECT_EQ(GameManager::Instance(), first);
    EXPECT_EQ(engine::scenes::Active()->Roots().size(), 1u);

    first->SetIsUnlocked(true);
    Restart();
    // Nothing creates a manager on demand: after a restart there is none until a scene brings it.
    EXPECT_FALSE(GameManager::IsActive());
    LoadScene("First");
    // Counts starts of the game, not scenes: the second scene added nothing, the restart added
    // one.
    EXPECT_EQ(GameManager::Instance()->TimesGamePlayed, 2);
    EXPECT_EQ(GameManager::Instance()->TimesLevelsPlayed, 5);
    EXPECT_TRUE(GameManager::Instance()->IsUnlocked());
}

TEST_F(GameManagerTest, ALaterOneIsNotHeardForAMoment)
{
    // The music stands before the manager on the same object, so turning away a second manager has
    // to take its neighbours along. One frame later the count must be 1, not 2.
    const std::string game = R"({"name": "Game", "components": [{"type": "PlaysMusic"}, {"type": "GameManager"}]})";
    WriteScene("First", game);
    WriteScene("Second", game + R"(, {"name": "Other"})");
    LoadScene("First");
    EXPECT_EQ(PlaysMusic::playing, 1);
    engine::scenes::Load("Second");
    Frames(1);
    EXPECT_EQ(PlaysMusic::playing, 1);
}

TEST_F(GameManagerTest, ResourcesAndScenesOfOneGameAmongSeveral)
{
    Write("resources/Mine/Text.txt", "mine");
    Write("resources/Text.txt", "shared");
    Write("resources/Default/Other.txt", "default");
    // Turns a null asset into a word, so that a resource that is not found can be compared like
    // the others.
    auto text = [](const char* name, bool fallback = true) {
        auto* asset = GameManager::LoadResource<engine::TextAsset>(name, fallback);
        return asset ? asset->text : "none";
    };
    EXPECT_EQ(text("Text"), "shared"); // without a manager
    WriteScene("Mine-Settings", "");
    WriteScene("InterimScreen", "");
    WriteScene("Settings", "");
    GameManager& game = engine::CreateObject("Game").Add<GameManager>();
    game.IdentifierBase = "Mine";
    // With an identifier the game's own folder wins over the shared file of the same name. The
    // Default folder serves names the game lacks, unless the caller turns the fallback off.
    EXPECT_EQ(text("Text"), "mine");
    EXPECT_EQ(text("Other"), "default");
    EXPECT_EQ(text("Other", false), "none");

    // The identifier and a hyphen are put before the scene's name, so Mine-Settings is loaded
    // although a plain Settings exists.
    GameManager::LoadSceneWithTransitions("Settings");
    Frames(1);
    EXPECT_TRUE(engine::scenes::IsLoaded("Mine-Settings"));
    game.IdentifierBase = "";
    LoadScene("InterimScreen");
    GameManager::LoadSceneWithTransitions("Settings");
    Frames(1);
    // From the interim screen the new scene is added to the loaded one instead of replacing it, so
    // both are there.
    EXPECT_TRUE(engine::scenes::IsLoaded("InterimScreen"));
    EXPECT_TRUE(engine::scenes::IsLoaded("Settings"));
}

TEST_F(GameManagerTest, NoticesWhenTheDisplayChanges)
{
    screen::SetSize(800, 600);
    // A density of 0 means unknown, and 160 dots per inch are assumed. The screen is then 600 /
    // 160 = 3.75 inches high, and the multiplier is 4 / 3.75, about 1.07.
    screen::SetDpi(0);
    screen::SetDeviceOrientation(screen::Orientation::Portrait);
    engine::Object& eye = engine::CreateObject("Eye");
    // The camera is tagged and placed before the manager is created, because the world's size is
    // read from it then. It stands at z = -10, yet the corner has to lie in the plane z = 0.
    eye.tag = "MainCamera";
    eye.SetPosition({0, 0, -10});
    eye.Add<engine::Camera>().orthographic = true;
    GameManager& game = engine::CreateObject("Game").Add<GameManager>();
    EXPECT_NEAR(game.WorldSize.y, 10, 0.01f);
    EXPECT_NEAR(game.WorldTopRightPositionXYPlane.z, 0, 0.01f);
    EXPECT_NEAR(game.AspectRatioMultiplier, 1, 0.001f);
    EXPECT_NEAR(game.PhysicalScreenHeightMultiplier, 4 / (600 / 160.0f), 0.001f);

    std::vector<std::string> told;
    game.OnResolutionChange.Add(&game, [&](engine::Vector2 size) { told.push_back(fmt::format("{}", size.x)); });
    game.OnOrientationChange.Add(&game, [&](screen::Orientation o) { told.emplace_back(engine::EnumName(o)); });
    screen::SetSize(1600, 600);
    // Lying flat says nothing about how the picture is turned, so this is not told, while the new
    // size set with it is.
    screen::SetDeviceOrientation(screen::Orientation::FaceUp);
    // The manager needs time to notice a change, so each one gets more than half a second of
    // frames before the next.
    Seconds(0.6f);
    screen::SetDeviceOrientation(screen::Orientation::LandscapeLeft);
    Seconds(0.6f);
    EXPECT_EQ(told, (std::vector<std::string>{"1600", "LandscapeLeft"}));
    // The ratio of 800 to 600 counted as 1, so twice the width at the same height gives 2.
    EXPECT_NEAR(game.AspectRatioMultiplier, 2, 0.001f);
}
