// Small parts for scenes that show cars: each does one thing, and needs no garage.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "engine/render/material.h"
#include "engine/ui/box.h"

// Writes how many stars a car takes into its first child. The badge of the fourth car goes once that one is there.
class StarsRequired : public Component
{
    COMPONENT(StarsRequired)

public:
    int starsRequiredForThisCar = 0;
    bool isCar4Stars = false;

private:
    void OnEnable() override;
    void OnStart() override;
};

// Shows the car that was chosen last.
class CarChanger : public Component
{
    COMPONENT(CarChanger)

public:
    std::vector<Ref<Object>> cars;

private:
    void OnStart() override;
};

// Moves a column of buttons of the same height behind its window.
class CarCategoryScrolling : public Component
{
    COMPONENT(CarCategoryScrolling)

public:
    Ref<engine::Box> carCategoryScrollingPanel;
    std::vector<Ref<Object>> categoryButtons;

    void SnapToElement(int element);
    void CategoryScrollDown() { Scroll(1); }
    void CategoryScrollUp() { Scroll(-1); }

private:
    float Height() const;
    void Scroll(float way);
};

// Lets the camera on this object look at a car from where the player drags it.
class DragMouseOrbit : public Component
{
    COMPONENT(DragMouseOrbit)

public:
    float sensitivity = 0.4f; // degrees for each pixel
    float smoothing = 10;     // parts of the way in a second

    void ResetCam(); // back to the first scene, when the camera has had its time
    void Back();

private:
    void OnFrame() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer&) override { isRotating = false; }

    Vector2 mouseReference;
    bool isRotating = false;
};

// A turntable, which an animation starts and stops together with the picture of the car on it.
class RotateCar : public Component
{
    COMPONENT(RotateCar)

public:
    Ref<Object> spawnPoint;
    Ref<Object> carcanvas; // may be missing
    float YAngle = 20;     // degrees a second

    void ResetRoration();
    void EnableScript() { SetEnabled(true); }
    void EnableCarCanvas();
    void DisableScript();

private:
    void OnFrame() override;
};

// Paints four things of a hall in one of several schemes, each time another one.
class GarageColors : public Component
{
    COMPONENT(GarageColors)

public:
    using Materials = std::vector<Ref<engine::Material>>;
    Ref<Object> garage1, garage2, garage3, garage4;
    Materials garage1Colors, garage2Colors, garage3Colors, garage4Colors; // the same scheme has the same place in all

private:
    void OnStart() override;
};
