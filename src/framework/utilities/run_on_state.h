// Bases of components that do their work at a point of their life that the scene chooses.
#pragma once

#include "engine/core/component.h"

#include <string>

namespace framework
{

class RunOnState : public Component
{
    COMPONENT(RunOnState)

public:
    enum class RunType {
        OnAwake,
        OnEnable, // every time
        OnStart,
        OnUpdate,          // in every frame
        Periodically = 100 // from the start on, also while its object is hidden
    };
    RunType Run = RunType::OnAwake;
    float RunFrequency = 1; // seconds from one periodical run to the next

    void RunAgain() { RunMethod(); }

protected:
    virtual void RunMethod() = 0;

    // A class that overrides one of these calls it too.
    void OnCreate() override { RunAt(RunType::OnAwake); }
    void OnEnable() override { RunAt(RunType::OnEnable); }
    void OnStart() override;
    void OnFrame() override { RunAt(RunType::OnUpdate); }

private:
    void RunAt(RunType now)
    {
        if (Run == now) RunMethod();
    }
};

// Does its work once for each installation.
class RunOnce : public RunOnState
{
    COMPONENT(RunOnce)

public:
    std::string Key;            // the flag that remembers it
    std::string EnableAfterKey; // another flag that must be set before; empty: none

protected:
    virtual void RunOnceMethod() = 0;
    void RunMethod() final;
};

}
