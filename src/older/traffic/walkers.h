// What moved about the town, or marked it, before the traffic had a road graph.
#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"

// Its object goes where it leaves the town.
class BoundaryScript : public Component
{
    COMPONENT(BoundaryScript)

private:
    void OnTriggerEnter(Collider& other) override;
};

// Pushed by physics from point to point. The next one is the number that the name of a trigger tagged "way" says.
class pedestrianNew : public Component
{
    COMPONENT(pedestrianNew)

public:
    std::vector<Ref<Object>> waypoints;
    int currentWaypoint = 0;

private:
    void OnFixedStep() override;
    void OnTriggerEnter(Collider& other) override;
};

// Two sets of a train's parts with the material of each. Nothing changes them yet.
class TrainColorChange : public Component
{
    COMPONENT(TrainColorChange)

public:
    Ref<Material> mat1, mat2;
    std::vector<Ref<MeshRenderer>> ren1, ren2;
};

// Marks cars that chase the player.
class Chaser : public Component
{
    COMPONENT(Chaser)
};
