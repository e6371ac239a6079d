// Give an animator its parameters when an object comes up.
#pragma once

#include "framework/utilities/run_on_state.h"

#include <string>
#include <vector>

namespace engine
{
class Animator;
}

namespace framework
{

// On the object of the animator. Only the first name gets its value.
class SetAnimatorStartValues : public Component
{
    COMPONENT(SetAnimatorStartValues)

public:
    std::vector<std::string> IntValueNames;
    std::vector<int> IntValueValues;

private:
    void OnCreate() override;
};

// The first time only, for each installation.
class SetBoolOnce : public RunOnce
{
    COMPONENT(SetBoolOnce)

public:
    Ref<engine::Animator> Animator;
    std::string Name;
    bool Value = false;

private:
    void RunOnceMethod() override;
};

class SetTriggerOnce : public RunOnce
{
    COMPONENT(SetTriggerOnce)

public:
    Ref<engine::Animator> Animator;
    std::string Trigger;

private:
    void RunOnceMethod() override;
};

}
