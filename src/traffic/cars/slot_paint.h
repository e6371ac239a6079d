// Paints a car by the places of its materials: one of several paints, with the decal that goes with it.
#pragma once

#include "engine/render/mesh_renderer.h"

class SlotPaint : public engine::Component
{
    COMPONENT(SlotPaint)

public:
    using Materials = std::vector<engine::Ref<engine::Material>>;

    engine::Ref<engine::MeshRenderer> body, leftDoor, rightDoor; // none: not painted
    Materials myMaterials, myDecalMaterials;                     // by colour; without decals, theirs stay
    int myMaterialNumInOrder = 0, myDecalMaterialNum = 0;        // places on the body
    int leftDoorMaterilNum = 0, rightDoorMaterialNum = 0;
    engine::Ref<engine::Object> HeadLight, TailLight;

    void SwitchColor(int num);
    // Those that are given by chance: all but the last.
    int ColorCount() const { return std::max<int>(static_cast<int>(myMaterials.size()) - 1, 1); }

protected:
    void LightForTheScene(); // lit where it is night
};
