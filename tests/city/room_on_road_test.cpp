#include "engine/core/assets.h"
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
