// Operations for the events of buttons and animations.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

namespace framework
{

class GenericCallbackFunctions : public engine::Component
{
    COMPONENT(GenericCallbackFunctions)

public:
    engine::Ref<engine::Object> Target; // none: its own object

    void DestroyGameObject();
    void DestroyParentGameObject();
    void DisableGameObject();
    void EnableGameObject();
    void LevelStarted(); // starts the level

private:
    void OnCreate() override;
};

}
