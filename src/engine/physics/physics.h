// Scene queries to the physics world: raycast, sphere cast, overlap test.
#pragma once

#include "engine/core/layers.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"
#include "engine/physics/collider.h"

#include <limits>
#include <optional>
#include <vector>

namespace engine::physics
{

enum class Triggers { Ignored, Hit };

struct Hit
{
    Ref<Collider> collider;
    Vector3 point;
    Vector3 normal;
    float distance = 0;
};

inline constexpr float Far = std::numeric_limits<float>::infinity();

// The nearest hit. A ray that begins inside a collider does not hit it.
std::optional<Hit> Raycast(Ray ray, float length = Far, LayerMask layers = {}, Triggers triggers = Triggers::Ignored);
std::vector<Hit> RaycastAll(Ray ray, float length = Far, LayerMask layers = {},
                            Triggers triggers = Triggers::Ignored); // nearest first
std::optional<Hit> SphereCast(Ray ray, float radius, float length = Far, LayerMask layers = {},
                              Triggers triggers = Triggers::Ignored);
std::vector<Hit> SphereCastAll(Ray ray, float radius, float length = Far, LayerMask layers = {},
                               Triggers triggers = Triggers::Ignored);
std::vector<Collider*> OverlapSphere(Vector3 center, float radius, LayerMask layers = {},
                                     Triggers triggers = Triggers::Hit);

void SetGravity(Vector3 gravity);

// For workers that make a large model: its triangles are then sorted before colliders show it, for as long as what
// this returns is kept.
std::shared_ptr<const void> SortTriangles(const Model& model);

}
