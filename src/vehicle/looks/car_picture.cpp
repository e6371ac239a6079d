#include "vehicle/looks/car_picture.h"

#include "engine/audio/audio.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/box.h"
#include "engine/ui/image.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/driving/vehicle_control.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(CarPicture, stage, speed)
SCENE_NEEDS(CarPicture, stage)
SCENE_OPERATIONS(CarPicture, Show)

// Each car is first seen from its best side, which the stage's camera begins with.
static void TurnBack(Object& built, Object& stage)
{
    built.Find("Turn")->SetLocalRotation(stage.Find("Turn")->LocalRotation());
}

// With luggage, lamps and whatever else is on its roof.
static float HeightOf(const Object& car)
{
    float height = 0;
    for (const MeshRenderer* part : car.GetAllInChildren<MeshRenderer>())
        height = std::max(height, part->WorldBounds().Max().y - car.Position().y);
    return height;
}

// Behind it there is a white card, not a street that its windows would show.
static void TintWindows(const Object& car)
{
    for (MeshRenderer* part : car.GetAllInChildren<MeshRenderer>())
    {
        part->colors["Glass"] = {1, 1, 1, 0.85f};
        part->ApplyColors();
    }
}

void CarPicture::BuildStage()
{
    static int count = 0;
    constexpr float Apart = 100, Height = 2000; // metres
    built = Instantiate(*stage);
    built->SetPosition({Apart * static_cast<float>(count++ % 10), Height, 0});
    spawnpoint = built->Find("Place");

    auto& image = *Get<Image>();
    const Vector2 size = Get<Box>()->Size();
    picture = std::make_unique<RenderTexture>(static_cast<int>(size.x), static_cast<int>(size.y));
    sprite = Sprite::Of(*picture);
    built->Find("Turn/Camera")->Get<Camera>()->target = picture.get();
    image.sprite = sprite.get();
}

void CarPicture::Show(const std::string& name)
{
    if (!built) BuildStage();
    built->SetActive(true); // else a car that comes before its picture does would have no size
    wanted = name;
    InstantiateVehiclePrefab(name, [this, name](Object& car) {
        if (name != wanted) return car.Destroy();           // it took longer than the one that was asked for since
        if (shown) shown->SetActive(false), Destroy(shown); // this frame is still drawn
        shown = car;
        TurnBack(*built, *stage);
        TintWindows(car);
        if (auto* control = car.Get<VehicleControl>()) control->HeadlightsOn(false);
        for (AudioSource* sound : car.GetAllInChildren<AudioSource>(true)) sound->SetEnabled(false);
        Frame(BodyBounds(car.GetInChildren<Cars>()), HeightOf(car));
    });
}

// The turntable is as wide as the car is long, and all of both is in the picture.
void CarPicture::Frame(const Bounds& body, float height) const
{
    constexpr float ModelRadius = 4.3f, Thickness = 0.3f, Margin = 1.04f;
    const float radius = glm::length(Vector2(body.extents.x, body.extents.z)) * 1.04f;
    built->Find("Turntable")->SetLocalScale({radius / ModelRadius, 1, radius / ModelRadius});

    auto& camera = *built->Find("Turn/Camera")->Get<Camera>();
    const Quaternion tilt = camera.Owner().LocalRotation();
    const float slope = -(tilt * Vector3(0, 0, 1)).y; // how much of what is near lies lower in the picture
    const float top = height + radius * slope / 2, bottom = -radius * slope * 1.5f - Thickness;
    const float halfHeight = std::tan(glm::radians(camera.fieldOfView / 2)), halfWidth = halfHeight * camera.Aspect();
    const float distance = std::max(radius * Margin * std::sqrt(1 + 1 / (halfWidth * halfWidth)),
                                    (top - bottom) / 2 / halfHeight + radius / 2);
    camera.Owner().SetLocalPosition(tilt * Vector3(0, (top + bottom) / 2, -distance));
}

void CarPicture::OnEnable()
{
    if (!built) return;
    built->SetActive(true);
    TurnBack(*built, *stage);
}
void CarPicture::OnDisable()
{
    if (built) built->SetActive(false);
}
void CarPicture::OnDestroy()
{
    if (built) Destroy(built);
}

void CarPicture::OnFrame()
{
    if (!built) return;
    Object& turn = *built->Find("Turn");
    turn.SetLocalRotation(turn.LocalRotation() * FromEuler({0, speed * time::RealDelta(), 0}));
}
