/*
 * Works out damped motion, rotations and angles. FromEuler and ToEuler share one order of turns, y
 * * x * z, and must change together. Normalized answers zero for a vector without length, which
 * LookRotation tests for and Angle lets through.
 */
#include "engine/core/math.h"

#include <algorithm>

namespace engine
{

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta, float maxSpeed)
{
    if (delta <= 0) return current;
    smoothTime = std::max(0.0001f, smoothTime);
    float omega = 2 / smoothTime;
    float x = omega * delta;
    // Approximates exp(-x), so that a long delta stays stable. From 0 at rest towards 10, with
    // smoothTime 1 and delta 0.1, x is 0.2, decay about 0.819, step -2 and the result about 0.17.
    float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float change = Clamp(current - target, -maxSpeed * smoothTime, maxSpeed * smoothTime);
    float from = current - change;
    float step = (velocity + omega * change) * delta;
    velocity = (velocity - omega * step) * decay;
    float result = from + (change + step) * decay;
    // Never swing past the target.
    if ((target > current) == (result > target))
    {
        result = target;
        velocity = 0;
    }
    return result;
}

Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float delta)
{
    Vector3 result;
    for (int i = 0; i < 3; ++i) result[i] = SmoothDamp(current[i], target[i], velocity[i], smoothTime, delta);
    return result;
}

Quaternion FromEuler(Vector3 degrees)
{
    return AngleAxis(degrees.y, Up) * AngleAxis(degrees.x, Right) * AngleAxis(degrees.z, Forward);
}

Matrix4 PlaceOf(Vector3 position, Quaternion rotation, Vector3 scale)
{
    Matrix4 place = glm::mat4_cast(rotation);
    // Scaling the columns stretches the object along its own axes, before the turn.
    for (int i = 0; i < 3; ++i) place[i] *= scale[i];
    place[3] = Vector4(position, 1);
    return place;
}

Vector3 ToEuler(Quaternion rotation)
{
    glm::mat3 m = glm::mat3_cast(glm::normalize(rotation)); // m[column][row]
    // With this order of turns the forward column's y is -sin x. Rounding may push it past 1,
    // where asin has no answer.
    float sinX = Clamp(-m[2][1], -1.0f, 1.0f);
    Vector3 radians;
    if (std::abs(sinX) < 0.99999f)
        radians = {std::asin(sinX), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])};
    else // looking straight up or down: the turns about y and z are one, given to y
        radians = {std::asin(sinX), std::atan2(-m[0][2], m[0][0]), 0};
    Vector3 degrees = glm::degrees(radians);
    return {Repeat(degrees.x, 360), Repeat(degrees.y, 360), Repeat(degrees.z, 360)};
}

Quaternion LookRotation(Vector3 forward, Vector3 up)
{
    Vector3 z = Normalized(forward);
    if (z == Vector3(0)) return Quaternion(1, 0, 0, 0);
    Vector3 x = Normalized(glm::cross(up, z));
    // Here up was zero or parallel to forward; the substitute is an axis that z can't be parallel
    // to.
    if (x == Vector3(0)) x = Normalized(glm::cross(std::abs(z.y) > 0.9f ? Forward : Up, z));
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

float Angle(Vector3 a, Vector3 b)
{
    // A vector without length gives a dot of 0, hence 90 degrees.
    return glm::degrees(std::acos(Clamp(glm::dot(Normalized(a), Normalized(b)), -1.0f, 1.0f)));
}

float SignedAngle(Vector3 a, Vector3 b, Vector3 axis)
{
    float angle = Angle(a, b);
    return glm::dot(axis, glm::cross(a, b)) < 0 ? -angle : angle;
}

Vector3 Normalized(Vector3 v)
{
    float length = glm::length(v);
    return length > 1e-12f ? v / length : Vector3(0);
}

}
