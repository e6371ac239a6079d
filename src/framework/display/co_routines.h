// Routines that move objects and call back. Start them on a component: StartRoutine(CoRoutines::Scale(...)).
//
// Durations are seconds of game time. An object that is destroyed meanwhile ends its routine.
#pragma once

#include "engine/core/object.h"
#include "engine/core/routine.h"

#include <functional>

namespace framework::CoRoutines
{

using Target = engine::Ref<engine::Object>;

// Without a delay it calls at once.
engine::Routine DelayedCallback(float delay, std::function<void()> callback);

engine::Routine MoveToPosition(Target object, engine::Vector3 position, float duration);
engine::Routine DelayedMoveToPosition(float wait, Target object, engine::Vector3 position, float duration);
engine::Routine MoveToPositionAndBack(Target object, engine::Vector3 position, float duration); // each way
engine::Routine MoveToPositionAndScale(Target object, engine::Vector3 position, engine::Vector3 scale, float duration);
engine::Routine Scale(Target object, engine::Vector3 scale, float duration);
engine::Routine ScaleThenDestroy(Target object, engine::Vector3 scale, float duration);

}
