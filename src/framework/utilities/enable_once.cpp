#include "framework/utilities/enable_once.h"

#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(EnableGameObjectOnce, Target)
SCENE_FIELDS(EnableComponentOnce, Target, Component)

void EnableGameObjectOnce::OnCreate()
{
    SetTarget(false);
    RunOnce::OnCreate();
}

void EnableGameObjectOnce::SetTarget(bool on)
{
    if (Target) Target->SetActive(on);
}

void EnableComponentOnce::OnCreate()
{
    SetTarget(false);
    RunOnce::OnCreate();
}

void EnableComponentOnce::SetTarget(bool on)
{
    if (!Target) return;
    for (auto& component : Target->Components())
        if (component->Class().name == Component) return component->SetEnabled(on);
}

}
