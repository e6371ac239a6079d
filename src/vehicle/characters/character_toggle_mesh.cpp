/*
 * Hides a person by switching off the objects that carry the meshes and the direct children, while
 * the animator's own object stays on unless Hide is called.
 */
#include "vehicle/characters/character_toggle_mesh.h"

SCENE_OPERATIONS(QPTScripts::CharacterToggleMesh, ToggleCharacter, Show, Hide, ReSetPosition, ReSetRotation)

void PersonMeshes::OnCreate()
{
    // A mesh on this very object is left out, since switching it off would stop the animator too.
    for (MeshRenderer* mesh : Owner().GetAllInChildren<MeshRenderer>(true))
        if (&mesh->Owner() != &Owner()) meshes.push_back(mesh);
}

void PersonMeshes::ShowMeshes(bool on)
{
    for (const auto& mesh : meshes)
        if (mesh) mesh->Owner().SetActive(on);
}

namespace QPTScripts
{

void CharacterToggleMesh::ToggleCharacter(bool value)
{
    isShown = value;
    ShowMeshes(value);
    for (Object* child : Owner().Children()) child->SetActive(value);
}

void CharacterToggleMesh::Show()
{
    ToggleCharacter(true);
    Owner().SetActive(true);
}

void CharacterToggleMesh::Hide()
{
    ToggleCharacter(false);
    Owner().SetActive(false);
}

void CharacterToggleMesh::ReSetPosition() { Owner().SetLocalPosition(Vector3(0)); }

void CharacterToggleMesh::ReSetRotation(float angle)
{
    // Multiplied onto the present rotation, so repeated calls add up.
    Owner().SetLocalRotation(Owner().LocalRotation() * AngleAxis(angle, Up));
}

}
