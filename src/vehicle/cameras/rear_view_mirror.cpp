#include "vehicle/cameras/rear_view_mirror.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "engine/render/camera.h"
#include "engine/ui/box.h"
#include "engine/ui/image.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/cars.h"
#include "vehicle/my_car_control.h"

SCENE_FIELDS(RearViewMirror, RearviewCam, RearCamOffset)
SCENE_NEEDS(RearViewMirror, RearviewCam)

void RearViewMirror::OnStart()
{
    const auto* control = OpenScreens::Has(GameScreen::Level) ? FindComponent<MyCarControl>() : nullptr;
    const auto* car = control ? control->Get<Cars>() : nullptr;
    if (!car || !car->interiorPoint2) return;
    Object* place = control->Owner().Find("Mirror");
    mirror = Instantiate(*RearviewCam, place ? place : car->interiorPoint2.Get());
    mirror->SetLocalPosition(place ? Vector3(0) : RearCamOffset);
    mirror->SetRotation(control->Owner().Rotation());

    const Bounds body = BodyBounds(car);
    Object& eye = *mirror->Find("Eye"); // at the back of the roof: seats and heads are not in its way
    eye.SetPosition(control->Owner().ToWorld({0, body.Max().y, body.Min().z}));
    auto& image = *mirror->Find("Housing/Glass")->Get<Image>();
    const Vector2 size = image.Get<Box>()->size;
    picture = std::make_unique<RenderTexture>(static_cast<int>(size.x), static_cast<int>(size.y));
    sprite = Sprite::Of(*picture);
    eye.Get<Camera>()->target = picture.get();
    image.sprite = sprite.get();
}

// A second picture of the street costs much: it is drawn only for those who can see it.
void RearViewMirror::OnFrame()
{
    if (mirror) mirror->SetActive(Get<MyCarCamera>()->CurrentCarView() == CarViews::INTERIOR);
}
