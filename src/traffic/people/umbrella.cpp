#include "traffic/people/umbrella.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(Umbrella, colors)

void Umbrella::Choose(int which)
{
    if (colors.empty()) return;
    auto* renderer = Get<MeshRenderer>();
    renderer->colors = {{"Paint", colors[which % colors.size()]}};
    renderer->ApplyColors();
}

void Umbrella::OnCreate()
{
    Object* holder = Owner().Parent();
    arm = holder ? holder->Find("Hips/Chest/ArmRight") : nullptr;
    forearm = arm ? arm->Find("ForearmRight") : nullptr;
}

void Umbrella::OnLateFrame()
{
    if (!arm || !forearm || !arm->IsActive()) return; // far away nobody sees the arm
    arm->SetLocalRotation(AngleAxis(-25, Right));
    forearm->SetLocalRotation(AngleAxis(-95, Right));
}
