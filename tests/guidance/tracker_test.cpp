#include "guidance/dynamic_arrow_model.h"
#include "support/engine_test.h"

using Tracker::Status;

class TrackerTest : public EngineTest
{
protected:
    TrackerTest()
    {
        model.wanderDistance = 10;
        model.directionFromTargetLimit = 90;
        model.wanderTime = 1;
        model.distanceMargin = 3;
        model.navigationPath = {{0, 0, 10}, {0, 0, 20}, {0, 0, 30}};
        model.targetPosition = {0, 0, 30};
        model.CurrentDirection = Forward;
        model.OnWentOffTrack.Add(nullptr, [this] { ++redirected; });
        tracker.StartTracking();
    }
    // A change of position judges where the car was, so it takes two.
    Status At(Vector3 position)
    {
        model.SetCurrentPosition(position);
        model.SetCurrentPosition(position + Up * 0.0001f);
        return model.State();
    }

    DynamicArrowModel model;
    Tracker::TrackerController tracker{model};
    int redirected = 0;
};

TEST_F(TrackerTest, JudgesDistanceAndHeading)
{
    EXPECT_EQ(At({9.99f, 0, 20}), Status::ON_TRACK);
    EXPECT_EQ(At({10.01f, 0, 20}), Status::OFF_TRACK);
    EXPECT_EQ(At({9, 0, 20}), Status::ON_TRACK) << "closer again";
    model.CurrentDirection = -Forward;
    EXPECT_EQ(At({8, 0, 20}), Status::OFF_TRACK) << "on its way, and headed back";
    model.CurrentDirection = Forward;
    EXPECT_EQ(At({8.5f, 0, 20}), Status::OFF_TRACK) << "it comes no closer";
    EXPECT_EQ(At({7, 0, 20}), Status::ON_TRACK);
    EXPECT_EQ(redirected, 0);
}

TEST_F(TrackerTest, AsksForAnotherWayAfterTheTimeOfGraceAndThenRests)
{
    Seconds(0.9f);
    EXPECT_EQ(At({5, 0, 20}), Status::ON_TRACK); // new grace
    Seconds(0.9f);
    EXPECT_EQ(At({20, 0, 20}), Status::OFF_TRACK);
    EXPECT_EQ(redirected, 0);
    Seconds(0.2f);
    EXPECT_EQ(At({21, 0, 20}), Status::REDIRECTING);
    Seconds(2);
    At({22, 0, 20});
    EXPECT_EQ(redirected, 1);
    tracker.StartTracking();
    EXPECT_EQ(model.State(), Status::ON_TRACK);
}

TEST_F(TrackerTest, TheModelTellsWhatTheCarHasReached)
{
    std::vector<float> reached;
    int ends = 0;
    model.OnTargetReached.Add(nullptr, [&](Vector3 point) { reached.push_back(point.z); });
    model.OnEndPositionReached.Add(nullptr, [&] { ++ends; });
    model.SetEndPosition({0, 0, 30});
    model.SetStartPosition({0, 0, 1}); // not more than a metre
    EXPECT_EQ(model.StartPosition(), Vector3(0));
    model.SetCurrentPosition({0, 0, 18});
    model.SetStartPosition({0, 0, 18});
    EXPECT_EQ(reached, (std::vector{20.0f}));
    model.SetCurrentPosition({0, 0, 28});
    model.SetStartPosition({0, 0, 28});
    EXPECT_EQ(reached.size(), 1u) << "the end is no point on the way";
    EXPECT_EQ(ends, 1);
}
