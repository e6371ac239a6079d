#include "framework/components/animator_components.h"

#include "engine/animation/animator.h"
#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(SetAnimatorStartValues, IntValueNames, IntValueValues)
SCENE_FIELDS(SetBoolOnce, Animator, Name, Value)
SCENE_FIELDS(SetTriggerOnce, Animator, Trigger)

void SetAnimatorStartValues::OnCreate()
{
    auto* animator = Get<Animator>();
    if (animator && !IntValueNames.empty() && !IntValueValues.empty())
        animator->SetInteger(IntValueNames[0], IntValueValues[0]);
}

void SetBoolOnce::RunOnceMethod()
{
    if (Animator) Animator->SetBool(Name, Value);
}

void SetTriggerOnce::RunOnceMethod()
{
    if (Animator) Animator->SetTrigger(Trigger);
}

}
