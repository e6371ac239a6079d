// Bullet, the physics library, and the conversion between its types and ours. Only source files of this folder see it.
#pragma once

#include "engine/core/math.h"

#include <btBulletDynamicsCommon.h>

namespace engine::physics
{

inline btVector3 ToBullet(Vector3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(Quaternion q) { return {q.x, q.y, q.z, q.w}; }
inline btTransform ToBullet(Vector3 position, Quaternion rotation)
{
    return btTransform(ToBullet(rotation), ToBullet(position));
}

inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quaternion FromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

// What a ray callback has to know before the broadphase follows it.
inline void Aim(btBroadphaseRayCallback& callback, const btVector3& from, const btVector3& to)
{
    callback.m_lambda_max = from.distance(to);
    for (int i = 0; i < 3; ++i)
    {
        const btScalar way = to[i] - from[i];
        callback.m_rayDirectionInverse[i] = way == 0 ? BT_LARGE_FLOAT : callback.m_lambda_max / way;
        callback.m_signs[i] = way < 0;
    }
}

}
