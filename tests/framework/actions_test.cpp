// Actions and conditions that scenes are made of, and the components that run them.

#include "economy/score_manager.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "framework/actions/collision_handler.h"
#include "framework/actions/conditional_action.h"
#include "framework/actions/run_game_actions.h"
#include "framework/items/level_manager.h"
#include "support/game_test.h"
#include <nlohmann/json.hpp>

using namespace framework;

namespace
{

// Notes what ran it, and about which object.
class GameActionNote : public GameAction
{
    SCENE_CLASS(GameActionNote)

public:
    std::string Text;

private:
    void Execute() override
    {
        const engine::Object* other = InvocationContext.OtherGameObject;
        notes.push_back(Text + " " + Owner->Owner().name + (other ? " " + other->name : ""));
    }
};
SCENE_FIELDS(GameActionNote, Text)

class ActionsTest : public GameTest
{
protected:
    // A level in play, with a car that hangs far away.
    ActionsTest() { Start(R"("LevelSetupMode": "Automatic", "LevelUnlockMode": "Coins")"); }
    void Play(const std::string& objects)
    {
        WriteScene("Play", R"(
            {"name": "Run", "components": [{"type": "LevelManager", "AutoStart": true}]},
            {"name": "Car", "tag": "Player", "position": [0, 0, 50],
             "components": [{"type": "BoxCollider"}, {"type": "RigidBody", "isKinematic": true}]},)" +
                               objects);
        LoadScene("Play");
    }
    engine::Object& Find(const char* path) { return *engine::scenes::Active()->Roots()[0]->Find(path); }
    void Drive(const char* object, float z, float seconds = 0.1f)
    {
        Find(object).SetPosition({0, 0, z});
        Seconds(seconds);
    }
    Player& CurrentPlayer() { return *GameManager::Instance()->GetPlayer(); }
    Level& CurrentLevel() { return *LevelManager::Level(); }
};

}

TEST_F(ActionsTest, APickupPaysOnceAndCheers)
{
    Play(R"(
        {"name": "Cheer", "active": false}, {"name": "Hint"},
        {"name": "Coin", "components": [
            {"type": "SphereCollider", "isTrigger": true},
            {"type": "CollisionHandler", "DisableAfterUse": "GameObject", "Enter": {
                "ActionReferences": [
                    {"type": "GameActionChangePlayerCoins", "Amount": 5}, {"type": "GameActionChangeLevelCoins"},
                    {"type": "GameActionWinStar", "StarNumber": 2},
                    {"type": "GameActionSwapGameObjects", "SwitchFromTargetType": "Specified", "SwitchFrom": "/Hint",
                     "SwitchTo": "/Cheer"}],
                "Callback": [{"target": "/Run", "call": "Object.Destroy"}]}}]})");
    Drive("/Car", 0);
    Drive("/Car", 50);
    Find("/Coin").SetActive(true);
    Drive("/Car", 0); // no level runs any more
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 5);
    EXPECT_EQ(CurrentLevel().Coins(), 1);
    EXPECT_EQ(CurrentLevel().StarsWon(), 2);
    EXPECT_TRUE(Find("/Cheer").IsActive());
    EXPECT_FALSE(Find("/Hint").IsActive());
    Start();
    EXPECT_EQ(CurrentPlayer().Coins(), 5);
}

TEST_F(ActionsTest, AGateCountsWhatTouchesItAtMostSoOften)
{
    Play(R"(
        {"name": "Dog", "tag": "Animal", "position": [0, 0, 60],
         "components": [{"type": "BoxCollider"}, {"type": "RigidBody", "isKinematic": true}]},
        {"name": "Gate", "components": [
            {"type": "BoxCollider", "isTrigger": true},
            {"type": "CollisionHandler", "Interval": 2, "ProcessWithin": true, "RunInterval": 0.5, "ProcessExit": true,
             "Enter": {"ActionReferences": [{"type": "GameActionNote", "Text": "enter"}]},
             "Within": {"ActionReferences": [{"type": "GameActionNote", "Text": "stay"}]},
             "Exit": {"ActionReferences": [{"type": "GameActionNote", "Text": "exit"}]}}]})");
    Drive("/Dog", 0, 1);
    Drive("/Dog", 60);
    EXPECT_EQ(notes, Notes());
    Drive("/Car", 0, 0.4f);
    EXPECT_EQ(notes, Notes{"enter Gate Car"});
    Drive("/Car", 0, 0.3f);
    Drive("/Car", 50);
    EXPECT_EQ(notes, (Notes{"enter Gate Car", "stay Gate Car", "exit Gate Car"}));

    notes.clear();
    Drive("/Car", 0); // too soon after the first time
    Drive("/Car", 50, 2);
    Drive("/Car", 0);
    EXPECT_EQ(notes, (Notes{"exit Gate Car", "enter Gate Car"}));

    // Used up for good, though contacts reach a component that is switched off.
    auto& handler = *Find("/Gate").Get<CollisionHandler>();
    handler.DisableAfterUse = CollisionHandler::DisableAfterUseType::ThisComponent;
    Drive("/Car", 50, 2);
    notes.clear();
    Drive("/Car", 0, 1);
    EXPECT_FALSE(handler.IsEnabled());
    handler.SetEnabled(true);
    Drive("/Car", 50, 2);
    Drive("/Car", 0);
    EXPECT_EQ(notes, Notes{"enter Gate Car"});
}

TEST_F(ActionsTest, ACarWithSeveralCollidersComesAndGoesOnce)
{
    Play(R"({"name": "Gate", "components": [
        {"type": "BoxCollider", "isTrigger": true},
        {"type": "CollisionHandler", "ProcessExit": true,
         "Enter": {"ActionReferences": [{"type": "GameActionNote", "Text": "enter"}]},
         "Exit": {"ActionReferences": [{"type": "GameActionNote", "Text": "exit"}]}}]})");
    Find("/Car").Add<engine::BoxCollider>().center = {0, 0, 1}; // its bonnet
    for (int times = 0; times < 2; ++times)
    {
        for (float z : {-10.0f, -1.2f, -0.7f, 0.0f, 0.8f, 10.0f}) Drive("/Car", z);
        EXPECT_EQ(notes, (Notes{"enter Gate Car", "exit Gate Car"}));
        notes.clear();
    }
    Drive("/Car", 0);
    Find("/Car").SetActive(false); // it is fetched away
    Drive("/Car", 50, 1);
    Find("/Car").SetActive(true);
    Drive("/Car", 0);
    EXPECT_EQ(notes, (Notes{"enter Gate Car", "enter Gate Car"}));
}

TEST_F(ActionsTest, InAPlaneThingsTouchHoweverFarBackTheyStand)
{
    Play(R"(
        {"name": "Coin", "position": [0, 2, 5], "components": [
            {"type": "BoxCollider2D", "isTrigger": true, "area": [3, 1]},
            {"type": "CollisionHandler", "ProcessExit": true,
             "Enter": {"ActionReferences": [{"type": "GameActionNote", "Text": "enter"}]},
             "Exit": {"ActionReferences": [{"type": "GameActionNote", "Text": "exit"}]}}]},
        {"name": "Ground", "position": [0, -9, -20], "components": [
            {"type": "BoxCollider2D", "offset": [0, 5], "area": [20, 2]},
            {"type": "CollisionHandler", "DisableAfterUse": "Colliders", "Enter": {"ActionReferences": [{"type": "GameActionNote", "Text": "land"}]}}]},
        {"name": "Ball", "tag": "Player", "position": [1, 5, 30], "rotation": [0, 0, 20],
         "components": [{"type": "BoxCollider2D"}, {"type": "RigidBody2D"}]})");
    Find("/Car").SetPosition({0, 2, 5}); // which isn't flat
    Seconds(1.5f);
    EXPECT_EQ(notes, (Notes{"enter Coin Ball", "exit Coin Ball", "land Ground Ball"}));
    EXPECT_EQ(Find("/Ball").Position().z, 30);
    Seconds(1);
    EXPECT_LT(Find("/Ball").Position().y, -5) << "the ground was used up";
}

TEST_F(ActionsTest, ABodyFallsHangsOrIsCarriedAsItsTypeSays)
{
    auto becomes = [](const char* type) {
        return std::string(
                   R"({"type": "RunGameActions", "ActionReferences": [{"type": "GameActionPhysics2DRigidbodyType",
            "BodyType": ")") +
               type + "\"}]}";
    };
    for (const char* body :
         {R"({"type": "BoxCollider2D"}, {"type": "RigidBody2D"})", R"({"type": "BoxCollider"}, {"type": "RigidBody"})"})
    {
        Play(std::string(R"({"name": "Ball", "position": [0, 50, 5], "components": [)") + body + "," +
             becomes("Static") + "," + becomes("Kinematic") + "," + becomes("Dynamic") + "]}");
        engine::Object& ball = Find("/Ball");
        for (size_t type = 0; type < 3; ++type)
        {
            ball.GetAll<RunGameActions>()[type]->ExecuteActions();
            const float height = ball.Position().y;
            Seconds(0.5f);
            EXPECT_EQ(ball.Position().y < height, type == 2) << body << type;
        }
    }
}

TEST_F(ActionsTest, DelayedActionsLetTheOthersPassAndSharedOnesWorkForTheLatestOwner)
{
    Write("resources/Actions/Shared.asset.json", R"({"type": "GameActionNote", "Text": "shared"})");
    Write("resources/Crowd.template.json", R"({"name": "Crowd", "components": [
        {"type": "RunGameActions", "AutomaticallyRun": "OnEnable", "ActionReferences": [
            {"type": "GameActionNote", "Text": "late", "Delay": 0.5}, {"type": "GameActionNote", "Text": "soon"},
            {"type": "GameActionDisableGameObject", "TargetType": "Specified", "Target": "Flag", "Delay": 0.2},
            "Actions/Shared", {"type": "GameActionUnknown"}]}],
        "children": [{"name": "Flag"}]})");
    engine::log::Capture log;
    const auto& crowd = *engine::resources::Load<engine::Object>("Crowd");
    engine::Object& one = engine::Instantiate(crowd);
    engine::Object& two = engine::Instantiate(crowd);
    EXPECT_EQ(notes, (Notes{"soon Crowd(Clone)", "shared Crowd(Clone)", "soon Crowd(Clone)", "shared Crowd(Clone)"}));
    two.name = "Two";
    notes.clear();
    one.Get<RunGameActions>()->ExecuteActions();
    EXPECT_EQ(notes, (Notes{"soon Crowd(Clone)", "shared Two"}));
    EXPECT_EQ(log.Count(engine::log::Level::Error), 1) << "the unknown class, named once";
    Seconds(0.3f);
    EXPECT_FALSE(one.Find("Flag")->IsActive()) << "each copy has its own target";
    EXPECT_TRUE(crowd.Children()[0]->IsSwitchedOn());
    notes.clear();
    two.SetActive(false); // what it has begun goes on
    Seconds(0.3f);
    EXPECT_EQ(notes, (Notes{"late Crowd(Clone)", "late Two", "late Crowd(Clone)"}));
    one.Get<RunGameActions>()->ExecuteActions();
    notes.clear();
    engine::Destroy(&one);
    Seconds(0.6f);
    EXPECT_EQ(notes, Notes());
}

TEST_F(ActionsTest, ActionsWithoutATargetSaySoAndDoNothingElse)
{
    Play(R"({"name": "Door", "components": [{"type": "RunGameActions", "ActionReferences": [
        {"type": "GameActionEnableGameObject", "TargetType": "CollidingGameObject"},
        {"type": "GameActionPhysics2DRigidbodyType"},
        {"type": "GameActionInstantiatePrefab", "LocationTargetType": "Specified"},
        {"type": "GameActionSetButtonInteractableState"},
        {"type": "GameActionGameItemUnlock", "GameItemType": "World"},
        {"type": "GameActionDestroyGameObject", "TargetType": "Specified"}]}]})");
    engine::log::Capture log;
    Find("/Door").Get<RunGameActions>()->ExecuteActions();
    EXPECT_EQ(log.Lines().size(), 3u);
    EXPECT_TRUE(log.Contains("No Target is specified for the action GameActionEnableGameObject on Door"));
    EXPECT_TRUE(log.Contains("No rigidbody found for the action GameActionPhysics2DRigidbodyType on Door"));
    EXPECT_TRUE(log.Contains("No Target Location is specified for the action GameActionInstantiatePrefab on Door"));
}

TEST_F(ActionsTest, ItemActionsChangeTheItemThatTheSceneChooses)
{
    Play(R"({"name": "Door", "components": [{"type": "RunGameActions", "ActionReferences": [
        {"type": "GameActionGameItemUnlock", "GameItemType": "Level", "Context": {"ContextMode": "ByNumber", "Number": 3}},
        {"type": "GameActionGameItemChangeCounterAmount", "GameItemType": "Level", "Counter": "Score", "IntAmount": 7},
        {"type": "GameActionGameItemSetCounterAmount", "GameItemType": "Level", "Counter": "Progress", "FloatAmount": 0.5}
        ]}]})");
    Level& first = CurrentLevel();
    auto& run = *Find("/Door").Get<RunGameActions>();
    run.ExecuteActions();
    EXPECT_TRUE(GameManager::Instance()->Levels->GetItem(3)->IsUnlocked);
    GameManager::Instance()->Levels->SetSelected(2);
    run.ExecuteActions(); // the counters stay those of the level that was selected at first
    EXPECT_EQ(first.Score(), 14);
    EXPECT_EQ(first.Progress(), 0.5f);
    EXPECT_EQ(CurrentLevel().Score(), 0);

    engine::scenes::Load("Play");
    Frames(1);
    GameManager::Instance()->Levels->SetSelected(4); // after the scene was made, before it starts
    Frames(1);
    Find("/Door").Get<RunGameActions>()->ExecuteActions();
    EXPECT_EQ(CurrentLevel().Score(), 7);
}

TEST_F(ActionsTest, ActionsChangeWhatThePlayerAndTheLevelHave)
{
    struct State
    {
        int score, lives;
        float health;
        int levelScore;
        bool isOver;
        bool operator==(const State&) const = default;
    };
    const std::pair<const char*, State> cases[] = {
        {R"("GameActionChangePlayerScore")", {1, 3, 1, 0, false}},
        {R"("GameActionChangePlayerLives")", {1, 2, 1, 0, false}},
        {R"("GameActionChangePlayerHealth")", {1, 2, 0.9f, 0, false}},
        {R"("GameActionChangeLevelScore", "Amount": 7)", {1, 2, 0.9f, 7, false}},
        {R"("GameActionAddPooledItem", "PoolName": "Coins")", {1, 2, 0.9f, 7, false}},
        {R"("GameActionWinLevel")", {1, 2, 0.9f, 7, true}},
    };
    std::string lists = R"({"type": "RunGameActions"})";
    for (const auto& [action, after] : cases)
        lists += std::string(R"(, {"type": "RunGameActions", "ActionReferences": [{"type": )") + action + "}]}";
    Play(R"({"name": "Lists", "components": [)" + lists + "]}");
    engine::log::Capture log;
    for (size_t at = 1; const auto& [action, after] : cases)
    {
        Find("/Lists").GetAll<RunGameActions>()[at++]->ExecuteActions();
        const Player& player = CurrentPlayer();
        const State now{player.Score(), player.Lives(), player.Health(), CurrentLevel().Score(),
                        LevelManager::Instance()->IsLevelFinished};
        EXPECT_TRUE(now == after) << action;
    }
    EXPECT_TRUE(log.Contains("3 -1") && log.Contains("2 -1")) << "the lives before and after";
}

TEST_F(ActionsTest, ConditionsTellTheStateOfTheGame)
{
    // Level 1 is selected and unlocked, level 2 costs 10 coins; there are no worlds.
    ScoreManager::SetCoinBalance(10);
    CurrentPlayer().SetHealth(0.1f + 0.2f);
    CurrentLevel().SetScore(50);
    CurrentLevel().SetScore(20);
    CurrentLevel().SetProgress(0.5f);

    const std::string second = R"("GameItemType": "Level", "Context": {"ContextMode": "ByNumber", "Number": 2})";
    const std::string first = R"("GameItemType": "Level")", none = R"("GameItemType": "World")";
    const std::pair<std::string, bool> cases[] = {
        {R"("GameConditionGameIsUnlocked")", false},
        {R"("GameConditionGameIsUnlocked", "Value": false)", true},
        {R"("GameConditionLevelUnlocked")", true},
        {R"("GameConditionPlayerCoins")", false}, // less than 0
        {R"("GameConditionPlayerCoins", "Comparison": "GreaterThanOrEqual", "Value": 10)", true},
        {R"("GameConditionPlayerLives", "Comparison": "NotEqual", "Value": 3)", false},
        {R"("GameConditionPlayerHealth", "Comparison": "Equal", "Value": 0.3)", true},
        {R"("GameConditionLevelScore", "Comparison": "GreaterThan", "Value": 20)", false},
        {R"("GameConditionGameItemUnlocked", "Value": false, )" + second, true},
        {R"("GameConditionGameItemUnlocked", "Value": false, )" + none, false},
        {R"("GameConditionGameItemUnlocked", )" + none, false},
        {R"("GameConditionGameItemPlayerHasCoinsToUnlock", )" + second, true},
        {R"("GameConditionGameItemCoins", "Comparison": "Equal", )" + first, true},
        {R"("GameConditionGameItemCounterAmount", "Counter": "Progress", "Comparison": "Equal", "FloatAmount": 0.5, )" +
             first,
         true},
        {R"("GameConditionGameItemCounterAmountBest", "Counter": "Score", "Comparison": "Equal", "IntAmount": 50, )" +
             first,
         true},
        {R"("GameConditionGameItemMatchesGameItem", )" + first, true},
        {R"("GameConditionGameItemMatchesGameItem", "SecondContext": {"ContextMode": "ByNumber", "Number": 2}, )" +
             first,
         false},
    };
    for (auto& [condition, isMet] : cases)
    {
        std::vector<GameConditionReference> list;
        engine::FieldReader reader("test");
        reader.Read(engine::Json::parse(R"([{"type": )" + condition + "}]"), list);
        EXPECT_EQ(GameConditionHelper::AllConditionsMet(list), isMet) << condition;
    }
}

TEST_F(ActionsTest, AMisspeltCounterIsNamedOnce)
{
    engine::log::Capture log;
    Play(R"({"name": "Lamp", "components": [{"type": "ConditionalAction", "ConditionReferences": [
        {"type": "GameConditionGameItemCounterAmount", "GameItemType": "Level", "Counter": "Scoer"}]}]})");
    Frames(5);
    EXPECT_EQ(log.Count(engine::log::Level::Error), 1);
}

TEST_F(ActionsTest, AConditionalActionRunsAtTheStartAndOnEachChange)
{
    Play(R"({"name": "Lamp", "components": [{"type": "ConditionalAction",
        "ConditionReferences": [
            {"type": "GameConditionPlayerLives", "Comparison": "GreaterThan"}, {"type": "GameConditionLevelUnlocked"}],
        "ActionReferencesConditionMet": [{"type": "GameActionNote", "Text": "met"}],
        "ActionReferencesConditionNotMet": [{"type": "GameActionNote", "Text": "not met"}]}]})");
    Frames(5);
    EXPECT_EQ(notes, Notes{"met Lamp"});
    CurrentPlayer().SetLives(0);
    Frames(5);
    CurrentPlayer().SetLives(1);
    Frames(5);
    EXPECT_EQ(notes, (Notes{"met Lamp", "not met Lamp", "met Lamp"}));
}

TEST_F(ActionsTest, ObjectsFollowWhetherTheGameIsUnlocked)
{
    Play(R"({"name": "Full"}, {"name": "Trial"}, {"name": "Shop", "components": [{"type": "EnableBasedUponGameUnlocked",
        "ConditionMetGameObject": "/Full", "ConditionNotMetGameObject": "/Trial"}]})");
    EXPECT_FALSE(Find("/Full").IsActive());
    GameManager::Instance()->SetIsUnlocked(true);
    Frames(2);
    EXPECT_TRUE(Find("/Full").IsActive());
    EXPECT_FALSE(Find("/Trial").IsActive());
}

TEST_F(ActionsTest, OldCollidersKeepTheirEffects)
{
    Play(R"({"name": "Coin", "components": [
        {"type": "BoxCollider", "isTrigger": true},
        {"type": "CoinCollider", "ProcessWithin": true, "RunInterval": 0.5, "Enter": {"DisableGameObjects": ["/Sign"]}}]},
        {"name": "Sign"},
        {"name": "Pit", "position": [0, 0, 10], "components": [
        {"type": "BoxCollider", "isTrigger": true}, {"type": "HealthCollider"}, {"type": "LoseLevelCollider"}]})");
    Drive("/Car", 0, 0.7f);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 2);
    EXPECT_EQ(CurrentLevel().Coins(), 2);
    EXPECT_FALSE(Find("/Sign").IsActive());
    Drive("/Car", 10);
    EXPECT_NEAR(CurrentPlayer().Health(), 0.9f, 0.001f);
    EXPECT_TRUE(LevelManager::Instance()->IsLevelFinished);
}
