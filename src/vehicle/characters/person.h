// A person of the town. Gives the parts of People/Person, which all people share with their movements, the looks of one;
// and far from the camera it shows a single small figure in their place, so that a city can be full of people.
#pragma once

#include "engine/animation/animator.h"
#include "engine/render/mesh_renderer.h"

class Person : public Component
{
    COMPONENT(Person)

public:
    Ref<Model> model;
    Ref<MeshRenderer> farFigure;
    float detail = 1;   // of the near parts, as MeshRenderer has it
    bool isLed = false; // moved by another component: the animations only take the steps

    void LookLike(const Ref<Model>& other);

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void ShowNear(bool on);
    void StepFar();

    std::vector<Ref<Component>> nearParts;
    Ref<MeshRenderer> middle; // of the near parts
    bool isNear = true;
    Vector3 last{0};  // place
    float walked = 0; // metres
};

// For a state of a person's animation: takes the person ahead.
class Striding : public StateBehaviour
{
    SCENE_CLASS(Striding)

public:
    float speed = 1.3f; // metres per second of a person who is not scaled; below 0: backwards

private:
    void OnUpdate(Animator& person) override;
};

// The way that a person with this pace gets in this frame.
float StrideOf(const Animator& person, float speed);
