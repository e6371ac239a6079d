// Somebody of the town. Gives the parts of People/Person, which all people share with their movements, the looks of one.
#pragma once

#include "engine/animation/animator_controller.h"
#include "engine/render/mesh_renderer.h"

class Person : public Component
{
    COMPONENT(Person)

public:
    Ref<Model> model;

private:
    void OnCreate() override;
};

// For a state of somebody's animation: takes him ahead.
class Striding : public StateBehaviour
{
    SCENE_CLASS(Striding)

public:
    float speed = 1.3f; // metres per second of somebody who is not scaled; below 0: backwards

private:
    void OnUpdate(Animator& person) override;
};

// The way that somebody with this pace gets in this frame.
float StrideOf(const Animator& person, float speed);
