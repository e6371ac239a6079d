#include "engine/core/assets.h"
#include "support/engine_test.h"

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
