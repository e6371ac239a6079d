#include "ui/garage/showroom_parts.h"

#include "core/state/game_constants.h"
#include "core/state/progress.h"
#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/input/pointer.h"
#include "engine/render/mesh_renderer.h"
#include "engine/storage/stored.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"

SCENE_FIELDS(StarsRequired, starsRequiredForThisCar, isCar4Stars)
SCENE_FIELDS(CarChanger, cars)
SCENE_FIELDS(CarCategoryScrolling, carCategoryScrollingPanel, categoryButtons, glide, scrolled)
SCENE_NEEDS(CarCategoryScrolling, carCategoryScrollingPanel)
SCENE_OPERATIONS(CarCategoryScrolling, SnapToElement, CategoryScrollDown, CategoryScrollUp)
SCENE_FIELDS(DragMouseOrbit, sensitivity, keySpeed, smoothing)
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

void StarsRequired::OnStart() { Require(starsRequiredForThisCar); }

void StarsRequired::Require(int stars)
{
    starsRequiredForThisCar = stars;
    const auto& children = Owner().Children();
    auto* text = children.empty() ? nullptr : children.front()->Get<Text>();
    if (text) text->SetText(starsRequiredForThisCar);
}

void CarChanger::OnStart()
{
    if (ChosenCar >= 0 && ChosenCar < std::ssize(cars) && cars[ChosenCar]) cars[ChosenCar]->SetActive(true);
}

void CarChanger::Choose(int number, Object& car)
{
    cars.resize(std::max(cars.size(), static_cast<size_t>(number) + 1));
    cars[static_cast<size_t>(number)] = car;
    ChosenCar = number;
    OnStart();
}

float CarCategoryScrolling::Height() const
{
    const auto* box = categoryButtons.empty() ? nullptr : categoryButtons.front()->Get<Box>();
    return box ? box->size.y : 0;
}

void CarCategoryScrolling::SnapToElement(int element)
{
    const float to = -Height() * static_cast<float>(element);
    if (glide <= 0 || !place) carCategoryScrollingPanel->position.y = to;
    place = to;
}

void CarCategoryScrolling::Scroll(float way)
{
    constexpr float Step = 1 / 1.2f; // of a button: the next one peeps in
    const float height = Height();
    const float to = place.value_or(carCategoryScrollingPanel->position.y) + way * height * Step;
    if (glide <= 0) carCategoryScrollingPanel->position.y = to;
    place = to;
    const int count = static_cast<int>(categoryButtons.size());
    if (height > 0) scrolled((static_cast<int>(std::round(-to / height)) % count + count) % count);
}

// In real time, as menus do.
void CarCategoryScrolling::OnLateFrame()
{
    float& y = carCategoryScrollingPanel->position.y;
    if (glide > 0 && place) y = Lerp(y, *place, 1 - std::exp(-2 * time::RealDelta() / glide));
}

void DragMouseOrbit::OnPointerDown(const Pointer& pointer)
{
    isRotating = true;
    mouseReference = pointer.position;
}

// Pixels that the first finger has gone since the last frame. What lies under a button or a window isn't dragged.
Vector2 DragMouseOrbit::Dragged()
{
    if (input::Touches().empty()) return Vector2(0);
    const auto& [finger, position, delta, phase] = input::Touches().front();
    if (phase == input::Phase::Began)
    {
        const auto constants = GameConstants::Instance();
        isRotating |= constants && constants->currentScene == GameConstants::Scenes::CAR_SELECT &&
                      ui::ObjectsAt(position).empty();
        mouseReference = position;
    }
    const Vector2 way = isRotating ? position - mouseReference : Vector2(0);
    mouseReference = position;
    if (phase == input::Phase::Ended) isRotating = false;
    return way;
}

Vector2 DragMouseOrbit::WayOfKeys() const
{
    const int key = input::IsKeyDown("D") - input::IsKeyDown("A");
    const Vector2 middle = Vector2(screen::Width(), screen::Height()) / 2.0f;
    return key && ui::ObjectsAt(middle).empty() ? Vector2(static_cast<float>(key) * keySpeed, 0) : Vector2(0);
}

void DragMouseOrbit::OnFrame()
{
    constexpr float Steepest = 30, Across = 1920; // degrees; pixels
    const float delta = time::Delta();
    const Vector2 way = Dragged() * sensitivity * Across / static_cast<float>(screen::Width()) + WayOfKeys() * delta;
    isTurned = way != Vector2(0);
    wanted = {Clamp(wanted.x - way.y, 0.0f, Steepest), wanted.y + way.x};
    shown = Lerp(shown, wanted, 1 - std::exp(-smoothing * delta));
    Owner().SetLocalAngles({shown, 0});
}

void DragMouseOrbit::LookFromFront() { wanted = shown = Vector2(0); }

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
