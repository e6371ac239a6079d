#include "vehicle/cameras/rear_view_mirror.h"

#include "core/open_screens.h"
#include "engine/app/screen.h"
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
// The mirror's glass: the highest chrome of a front door, of the cabin, or of one side of the body, down to so many metres
// below its upper edge.
std::optional<Bounds> GlassOf(const MeshRenderer* part, float height, float side = 0)
{
    if (!part || !part->Shape()) return std::nullopt;
    const ModelShape& shape = *part->Shape();
    for (const ModelShape::Section& section : shape.sections)
    {
        if (!section.indexCount || part->model->materials[section.material]->name != "Chrome") continue;
        const auto corners = std::span(shape.indices).subspan(section.firstIndex, section.indexCount);
        float top = -1000;
        for (uint32_t corner : corners) top = std::max(top, shape.vertices[corner].position.y);
        Vector3 least(1000), most(-1000);
        for (uint32_t corner : corners)
        {
            const Vector3 place = shape.vertices[corner].position;
            if (place.y < top - height || place.x * side < 0) continue;
            least = glm::min(least, place);
            most = glm::max(most, place);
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
    eyes = car->interiorPoint;
    mirror = Instantiate(*RearviewCam, &control->Owner());
    mirror->SetPlace(PlaceInside(*car), control->Owner().Rotation());

    const Bounds body = BodyBounds(car);
    Object& eye = *mirror->Find("Eye"); // at the back of the roof: seats and heads are not in its way
    eye.SetPosition(control->Owner().ToWorld({0, body.Max().y, body.Min().z}));
    auto& image = *mirror->Find("Housing/Glass")->Get<Image>();
    const Vector2 size = image.Get<Box>()->size;
    picture = std::make_unique<RenderTexture>(static_cast<int>(size.x), static_cast<int>(size.y));
    sprite = Sprite::Of(*picture);
    eye.Get<Camera>()->target = picture.get();
    image.sprite = sprite.get();
    CoverGlass("Left", -1, *car);
    CoverGlass("Right", 1, *car);
}

// Before the glass of the model, which shows nothing.
Vector3 RearViewMirror::PlaceInside(const Cars& car) const
{
    constexpr float Height = 0.08f; // metres, of the glass; dials and levers are far below
    const Object* cabin = car.Owner().Find("Interior");
    const auto glass = cabin ? GlassOf(cabin->Get<MeshRenderer>(), Height) : std::nullopt;
    return glass ? cabin->ToWorld(glass->center) : car.interiorPoint2->ToWorld(RearCamOffset);
}

// It hangs on a door, or on the body of a bus.
void RearViewMirror::CoverGlass(const char* name, float side, const Cars& car) const
{
    constexpr float Gap = 0.002f;    // metres before the glass of the model
    constexpr float Tallest = 0.35f; // metres, of a glass; below it a limousine has a chrome strip
    Object& cover = *mirror->Find(name);
    const MeshRenderer* part = side < 0 ? car.leftDoor : car.rightDoor;
    auto glass = GlassOf(part, Tallest);
    if (!glass) glass = GlassOf(part = car.body, Tallest, side);
    cover.SetActive(glass.has_value());
    if (!glass) return;
    const Object& place = part->Owner();
    cover.SetPlace(place.ToWorld({glass->center.x, glass->center.y, glass->Min().z - Gap}), place.Rotation());
    const Vector2 size = Vector2(glass->extents) * 2.0f / cover.LocalScale().x;
    cover.Get<Canvas>()->size = size - cover.Find("Glass")->Get<Box>()->size; // with the rim
    auto& image = *cover.Find("Glass/Picture")->Get<Image>();
    image.Get<Box>()->size = {size.y * sprite->Size().x / sprite->Size().y, size.y};
    image.sprite = sprite.get();
}

void RearViewMirror::HangAsMade(Object& housing) const
{
    const Object& made = *RearviewCam->Find("Housing");
    housing.SetLocalPosition(made.LocalPosition());
    housing.SetLocalRotation(made.LocalRotation());
    housing.SetLocalScale(made.LocalScale());
    housing.Find("Arm")->SetActive(false);
}

// In an upright window the middle of the windscreen lies beside the picture, and the mirror with it. There it hangs close before
// the driver's eyes, below the instructor's words, or above them where the window isn't tall enough. Where much of the model's own
// one still shows, it covers that, and slides into the picture.
void RearViewMirror::HangBeforeEyes(Object& housing) const
{
    constexpr float Edge = 0.56f, Height = 0.36f; // of the picture, and above its middle; for each metre ahead
    constexpr float Tall = 0.6f;                  // width / height
    constexpr float AboveWords = 0.65f;           // of the way from the picture's middle to its top
    constexpr float Half = 0.133f, Much = 0.06f;  // metres of its width
    constexpr float Near = 0.25f, Usual = 0.55f;  // metres from the eyes: where it is, and seems to be
    const Vector3 own = eyes->ToLocal(mirror->Position());
    const bool isOwnSeen = Edge * own.z + Half - own.x > Much;
    const float away = isOwnSeen ? own.z : Usual, aside = own.x / own.z;
    housing.Find("Arm")->SetActive(!isOwnSeen);
    housing.SetLocalScale(RearviewCam->Find("Housing")->LocalScale() * (Near / away));
    const Camera* picture = Get<MyCarCamera>()->RenderCamera(); // wider while the car waits at a line
    const float top = picture ? std::tan(glm::radians(picture->fieldOfView / 2)) : 0;
    const float edge = isOwnSeen && picture ? top * picture->Aspect() : Edge;
    const float height = picture && picture->Aspect() > Tall ? top * AboveWords : Height;
    const Vector3 way(std::min(aside, edge - Half / away), isOwnSeen ? own.y / own.z : height, 1);
    housing.SetPlace(eyes->ToWorld(way * Near), eyes->Rotation());
}

// A second picture of the street costs much: it is drawn only while the mirror can be seen.
void RearViewMirror::OnFrame()
{
    if (!mirror) return;
    const bool isSeen = Get<MyCarCamera>()->CurrentCarView() == CarViews::INTERIOR;
    mirror->SetActive(isSeen);
    if (!isSeen || !eyes) return;
    Object& housing = *mirror->Find("Housing");
    screen::IsUpright() ? HangBeforeEyes(housing) : HangAsMade(housing);
}
