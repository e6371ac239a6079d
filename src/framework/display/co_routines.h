// Routines that move objects and call back. Start them on a component: StartRoutine(CoRoutines::Scale(...)).
//
// Durations are seconds of game time. An object that is destroyed meanwhile ends its routine.
#pragma once

#include "engine/core/object.h"
#include "engine/core/routine.h"

#include <functional>

namespace framework::CoRoutines
{

using Target = Ref<Object>;

// Without a delay it calls at once.
Routine DelayedCallback(float delay, std::function<void()> callback);

Routine MoveToPosition(Target object, Vector3 position, float duration);
Routine DelayedMoveToPosition(float wait, Target object, Vector3 position, float duration);
Routine MoveToPositionAndBack(Target object, Vector3 position, float duration); // each way
Routine MoveToPositionAndScale(Target object, Vector3 position, Vector3 scale, float duration);
Routine Scale(Target object, Vector3 scale, float duration);
Routine ScaleThenDestroy(Target object, Vector3 scale, float duration);

}
