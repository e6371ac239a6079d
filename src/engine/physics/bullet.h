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

}
