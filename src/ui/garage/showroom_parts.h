// Small parts for scenes that show cars: each does one thing, and needs no garage.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/render/material.h"
#include "engine/ui/box.h"

#include <optional>

// Writes how many stars a car takes into its first child. The badge of the fourth car goes once that one is there.
class StarsRequired : public Component
{
    COMPONENT(StarsRequired)

public:
    int starsRequiredForThisCar = 0;
    bool isCar4Stars = false;

    void Require(int stars);

private:
    void OnEnable() override;
    void OnStart() override;
};

// Shows the car that was chosen last.
class CarChanger : public Component
{
    COMPONENT(CarChanger)

public:
    std::vector<Ref<Object>> cars; // none for those that are still to come

    void Choose(int number, Object& car);

private:
    void OnStart() override;
};

// Moves a column of buttons of the same height, the first one lowest, behind its window.
class CarCategoryScrolling : public Component
{
    COMPONENT(CarCategoryScrolling)

public:
    Ref<engine::Box> carCategoryScrollingPanel;
    std::vector<Ref<Object>> categoryButtons;
    float glide = 0;     // seconds for most of the way
    Event<int> scrolled; // by a step; after the last button comes the first

    void SnapToElement(int element);
    void CategoryScrollDown() { Scroll(1); }
    void CategoryScrollUp() { Scroll(-1); }

private:
    void OnLateFrame() override;
    float Height() const;
    void Scroll(float way);

    std::optional<float> place; // to which it glides
};

// The middle around which a camera goes, as the player drags it or holds A or D: to all sides, and up to a view from above.
class DragMouseOrbit : public Component
{
    COMPONENT(DragMouseOrbit)

public:
    float sensitivity = 0.16f; // degrees for each pixel, of 1920 across the screen
    float keySpeed = 110;      // degrees a second
    float smoothing = 10;      // parts of the way in a second

    bool IsTurned() const { return isTurned; } // by the player, in this frame
    void LookFromFront();
    void ResetCam(); // back to the first scene, when the camera has had its time
    void Back();

private:
    void OnFrame() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer&) override { isRotating = false; }

    Vector2 Dragged();
    Vector2 WayOfKeys() const;

    Vector2 mouseReference;
    bool isRotating = false, isTurned = false;
    Vector2 wanted{0}, shown{0}; // degrees: its tilt, and how far round it is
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
