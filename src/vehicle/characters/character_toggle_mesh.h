// Show and hide a person without switching off the object that animates it.
#pragma once

#include "engine/render/mesh_renderer.h"

#include <vector>

// What both kinds know: everything of the person that can be seen.
class PersonMeshes : public Component
{
protected:
    void OnCreate() override;
    void ShowMeshes(bool on);

private:
    std::vector<Ref<MeshRenderer>> meshes;
};

namespace QPTScripts
{

// For people who get into cars: stands on the object of their animator.
class CharacterToggleMesh : public PersonMeshes
{
    COMPONENT_AS(CharacterToggleMesh, "QPTScripts::CharacterToggleMesh")

public:
    static const std::vector<CharacterToggleMesh*>& All() { return all; }
    bool IsShown() const { return isShown; } // not during a ride: another figure sits in the car

    void ToggleCharacter(bool value);
    void Show(); // and the object itself
    void Hide();
    void ReSetPosition();
    void ReSetRotation(float angle); // turns by it

private:
    void OnEnable() override { all.push_back(this); }
    void OnDisable() override { std::erase(all, this); }

    bool isShown = true;
    static inline std::vector<CharacterToggleMesh*> all;
};

}
