/*
 * Paints the umbrella and, in each late frame, bends the right arm of its parent, whose parts are
 * looked up once on creation.
 */
#include "traffic/people/umbrella.h"

#include "engine/core/field_types.h"
#include "engine/render/light.h"

SCENE_FIELDS(Umbrella, colors, color, onlyInRain)

void Umbrella::Choose(int which)
{
    // Without colors the modulo below would divide by zero. Numbers past the end wrap: 7 of 3
    // colors takes index 1.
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
    Choose(color);
}

void Umbrella::OnStart()
{
    if (onlyInRain && WetGround::Current() == 0) Owner().SetActive(false);
}

void Umbrella::OnLateFrame()
{
    if (!arm || !forearm || !arm->IsActive()) return; // far away the arm can't be seen
    arm->SetLocalRotation(AngleAxis(-25, Right));
    forearm->SetLocalRotation(AngleAxis(-95, Right));
}
