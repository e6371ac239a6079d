// To put a car on show, derive from this: the garage, the showroom after a level, the main menu. It tells the
// AutoAdjustCamera which car that is, and how to frame it.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"

class CarShowcase : public Component
{
public:
    enum class Place { Garage, LevelEnd, MainMenu };

    // Those that there are now, in the order of their places.
    static std::vector<CarShowcase*> All();

    float GarageCamMargin = 0, HeightOffset = 0; // of the car on show, from its record
    float newFOV = 60;                           // degrees that the picture glides to
    bool AutoAdjustCam = false;                  // the AutoAdjustCamera alone places the camera

    // Of the car on show, or of the newest one that there is.
    Bounds GetCurrentCarBounds() const;
    float GetCurrentCarLength() const { return GetCurrentCarBounds().extents.z * 2; }
    float GetCurrentVehicleAspect() const; // length / height

protected:
    explicit CarShowcase(Place place) : place(place) {}
    virtual Object* CurrentCar() const = 0; // none while it comes

    // A class that overrides one of these calls it too.
    void OnCreate() override;
    void OnDestroy() override;

private:
    Place place;
};
