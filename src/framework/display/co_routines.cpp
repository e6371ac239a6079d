#include "framework/display/co_routines.h"

#include "engine/core/time.h"

namespace framework::CoRoutines
{

using engine::Routine;
using engine::Vector3;

namespace
{
// Calls apply in every frame with the share of the duration that has passed, at last with 1.
Routine Advance(Target object, float duration, std::function<void(Object&, float share)> apply)
{
    for (float share = 0; share < 1;)
    {
        co_await NextFrame();
        if (!object) co_return;
        share = duration > 0 ? std::min(share + time::Delta() / duration, 1.0f) : 1;
        apply(*object, share);
    }
}
}

Routine DelayedCallback(float delay, std::function<void()> callback)
{
    if (!Approximately(delay, 0)) co_await Seconds(delay);
    if (callback) callback();
}

Routine MoveToPosition(Target object, Vector3 position, float duration)
{
    if (!object) co_return;
    co_await Advance(object, duration, [start = object->Position(), position](Object& o, float share) {
        o.SetPosition(Lerp(start, position, share));
    });
}

Routine Scale(Target object, Vector3 scale, float duration)
{
    if (!object) co_return;
    co_await Advance(object, duration, [start = object->LocalScale(), scale](Object& o, float share) {
        o.SetLocalScale(Lerp(start, scale, share));
    });
}

Routine MoveToPositionAndScale(Target object, Vector3 position, Vector3 scale, float duration)
{
    if (!object) co_return;
    co_await Advance(
        object, duration,
        [from = object->Position(), small = object->LocalScale(), position, scale](Object& o, float share) {
            o.SetPosition(Lerp(from, position, share));
            o.SetLocalScale(Lerp(small, scale, share));
        });
}

Routine DelayedMoveToPosition(float wait, Target object, Vector3 position, float duration)
{
    co_await Seconds(wait);
    co_await MoveToPosition(object, position, duration);
}

Routine MoveToPositionAndBack(Target object, Vector3 position, float duration)
{
    if (!object) co_return;
    const Vector3 start = object->Position();
    co_await MoveToPosition(object, position, duration);
    co_await MoveToPosition(object, start, duration);
}

Routine ScaleThenDestroy(Target object, Vector3 scale, float duration)
{
    co_await Scale(object, scale, duration);
    Destroy(object.Get());
}

}
