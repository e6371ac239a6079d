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

// The paint with what lies on it, the lowest first; none where it is plain.
std::unique_ptr<Texture> Painted(Color paint, std::vector<const Texture*> layers)
{
    std::erase(layers, nullptr);
    if (layers.empty()) return nullptr;
    const Texture& finest = **std::ranges::max_element(layers, {}, [](const Texture* layer) { return layer->width; });
    auto picture = std::make_unique<Texture>();
    picture->path = finest.path;
    picture->width = finest.width;
    picture->height = finest.height;
    picture->repeat = false; // or what is on the nose shows at the tail
    picture->pixels.resize(finest.pixels.size(), 255);
    for (size_t i = 0; i < picture->pixels.size(); i += 4)
    {
        const size_t x = i / 4 % finest.width, y = i / 4 / finest.width;
        Vector3 shown = Vector3(paint.r, paint.g, paint.b) * 255.0f;
        for (const Texture* layer : layers)
        {
            const size_t column = x * layer->width / finest.width, row = y * layer->height / finest.height;
            const uint8_t* pixel = &layer->pixels[(row * layer->width + column) * 4];
            shown = Lerp(shown, Vector3(pixel[0], pixel[1], pixel[2]), pixel[3] / 255.0f);
        }
        for (int part = 0; part < 3; ++part) picture->pixels[i + part] = static_cast<uint8_t>(shown[part] + 0.5f);
    }
    return picture;
}
}

void CarModel::OnCreate()
{
    if (std::exchange(isFitted, true))
    {
        if (pattern) Repaint(paint); // the picture goes with the car that it was made for
        return;
    }
    picture = Painted(paint, {pattern.Get()});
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
    Paint(renderer, "Paint", picture ? Color() : paint, picture.get());
    Paint(renderer, "Rims", rims);
    for (Object* child : object.Children())
        if (child->Get<Light>()) child->SetLocalPosition(MiddleOf(*renderer.Shape(), child->LocalPosition()));
}

// All parts share the material, so that it can be told from others and changed as one.
void CarModel::Paint(MeshRenderer& renderer, std::string_view material, Color color, Texture* surface)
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
            own->texture = surface;
        }
        renderer.SetMaterial(i, own);
    }
}

Ref<Material> CarModel::Repaint(Color color, const Texture* decal)
{
    picture = Painted(color, {pattern.Get(), decal});
    looks.erase("Paint");
    for (auto* renderer : Owner().GetAllInChildren<MeshRenderer>(true))
        if (const Ref<Model>& shown = renderer->model; shown == model)
            Paint(*renderer, "Paint", picture ? Color() : color, picture.get());
    return looks["Paint"];
}

void CarModel::FitWheels()
{
    auto* control = Get<VehicleControl>();
    if (!control) return;
    const ConnectWheel& wheels = control->carWheels.wheels;
    WheelSetting& setting = control->carWheels.setting;
    control->carSetting.brakePower *= wheelSize; // or large wheels would hold less
    control->carSetting.rollingBrake *= wheelSize;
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
