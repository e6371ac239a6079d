#include "ui/garage/showroom_parts.h"

#include "core/state/game_constants.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/input/pointer.h"
#include "engine/render/mesh_renderer.h"
#include "engine/storage/stored.h"
#include "engine/ui/text.h"

SCENE_FIELDS(StarsRequired, starsRequiredForThisCar, isCar4Stars)
SCENE_FIELDS(CarChanger, cars)
SCENE_FIELDS(CarCategoryScrolling, carCategoryScrollingPanel, categoryButtons)
SCENE_NEEDS(CarCategoryScrolling, carCategoryScrollingPanel)
SCENE_OPERATIONS(CarCategoryScrolling, SnapToElement, CategoryScrollDown, CategoryScrollUp)
SCENE_FIELDS(DragMouseOrbit, sensitivity, smoothing)
SCENE_OPERATIONS(DragMouseOrbit, ResetCam, Back)
SCENE_FIELDS(RotateCar, spawnPoint, carcanvas, YAngle)
SCENE_NEEDS(RotateCar, spawnPoint)
SCENE_OPERATIONS(RotateCar, ResetRoration, EnableScript, EnableCarCanvas, DisableScript)
SCENE_FIELDS(GarageColors, garage1, garage2, garage3, garage4, garage1Colors, garage2Colors, garage3Colors,
             garage4Colors)
SCENE_NEEDS(GarageColors, garage1, garage2, garage3, garage4)

namespace
{
Stored<int> ChosenCar{"Car", 0}, FourthCar{"car4", 0};
}

void StarsRequired::OnEnable()
{
    if (isCar4Stars && FourthCar == 1) Owner().SetActive(false);
}

void StarsRequired::OnStart()
{
    const auto& children = Owner().Children();
    auto* text = children.empty() ? nullptr : children.front()->Get<Text>();
    if (text) text->SetText(starsRequiredForThisCar);
}

void CarChanger::OnStart()
{
    if (ChosenCar >= 0 && ChosenCar < std::ssize(cars)) cars[ChosenCar]->SetActive(true);
}

float CarCategoryScrolling::Height() const
{
    const auto* box = categoryButtons.empty() ? nullptr : categoryButtons.front()->Get<Box>();
    return box ? box->size.y : 0;
}

void CarCategoryScrolling::SnapToElement(int element)
{
    carCategoryScrollingPanel->position.y = -Height() * static_cast<float>(element);
}

void CarCategoryScrolling::Scroll(float way)
{
    constexpr float Step = 1 / 1.2f; // of a button: the next one peeps in
    carCategoryScrollingPanel->position.y += way * Height() * Step;
}

void DragMouseOrbit::OnPointerDown(const Pointer& pointer)
{
    isRotating = true;
    mouseReference = pointer.position;
}

void DragMouseOrbit::OnFrame()
{
    constexpr float Steepest = 30; // degrees
    const auto& touches = input::Touches();
    if (touches.empty()) return;
    const auto& [finger, position, delta, phase] = touches.front();
    if (phase == input::Phase::Began)
    {
        const auto constants = GameConstants::Instance();
        isRotating |= constants && constants->currentScene == GameConstants::Scenes::CAR_SELECT;
        mouseReference = position;
    }
    if (isRotating)
    {
        const Vector2 way = (position - mouseReference) * sensitivity;
        const Vector3 now = Owner().Angles();
        const float tilt = now.x > 180 ? now.x - 360 : now.x;
        const Vector3 from(tilt, now.y, now.z), to(Clamp(tilt - way.y, 0.0f, Steepest), now.y + way.x, now.z);
        Owner().SetAngles(Lerp(from, to, Clamp01(smoothing * time::Delta())));
        mouseReference = position;
    }
    if (phase == input::Phase::Ended) isRotating = false;
}

void DragMouseOrbit::ResetCam() { CallLater("Back", 1.1f); }
void DragMouseOrbit::Back() { scenes::Load(KRVGameConstants::Main_Menu()); }

void RotateCar::OnFrame()
{
    spawnPoint->SetLocalRotation(spawnPoint->LocalRotation() * AngleAxis(YAngle * time::Delta(), Up));
}

void RotateCar::ResetRoration() { spawnPoint->SetLocalAngles({}); }

void RotateCar::EnableCarCanvas()
{
    if (carcanvas) carcanvas->SetActive(true);
}

void RotateCar::DisableScript()
{
    ResetRoration();
    if (carcanvas) carcanvas->SetActive(false);
    SetEnabled(false);
}

void GarageColors::OnStart()
{
    if (garage1Colors.empty()) return;
    const auto scheme = static_cast<size_t>(random::Int(0, static_cast<int>(garage1Colors.size()) - 1));
    const std::pair<Ref<Object>, const Materials&> things[]{
        {garage1, garage1Colors}, {garage2, garage2Colors}, {garage3, garage3Colors}, {garage4, garage4Colors}};
    for (const auto& [thing, colors] : things) thing->Get<MeshRenderer>()->SetMaterial(0, colors.at(scheme));
}
