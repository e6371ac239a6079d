// Show an object, or switch a component on, the first time only.
#pragma once

#include "engine/core/object.h"
#include "framework/utilities/run_on_state.h"

namespace framework
{

class EnableGameObjectOnce : public RunOnce
{
    COMPONENT(EnableGameObjectOnce)

public:
    Ref<Object> Target;

private:
    void OnCreate() override;
    void RunOnceMethod() override { SetTarget(true); }
    void SetTarget(bool on);
};

class EnableComponentOnce : public RunOnce
{
    COMPONENT(EnableComponentOnce)

public:
    Ref<Object> Target;
    std::string Component; // the class of the target's component

private:
    void OnCreate() override;
    void RunOnceMethod() override { SetTarget(true); }
    void SetTarget(bool on);
};

}
