#include "ui/helpers/displays.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/render/mesh_renderer.h"

SCENE_FIELDS(DisableOnTOuch)
SCENE_FIELDS(RotateObject, spinSpeed)
SCENE_FIELDS(BarPanel, BarsPanel, BarOn, BarOff)
SCENE_OPERATIONS(BarPanel, SetBars)

void DisableOnTOuch::OnTriggerEnter(Collider& other)
{
    auto* shown = Get<MeshRenderer>();
    if (shown && other.Owner().HasTag("Car")) shown->SetEnabled(false);
}

void RotateObject::OnFrame()
{
    Owner().SetLocalRotation(Owner().LocalRotation() * AngleAxis(spinSpeed * time::Delta(), Vector3(0, 0, 1)));
}

void BarPanel::OnCreate()
{
    if (!BarsPanel) return;
    for (Object* bar : BarsPanel->Children())
        if (auto* image = bar->Get<Image>()) Bars.emplace_back(image);
}

void BarPanel::SetBars(int value)
{
    if (value > std::ssize(Bars)) return;
    for (int i = 0; i < std::ssize(Bars); ++i)
        if (BarOn)
            Bars[i]->SetSprite(i < value ? BarOn : BarOff);
        else
            Bars[i]->Owner().Children().back()->SetActive(i < value);
}
