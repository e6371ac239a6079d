#pragma once

#include "engine/core/math.h"

#include <gtest/gtest.h>

inline void ExpectNear(engine::Vector3 a, engine::Vector3 b, float within = 0.01f)
{
    EXPECT_LT(glm::distance(a, b), within) << a.x << " " << a.y << " " << a.z;
}
