// Opacity, tint and touches of a whole branch of the interface. Groups within groups add up.
#pragma once

#include "engine/core/component.h"

namespace engine
{

class Group : public Component
{
    COMPONENT(Group)

public:
    float opacity = 1;
    bool interactable = true;  // off: the controls below show themselves disabled and do not react
    bool blocksPointer = true; // off: fingers reach what lies behind
    bool ignoresParents = false;

    // For scene data and animations.
    void SetOpacity(float value) { opacity = value; }
    void SetInteractable(bool value) { interactable = value; }
    void SetBlocksPointer(bool value) { blocksPointer = value; }
    // All three at once.
    void SetShown(bool shown);
};

}
