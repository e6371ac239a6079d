/*
 * Frames a car by moving the camera back along its own axis, and by lifting and tilting the object
 * above it. Each frame measures the car, derives a picture height and a distance from it, and goes
 * there: at once without a CarShowcase, gradually with one. With a showcase and rotateAround,
 * framing ends once the settle time is over, and the topmost object turns instead. Nothing moves
 * while there is no VehicleCharacterSettings.
 */
#include "older/view/auto_adjust_camera.h"

#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/cameras/car_showcase.h"
#include "vehicle/characters/vehicle_character_settings.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(AutoAdjustCamera, CarSpawnPoint, margin, heightFactor, rotationFactor, distanceMultiplier, minAspect,
             maxAspect, rotateAround, speed)

namespace
{

constexpr float WideScreen = 1.4f; // width / height
constexpr float SettleTime = 2;    // seconds until the car fills the picture

}

void AutoAdjustCamera::OnStart()
{
    InitialCamRot = Tilt().Angles();
    // The multiplier from the scene is kept on narrow screens only: 1024 x 768 stays below 1.4 and
    // keeps it, 1920 x 1080 gets 1.
    if (screen::Width() > screen::Height() * WideScreen) distanceMultiplier = 1;
    StartRoutine(Settle());
}

Routine AutoAdjustCamera::Settle()
{
    co_await Seconds(SettleTime);
    adjusted = true;
}

AutoAdjustCamera::Subject AutoAdjustCamera::FindSubject()
{
    Subject subject;
    const auto take = [&](const Bounds& body) {
        // Extents are half sizes. A car with 2.4 along z and 0.7 along y has a ratio of 3.43,
        // which the default limits cut to 2.5.
        const float aspect = Clamp(body.extents.z / body.extents.y, minAspect, maxAspect);
        subject = {aspect, body.extents.z * 2, body.extents.y};
    };
    const std::vector<CarShowcase*> showcases = CarShowcase::All();
    if (!showcases.empty())
    {
        margin = showcases.front()->GarageCamMargin;
        heightFactor = showcases.front()->HeightOffset;
        take(showcases.back()->GetCurrentCarBounds());
    }
    const auto* car = CarSpawnPoint ? CarSpawnPoint->GetInChildren<Cars>() : nullptr;
    if (!car) return subject;
    // A car at the spawn point replaces the bounds from a showcase, but margin and height still
    // come from the showcase while one is open.
    take(BodyBounds(car));
    const auto record = CarDynamicData::Find(car->carName);
    if (showcases.empty() && record)
    {
        margin = record->GarageCamMargin;
        heightFactor = record->heightOffset;
    }
    return subject;
}

float AutoAdjustCamera::FieldOfView() const
{
    const std::vector<CarShowcase*> showcases = CarShowcase::All();
    return showcases.empty() ? Get<Camera>()->fieldOfView : showcases.front()->newFOV;
}

void AutoAdjustCamera::OnFrame()
{
    if (!VehicleCharacterSettings::Instance()) return;
    const bool isSmooth = !CarShowcase::All().empty();
    if (isSmooth && rotateAround && adjusted)
    {
        Turn().SetRotation(AngleAxis(speed * time::Delta(), Up) * Turn().Rotation());
        return;
    }
    const Subject subject = FindSubject();
    // A length of 4.8, a margin of 1 and an aspect of 2.5 give a height of 1.92. At a field of
    // view of 60 degrees that height fills the picture from 0.96 / tan(30°), about 1.66 away.
    const float height = subject.length * margin / subject.aspect;
    const float distance = height / 2 * distanceMultiplier / std::tan(glm::radians(FieldOfView()) / 2);
    // With a showcase, a frame of 0.02 seconds covers 2 percent of the way that is left.
    const float share = isSmooth ? Clamp01(time::Delta()) : 1;
    Owner().SetLocalPosition(Lerp(Owner().LocalPosition(), Vector3(0, 0, -distance), share));
    const Vector3 place = Tilt().Position();
    Tilt().SetPosition({place.x, Lerp(place.y, subject.halfHeight - heightFactor, share), place.z});

    // Height over distance serves as an angle in radians: 1.92 / 1.66 with a factor of 0.2 is
    // about 13 degrees. It is added to the angles from the start, not the current ones, so it
    // doesn't pile up from frame to frame.
    const float angle = glm::degrees(height * rotationFactor / distance);
    if (angle > 0) Tilt().SetAngles({InitialCamRot.x + angle, InitialCamRot.y, InitialCamRot.z});
}
