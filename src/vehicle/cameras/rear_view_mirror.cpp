#include "vehicle/cameras/rear_view_mirror.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "engine/render/camera.h"
#include "engine/render/model_shape.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/driving/my_car_control.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(RearViewMirror, RearviewCam, RearCamOffset)
SCENE_NEEDS(RearViewMirror, RearviewCam)

namespace
{
// The mirror's glass: all the chrome that a front door has. None where the mirrors are a part of the body.
std::optional<Bounds> GlassOf(const MeshRenderer& door)
{
    const ModelShape& shape = *door.Shape();
    for (const ModelShape::Section& section : shape.sections)
    {
        if (!section.indexCount || door.model->materials[section.material]->name != "Chrome") continue;
        Vector3 least(std::numeric_limits<float>::max()), most = -least;
        for (uint32_t i = 0; i < section.indexCount; ++i)
        {
            const Vector3 corner = shape.vertices[shape.indices[section.firstIndex + i]].position;
            least = glm::min(least, corner);
            most = glm::max(most, corner);
        }
        return Bounds{(least + most) / 2.0f, (most - least) / 2.0f};
    }
    return std::nullopt;
}
}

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
    CoverGlass("Left", car->leftDoor);
    CoverGlass("Right", car->rightDoor);
}

void RearViewMirror::CoverGlass(const char* side, const MeshRenderer* door) const
{
    constexpr float Gap = 0.002f; // metres before the glass of the model
    Object& cover = *mirror->Find(side);
    const auto glass = door && door->Shape() ? GlassOf(*door) : std::nullopt;
    cover.SetActive(glass.has_value());
    if (!glass) return;
    const Object& place = door->Owner();
    cover.SetPlace(place.ToWorld({glass->center.x, glass->center.y, glass->Min().z - Gap}), place.Rotation());
    const Vector2 size = Vector2(glass->extents) * 2.0f / cover.LocalScale().x;
    cover.Get<Canvas>()->size = size - cover.Find("Glass")->Get<Box>()->size; // with the rim
    auto& image = *cover.Find("Glass/Picture")->Get<Image>();
    image.Get<Box>()->size = {size.y * sprite->Size().x / sprite->Size().y, size.y};
    image.sprite = sprite.get();
}

// A second picture of the street costs much: it is drawn only for those who can see it.
void RearViewMirror::OnFrame()
{
    if (mirror) mirror->SetActive(Get<MyCarCamera>()->CurrentCarView() == CarViews::INTERIOR);
}
