// People who get into cars, as older scenes have them.
#pragma once

#include "engine/animation/animator.h"
#include "vehicle/characters/character_toggle_mesh.h"

namespace YVBScripts
{

class CharacterToggleMesh : public PersonMeshes
{
    COMPONENT_AS(CharacterToggleMesh, "YVBScripts::CharacterToggleMesh")

public:
    void Toggle(bool on) { ShowMeshes(on); }
};

}

// On a state of an animation.
class CharacterInGameSmb : public StateBehaviour
{
    SCENE_CLASS(CharacterInGameSmb)
    void OnEnter(Animator& person) override;
};
