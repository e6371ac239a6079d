#include "framework/components/generic_callback_functions.h"

#include "engine/core/field_types.h"
#include "framework/items/level_manager.h"

namespace framework
{

SCENE_FIELDS(GenericCallbackFunctions, Target)
SCENE_OPERATIONS(GenericCallbackFunctions, DestroyGameObject, DestroyParentGameObject, DisableGameObject,
                 EnableGameObject, LevelStarted)

void GenericCallbackFunctions::OnCreate()
{
    if (!Target) Target = Owner();
}

void GenericCallbackFunctions::DestroyGameObject()
{
    if (Target) Destroy(Target);
}

void GenericCallbackFunctions::DestroyParentGameObject()
{
    if (Target && Target->Parent()) Destroy(Target->Parent());
}

void GenericCallbackFunctions::DisableGameObject()
{
    if (Target) Target->SetActive(false);
}

void GenericCallbackFunctions::EnableGameObject()
{
    if (Target) Target->SetActive(true);
}

void GenericCallbackFunctions::LevelStarted()
{
    if (LevelManager* run = LevelManager::Instance()) run->StartLevel();
}

}
