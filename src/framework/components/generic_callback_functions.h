// Operations for the events of buttons and animations.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

namespace framework
{

class GenericCallbackFunctions : public Component
{
    COMPONENT(GenericCallbackFunctions)

public:
    Ref<Object> Target; // none: its own object

    void DestroyGameObject();
    void DestroyParentGameObject();
    void DisableGameObject();
    void EnableGameObject();
    void LevelStarted(); // starts the level

private:
    void OnCreate() override;
};

}
