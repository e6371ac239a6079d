// Vectors, rotations and the small arithmetic that the whole game shares.
//
// Axes: x right, y up, z forward, left-handed. A positive turn about y turns to the right. Angles are degrees.
#pragma once

#include <cmath>
#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>
#include <limits>

namespace engine
{

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Matrix4 = glm::mat4;
using Quaternion = glm::quat;

inline constexpr Vector3 Right{1, 0, 0};
inline constexpr Vector3 Up{0, 1, 0};
inline constexpr Vector3 Forward{0, 0, 1};

// Red, green, blue and opacity, 0..1, in the screen's colour space.
struct Color
{
    float r = 1, g = 1, b = 1, a = 1;

    bool operator==(const Color&) const = default;
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    operator Vector4() const { return {r, g, b, a}; }
};

inline Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }

// A rectangle with its lowest corner first; y grows upwards.
struct Rect
{
    float x = 0, y = 0, width = 0, height = 0;

    bool operator==(const Rect&) const = default;
    bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    Vector2 Size() const { return {width, height}; }
};

struct Ray
{
    Vector3 origin;
    Vector3 direction{0, 0, 1};
};

// An axis-aligned box.
struct Bounds
{
    Vector3 center;
    Vector3 extents; // half the size

    Vector3 Min() const { return center - extents; }
    Vector3 Max() const { return center + extents; }
};

// Around what fills the box, once it stands there.
inline Bounds Transformed(const Bounds& box, const Matrix4& place)
{
    const Vector3 extents = glm::abs(Vector3(place[0])) * box.extents.x + glm::abs(Vector3(place[1])) * box.extents.y +
                            glm::abs(Vector3(place[2])) * box.extents.z;
    return {Vector3(place * Vector4(box.center, 1)), extents};
}

template <class T>
T Clamp(T value, T low, T high)
{
    return value < low ? low : value > high ? high : value;
}
inline float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }

// The way from a to b, with t held within 0..1.
inline float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }
inline Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * Clamp01(t); }
inline Color Lerp(Color a, Color b, float t)
{
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

// Where value lies between a and b, 0..1.
inline float InverseLerp(float a, float b, float value) { return a == b ? 0 : Clamp01((value - a) / (b - a)); }

// One step of at most `most` from a towards b.
inline float MoveToward(float a, float b, float most)
{
    return std::abs(b - a) <= most ? b : a + (b > a ? most : -most);
}
inline Vector3 MoveToward(Vector3 a, Vector3 b, float most)
{
    Vector3 way = b - a;
    float length = glm::length(way);
    return length <= most || length == 0 ? b : a + way / length * most;
}

// Wraps value into 0 <= value < length.
inline float Repeat(float value, float length)
{
    float rest = value - std::floor(value / length) * length;
    return rest >= length ? 0 : rest;
}

// The short way from one angle to another, -180..180.
inline float DeltaAngle(float from, float to)
{
    float turn = Repeat(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}
inline float LerpAngle(float a, float b, float t) { return a + DeltaAngle(a, b) * Clamp01(t); }

inline bool Approximately(float a, float b)
{
    return std::abs(a - b) <
           std::max(0.000001f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

// Eases a value towards its target like a damped spring; `velocity` is kept by the caller between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta,
                 float maxSpeed = std::numeric_limits<float>::infinity());
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float delta);

// Turns about z first, then x, then y.
Quaternion FromEuler(Vector3 degrees);
// The inverse of FromEuler; each angle within 0 <= angle < 360.
Vector3 ToEuler(Quaternion rotation);
Quaternion LookRotation(Vector3 forward, Vector3 up = Up);
// Scales, then turns, then moves.
Matrix4 PlaceOf(Vector3 position, Quaternion rotation, Vector3 scale);
inline Quaternion AngleAxis(float degrees, Vector3 axis) { return glm::angleAxis(glm::radians(degrees), axis); }

float Angle(Vector3 a, Vector3 b);
// The angle from a to b, positive when the turn about the axis is positive.
float SignedAngle(Vector3 a, Vector3 b, Vector3 axis);
// The vector with length 1, or zero where it has no length.
Vector3 Normalized(Vector3 v);

}
