#include "engine/core/assets.h"
#include "engine/physics/physics.h"
#include "support/small_city.h"

TEST_F(EngineTest, NoTreeHidesWhatHappensOnTheWay)
{
    const auto tree = resources::Load<Object>("Plants/Tree");
    const Ref<Object> near = &Instantiate(*tree, Vector3(6, 0, -5), Quaternion(1, 0, 0, 0)),
                      far = &Instantiate(*tree, Vector3(6, 0, 25), Quaternion(1, 0, 0, 0));
    Frames(1);
    Instantiate(*resources::Load<Object>("Situations/DuckFamily"));
    Frames(1);
    EXPECT_FALSE(near);
    EXPECT_TRUE(far);
}

// Of a level, beside whatever street: the city's own stand there anyway.
TEST_F(SmallCityTest, SignsStandBehindParkedCars)
{
    Build("street \"Main\" parking=Both -100,0 100,0\n");
    ASSERT_FALSE(Roads().bays.empty());
    for (const city::Bay& bay : Roads().bays)
        for (const float along : {-2.5f, 0.0f, 2.5f})
        {
            const Vector3 place = bay.position + bay.way * along;
            const Object& sign = Instantiate(*resources::Load<Object>("Props/Sign"), place, LookRotation(-bay.way));
            EXPECT_GT(std::abs(sign.Position().z) - std::abs(place.z), city::Bay::Width / 2);
        }
}

TEST_F(SmallCityTest, NoTreeHidesTheSignOfALevel)
{
    Build("street \"Main\" trees=Plants/Tree -100,0 100,0\n");
    const auto hasTrees = [](Vector3 place) {
        constexpr float Near = 8; // metres
        return !physics::OverlapSphere(place, Near, LayerMask::Of({"Trees"})).empty();
    };
    constexpr Vector3 Before{5, 0, -5}, Behind{45, 0, -5}, Opposite{5, 0, 5};
    ASSERT_TRUE(hasTrees(Before));
    Instantiate(*resources::Load<Object>("Props/Sign"), {20, 0.15f, -4.8f}, LookRotation({-1, 0, 0}));
    Frames(1);
    EXPECT_FALSE(hasTrees(Before));
    EXPECT_TRUE(hasTrees(Behind));
    EXPECT_TRUE(hasTrees(Opposite));
}

// Its signs stand round the corner.
TEST_F(SmallCityTest, NoTreeHidesThatAStreetIsClosedToWhoeverTurnsRight)
{
    Build("street \"Main\" trees=Plants/Tree -100,0 100,0\n"
          "street \"Mill\" kind=OneWay 0,-90 0,0\n");
    const auto trees = [](float x, float z) {
        return physics::OverlapSphere({x, 0, z}, 9, LayerMask::Of({"Trees"})).size();
    };
    EXPECT_EQ(trees(-27, -5), 0u);
    EXPECT_GT(trees(-50, -5), 0u);
    EXPECT_GT(trees(18, -5), 0u);
    EXPECT_GT(trees(-27, 5), 0u);
}

TEST_F(SmallCityTest, NoTreeHidesASpotFromWhoeverComes)
{
    Build("street \"Main\" parking=Right trees=Plants/Tree -100,0 100,0\n");
    const auto trees = [](const city::Bay& bay, float from, float to) {
        size_t found = 0;
        for (float along = from; along <= to; along += 2)
            found += physics::OverlapSphere(bay.position + bay.way * along, 3, LayerMask::Of({"Trees"})).size();
        return found;
    };
    const auto& bays = Roads().bays;
    const auto bay = std::ranges::find_if(
        bays, [&](const city::Bay& each) { return std::abs(each.position.x) < 20 && trees(each, -40, 0) > 0; });
    ASSERT_NE(bay, bays.end());
    Instantiate(*resources::Load<Object>("Goals/ParkingBay"), bay->position,
                LookRotation(bay->way) * AngleAxis(-90, Up));
    Frames(1);
    EXPECT_EQ(trees(*bay, -40, 0), 0u);
    EXPECT_GT(trees(*bay, 20, 60), 0u);
}

TEST_F(SmallCityTest, ASignOfALevelStandsBeforeTheLampThatWouldHideIt)
{
    Build("street \"Main\" lamps=false -100,0 100,0\n");
    const auto lamp = resources::Load<Object>("Props/StreetLamp"), sign = resources::Load<Object>("Props/Sign");
    const auto put = [&](float x) {
        return Instantiate(*sign, {x, 0.15f, -4.6f}, LookRotation({-1, 0, 0})).Position();
    };
    for (const auto& [x, hides] : {std::pair(20.0f, -4.55f), {60.0f, -4.15f}}) // its middle, and one edge
    {
        Instantiate(*lamp, {x - 2, 0.15f, hides}, LookRotation({0, 0, 1}));
        Frames(1);
        const Vector3 moved = put(x);
        EXPECT_LT(moved.x, x - 2.5f);
        EXPECT_GT(moved.x, x - 6);
        EXPECT_NEAR(moved.z, -4.6f, 0.1f);
    }
    EXPECT_NEAR(put(-30).x, -30, 0.01f);
}
