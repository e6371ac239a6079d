// What a ride is, whose turn it is, and what it pays, without a city.

#include "core/state/drive_result.h"
#include "core/state/neighbours.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "freedrive/free_drive_character_manager.h"
#include "freedrive/rides/free_drive_reward.h"
#include "freedrive/rides/mission_manager.h"
#include "support/engine_test.h"
#include "vehicle/drive/level_controller.h"

using namespace KRVGameConstants;

namespace
{

using enum MissionState;

const ParkingSpotEnterData offer{{{{3, PointName::Garden}}}, {{4, PointName::MegaMall}}, {CharacterName::TouristGuy}};

class Missions : public EngineTest
{
protected:
    MissionManager& Begin() { return CreateObject("Missions").Add<MissionManager>(); }
};

TEST_F(Missions, GoThroughTheirStates)
{
    const struct
    {
        std::vector<MissionState> told, kept;
        bool isActive;
    } cases[] = {
        {{}, {Init}, true},
        {{Reject}, {Init, Reject}, false},
        {{Accept, Active}, {Init, Accept, Active}, true},
        {{Accept, Completed, Active, ReTry, Aborted}, {Init, Accept, Completed}, false},
        {{Accept, Completed, RePlay}, {Init, Accept, Completed, RePlay}, true},
        {{Accept, Aborted, RePlay}, {Init, Accept, Aborted}, false},
    };
    MissionManager& rides = Begin();
    EXPECT_FALSE(neighbours.IsMissionActive());
    for (const auto& each : cases)
    {
        MissionEvent::InitMission(offer);
        for (const MissionState state : each.told) MissionEvent::MissionStateChanged(state);
        EXPECT_EQ(rides.GetMission()->MissionProgression, each.kept);
        EXPECT_EQ(neighbours.IsMissionActive(), each.isActive);
    }
    EXPECT_EQ(rides.GetMissionCount(), std::ssize(cases));
}

TEST_F(Missions, KnowWhoWantsToGoWhere)
{
    MissionManager& rides = Begin();
    MissionEvent::InitMission(offer);
    const RegularMission& ride = *rides.GetMission();
    EXPECT_EQ(ride.CharacterName, "touristguy");
    EXPECT_EQ(ride.StartPointName, "Mission.Garden.TytheBarn");
    EXPECT_EQ(ride.EndPointName, "MegaMall");
    MissionEvent::UpDateMission({7, PointName::Residence});
    EXPECT_EQ(ride.EndPointName, "Mission.Residency.MileEnd");
}

TEST_F(Missions, OfThisDriveTakeOverFromTheLastOne)
{
    const Ref<MissionManager> last = Begin();
    MissionEvent::InitMission(offer);
    scenes::Load("Level_77"); // there is none: what stays, stays
    MissionManager& next = Begin();
    Frames(2);
    EXPECT_FALSE(last);
    MissionEvent::InitMission(offer);
    EXPECT_EQ(next.GetMissionCount(), 1);
}

TEST_F(Missions, NamePlacesThatExist)
{
    using namespace MissionPointMapping;
    const struct
    {
        PointName district;
        int index;
        const char *text, *name;
    } cases[] = {
        {PointName::MegaMall, 4, "Mission.Destination.MegaMall", "MegaMall"},
        {PointName::WinfieldStadium, 4, "Mission.Winfieldstadium.RupertHome", "Mission.Winfieldstadium.RupertHome"},
        {PointName::Residence, 9, "Mission.Residency.GeanRise", "Mission.Residency.GeanRise"},
        {PointName::Garden, 9, "", ""},
        {PointName::Garden, 0, "", ""},
        {PointName::Garden, 10, "", ""},
        {PointName::None, 1, "", ""},
    };
    for (const auto& each : cases)
    {
        EXPECT_EQ(GetPointLocalisationRef(each.district, each.index), each.text);
        EXPECT_EQ(GetPointMappingName(each.district, each.index), each.name);
    }
}

// ---- What it pays

class LevelOfFares : public LevelController
{
    COMPONENT(LevelOfFares)
    void LoseTheGame() override {}
    void WinTheGame() override {}
    void Parked(int, const Notice&, bool) override {}
    void CheckParkingSpotType(int) override {}
    void ShowCompass(bool) override {}
};
SCENE_FIELDS(LevelOfFares)

TEST_F(Missions, PayLessForEachHitButNeverTakeCoins)
{
    const struct
    {
        int full, left, fare, stars, coins;
    } cases[] = {{4, 4, 200, 3, 200}, {4, 2, 200, 2, 160}, {4, 1, 200, 1, 140}, {6, 5, 200, 3, 180},
                 {6, 4, 200, 2, 160}, {6, 3, 200, 1, 140}, {6, 0, 185, 1, 65},  {12, 1, 185, 1, 0}};
    auto& level = CreateObject("Level").Add<LevelOfFares>();
    for (const auto& each : cases)
    {
        level.maxDamage = each.full;
        level.currentDamage = each.left;
        MissionVariables::ActualFareAmount = each.fare;
        GameManagerModel result;
        result.CalculateStar();
        result.CalculateReward();
        EXPECT_EQ(driveResult.currentStarCount, each.stars);
        EXPECT_EQ(rewardCoins, each.coins);
        EXPECT_EQ(MissionVariables::damageCount, each.full - each.left);
    }
}

TEST_F(Missions, KeepTheRewardOfARoute)
{
    FreeDriveReward rewards;
    const auto draw = [&](CharacterName who) {
        return rewards.GetMissionReward(PointName::Garden, 3, PointName::Block, 1, who).StarValue1;
    };
    EXPECT_EQ(draw(CharacterName::Pilot), 0);
    for (int i = 1; i <= 50; ++i) rewards.MissionRewardDataList.push_back({i, i, i});
    const int first = draw(CharacterName::Chef);
    std::set<int> others;
    for (int i = 0; i < 30; ++i)
    {
        EXPECT_EQ(draw(CharacterName::Chef), first);
        others.insert(draw(static_cast<CharacterName>(i + 6)));
    }
    EXPECT_GT(others.size(), 5u);
}

TEST_F(Missions, LetPeopleInAndOutAtTheKerb)
{
    using enum VehicleSide;
    using enum ParkedDirection;
    EXPECT_EQ((ParkedBehaviour{RIGHT, Stright}.SideOfCar()), RIGHT);
    EXPECT_EQ((ParkedBehaviour{RIGHT, Opposite}.SideOfCar()), LEFT);
    EXPECT_EQ((ParkedBehaviour{LEFT, Stright}.SideOfCar()), LEFT);
    EXPECT_EQ((ParkedBehaviour{LEFT, Opposite}.SideOfCar()), RIGHT);
}

}
