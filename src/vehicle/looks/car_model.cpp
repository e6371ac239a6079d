#include "vehicle/looks/car_model.h"

#include "engine/core/field_types.h"
#include "engine/render/light.h"
#include "engine/render/model_shape.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(CarModel, model, paint, rims, pattern, wheelSize, lift, exhaust, isFitted)
SCENE_NEEDS(CarModel, model)

namespace
{
// The middle of what lies on that side of the part.
Vector3 MiddleOf(const ModelShape& shape, Vector3 side)
{
    Vector3 least(std::numeric_limits<float>::max()), most = -least;
    for (const Vertex& vertex : shape.vertices)
        if (glm::dot(vertex.position, side) >= 0)
        {
            least = glm::min(least, vertex.position);
            most = glm::max(most, vertex.position);
        }
    return (least + most) / 2.0f;
}

std::unique_ptr<Texture> Decorate(Color paint, const Texture* pattern, const Texture& decal)
{
    auto picture = std::make_unique<Texture>();
    picture->path = decal.path;
    picture->width = decal.width;
    picture->height = decal.height;
    picture->pixels = decal.pixels;
    for (size_t i = 0; i < picture->pixels.size(); i += 4)
    {
        const size_t x = i / 4 % decal.width, y = i / 4 / decal.width;
        const uint8_t* below = pattern ? &pattern->pixels[(y * pattern->height / decal.height * pattern->width +
                                                           x * pattern->width / decal.width) *
                                                          4]
                                       : nullptr;
        for (int part = 0; part < 3; ++part)
        {
            uint8_t& shown = picture->pixels[i + part];
            const float painted = (&paint.r)[part] * (below ? below[part] : 255.0f);
            shown = static_cast<uint8_t>(std::lerp(painted, shown, decal.pixels[i + 3] / 255.0f) + 0.5f);
        }
        picture->pixels[i + 3] = 255;
    }
    return picture;
}
}

void CarModel::OnCreate()
{
    if (std::exchange(isFitted, true)) return;
    constexpr float Indoors = 0.96f; // neither rain nor snow lies on what is as rough
    for (const auto& material : model->materials)
        if (material->name == "Matte") material->roughness = Indoors;
    for (auto* renderer : Owner().GetAllInChildren<MeshRenderer>(true))
        if (!renderer->model) Dress(*renderer);
    for (const ModelPart& part : model->parts)
        if (Object* place = Owner().Find(part.name); place && !place->Get<MeshRenderer>())
            place->SetLocalPosition(part.position);
    if (exhaust)
    {
        const Vector3 corner = model->ShapeOf("Body").bounds.Min();
        exhaust->SetLocalPosition({0, corner.y, corner.z});
    }
    FitWheels();
    for (Object* child : Owner().Children())
        if (child->name != "Wheels") child->SetLocalPosition(child->LocalPosition() + Up * lift);
}

void CarModel::Dress(MeshRenderer& renderer)
{
    Object& object = renderer.Owner();
    const std::string& part = renderer.part;
    const int number = model->Find(part);
    if (number < 0) return object.SetActive(false);
    renderer.model = model;
    if (&object != &Owner()) // a car that is shown as one piece stands where it is
    {
        // What is fitted to a part, as a rim to its tyre, stands where the part does.
        const auto* above = object.Parent()->GetInParents<MeshRenderer>();
        const int carrier = above ? model->Find(std::string(above->part)) : -1;
        object.SetLocalPosition(model->parts[number].position -
                                (carrier < 0 ? Vector3(0) : model->parts[carrier].position));
        object.SetLocalRotation(model->parts[number].rotation);
    }
    Paint(renderer, "Paint", paint, pattern);
    Paint(renderer, "Rims", rims);
    for (Object* child : object.Children())
        if (child->Get<Light>()) child->SetLocalPosition(MiddleOf(*renderer.Shape(), child->LocalPosition()));
}

// All parts share the material, so that it can be told from others and changed as one.
void CarModel::Paint(MeshRenderer& renderer, std::string_view material, Color color, const Ref<Texture>& picture)
{
    Ref<Material>& own = looks[std::string(material)];
    for (int i = 0; i < renderer.MaterialCount(); ++i)
    {
        const Material& shown = *renderer.SharedMaterial(i);
        if (shown.name != material) continue;
        if (!own)
        {
            own = shown.Copy();
            own->color = color;
            own->texture = picture;
            if (picture) picture->repeat = false; // or what is on the nose shows at the tail
        }
        renderer.SetMaterial(i, own);
    }
}

Ref<Material> CarModel::Repaint(Color color, Ref<Texture> picture, const Texture* decal)
{
    if (decal)
    {
        decorated = Decorate(color, picture.Get(), *decal);
        picture = decorated.get();
        color = {};
    }
    looks.erase("Paint");
    for (auto* renderer : Owner().GetAllInChildren<MeshRenderer>(true))
        if (const Ref<Model>& shown = renderer->model; shown == model) Paint(*renderer, "Paint", color, picture);
    return looks["Paint"];
}

void CarModel::FitWheels()
{
    auto* control = Get<VehicleControl>();
    if (!control) return;
    const ConnectWheel& wheels = control->carWheels.wheels;
    WheelSetting& setting = control->carWheels.setting;
    control->carSetting.brakePower *= wheelSize; // or large wheels would hold less
    for (const Ref<Object>& wheel : {wheels.frontRight, wheels.frontLeft, wheels.backRight, wheels.backLeft})
    {
        auto* renderer = wheel->Get<MeshRenderer>();
        if (!renderer || !renderer->Shape()) continue; // a box stands in for a broken model
        const float radius = renderer->Shape()->bounds.extents.y;
        setting.Radius = radius * wheelSize;
        wheel->SetLocalScale(Vector3(wheelSize));
        // The car's weight takes the first part.
        wheel->SetLocalPosition(wheel->LocalPosition() + Up * (setting.Distance / 2 + setting.Radius - radius));
    }
}
