// What scenes of an older free drive bring themselves: cars that rest far away, and the screen after a wreck.

#include "core/state/drive_result.h"
#include "core/state/neighbours.h"
#include "core/state/settings.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "older/freedrive/mission_damage_screen.h"
#include "older/freedrive/smart_car_manager.h"
#include "rules/player_car.h"
#include "services/firebase_initialize.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"
#include "support/texts.h"

// The two cars differ just in their distance. After two frames the one at 140 is still enabled and
// the one at 160 is not, so the limit that the manager applies lies between them.
TEST_F(EngineTest, OlderCarsOfTheFreeDriveRestWhileThePlayerIsFarAway)
{
    scenes::Load("Street");
    Seconds(0.5f);
    auto& manager = CreateObject("Cars").Add<FreeDriveSmartCarManager>();
    const Vector3 player = PlayerCar()->Position();
    for (const float metres : {140, 160})
    {
        Object& car = CreateObject("Car");
        // The cars hang straight above the player and are kinematic, so gravity doesn't move them
        // and their height is their distance.
        car.SetPosition(player + Up * metres);
        car.Add<BoxCollider>().size = {1.8f, 1.4f, 4};
        car.Add<RigidBody>().SetKinematic(true);
        // The order of the loop is the order of the list: index 0 is the car at 140, index 1 the
        // one at 160.
        manager.SmarCarList.push_back(&car.Add<SmartAICar>());
    }
    Frames(2);
    EXPECT_TRUE(manager.SmarCarList[0]->IsEnabled());
    EXPECT_FALSE(manager.SmarCarList[1]->IsEnabled());
    manager.SmarCarList[1]->Owner().SetPosition(player + Up * 100.0f);
    // Half a second after the move the next look isn't due yet. With the 0.7 that follow, 1.2
    // seconds have gone by, which is more than the one second between two looks.
    Seconds(0.5f);
    EXPECT_FALSE(manager.SmarCarList[1]->IsEnabled()) << "it looks once a second";
    Seconds(0.7f);
    EXPECT_TRUE(manager.SmarCarList[1]->IsEnabled());
}

TEST_F(AssetTest, TheOlderScreenAfterAWreckTellsWhatWasHitAndLeadsOn)
{
    ScriptedServices services;
    KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
    // The component names its objects by their path below its owner, so "Panel/One" is the child
    // "One" of "Panel". The panel starts inactive, so that finding it active later is the work of
    // Show.
    WriteScene("Wreck", R"({
        "name": "Wreck", "components": [{
            "type": "MissionDamageScreen", "thisPanel": "Panel", "team_one_Sad": "Panel/One", "team_two_Sad": "Panel/Two",
            "reviveTitle": "Panel/Title", "reviveMessage": "Panel/Message", "reviveNowButtonText": "Panel/Watch",
            "genericReviveTitle": "Crash", "pedestrianHitTitle": "Somebody is hurt", "genericReviveMessages": ["Against a wall."],
            "pedestrianHitReviveMessage": ["Careful."], "genericReviveNowButtonText": "Repair", "pedestrianHitButtonText": "Help"}],
        "children": [{"name": "Panel", "active": false, "children": [
            {"name": "One"}, {"name": "Two"}, {"name": "Title", "components": [{"type": "Text"}]},
            {"name": "Message", "components": [{"type": "Text"}]}, {"name": "Watch", "components": [{"type": "Text"}]}]}]})");
    LoadScene("Wreck");
    auto& screen = *FindObject("/Wreck")->Get<MissionDamageScreen>();
    KRVGameConstants::SelectedInstructorGroup = 1;
    // The pass without a person has to come first: LostBy is called in the second one, and nothing
    // here takes that loss back.
    for (const bool isPerson : {false, true})
    {
        if (isPerson) drive::LostBy(Loss::Pedestrian);
        screen.Show();
        EXPECT_TRUE(screen.thisPanel->IsActive());
        EXPECT_FALSE(screen.team_one_Sad->IsActive());
        // The title is shown in capitals although the scene has it as "Crash", while message and
        // button keep their case. Each list of messages has a single entry, so the expected text
        // is certain however one is picked.
        EXPECT_EQ(screen.reviveTitle->text, isPerson ? "SOMEBODY IS HURT" : "CRASH");
        EXPECT_EQ(screen.reviveMessage->text, isPerson ? "Careful." : "Against a wall.");
        EXPECT_EQ(screen.reviveNowButtonText->text, isPerson ? "Help" : "Repair");
        // Both ways out have to close the panel. AbortMission is the last one called, and its
        // reason is what the analytics are asked for after the loop.
        isPerson ? screen.AbortMission() : screen.Skip();
        EXPECT_FALSE(screen.thisPanel->IsActive());
    }
    EXPECT_EQ(services.analytics.Last("abandon_level").Text("abandon_reason"), "revive_screen_quit_button");
}

// The road is 1 high around the origin, so its top is at 0.5, and the star comes to rest 1 above
// it. From 3 down to 1.5 at a speed of 2 takes 0.75 seconds: it is still hidden after 0.5 and seen
// after 1.5.
TEST_F(AssetTest, OlderStarsSinkToTheRoadBeforeTheyAreSeen)
{
    const auto isSeen = [] { return FindObject("/Star/Seen")->IsActive(); };
    // A star goes in two ways: its visible child is destroyed, or a mission becomes active. The
    // scene is loaded anew for each, as the first star is gone by then. The mission comes last
    // because its callback stays replaced.
    for (const bool isTaken : {true, false})
    {
        WriteScene("Road", R"({"name": "Road", "components": [{"type": "BoxCollider", "size": [10, 1, 10]}]},
            {"name": "Star", "position": [0, 3, 0], "components": [{"type": "StarObj", "myStar": "Seen", "moveSpeed": 2}],
             "children": [{"name": "Seen", "components": [{"type": "StarPickup"}]}]})");
        LoadScene("Road");
        Seconds(0.5f);
        EXPECT_FALSE(isSeen());
        Seconds(1);
        EXPECT_TRUE(isSeen());
        EXPECT_NEAR(FindObject("/Star")->Position().y, 1.5f, 0.1f);
        if (isTaken)
            FindObject("/Star/Seen")->Destroy();
        else
            KRVGameConstants::neighbours.IsMissionActive = [] { return true; };
        Seconds(0.2f);
        EXPECT_FALSE(FindObject("/Star"));
    }
}
