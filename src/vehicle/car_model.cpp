#include "vehicle/car_model.h"

#include "engine/core/field_types.h"
#include "engine/render/light.h"
#include "engine/render/line_renderer.h"
#include "engine/render/model_shape.h"
#include "vehicle/vehicle_control.h"

SCENE_FIELDS(CarModel, model, paint, rims, lower, cabin, outline, shadow, exhaust)
SCENE_NEEDS(CarModel, model)

namespace
{
constexpr float Belt = 0.75f; // of a car's height: above it there is only the cabin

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

void Fit(const Ref<BoxCollider>& box, Vector3 least, Vector3 most)
{
    if (!box) return;
    box->center = (least + most) / 2.0f;
    box->size = most - least;
}
}

void CarModel::OnCreate()
{
    for (auto* renderer : Owner().GetAllInChildren<MeshRenderer>(true))
        if (!renderer->model) Dress(*renderer);
    for (const ModelPart& part : model->parts)
        if (Object* place = Owner().Find(part.name); place && !place->Get<MeshRenderer>())
            place->SetLocalPosition(part.position);
    FitWheels();
    FitBody();
}

void CarModel::Dress(MeshRenderer& renderer)
{
    Object& object = renderer.Owner();
    const int number = model->Find(renderer.part);
    if (number < 0) return object.SetActive(false);
    renderer.model = model;
    object.SetLocalPosition(model->parts[number].position);
    object.SetLocalRotation(model->parts[number].rotation);
    Paint(renderer, "Paint", paint);
    for (Light* light : object.GetAllInChildren<Light>(true))
    {
        Object& place = light->Owner();
        place.SetLocalPosition(MiddleOf(*renderer.Shape(), place.LocalPosition()));
    }
}

// All parts share the material, so that it can be told from others and changed as one.
void CarModel::Paint(MeshRenderer& renderer, std::string_view material, Color color)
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
        }
        renderer.materials.resize(renderer.MaterialCount());
        renderer.materials[i] = own;
    }
}

void CarModel::FitWheels()
{
    auto* control = Get<VehicleControl>();
    if (!control) return;
    const ConnectWheel& wheels = control->carWheels.wheels;
    WheelSetting& setting = control->carWheels.setting;
    for (const Ref<Object>& wheel : {wheels.frontRight, wheels.frontLeft, wheels.backRight, wheels.backLeft})
    {
        auto* renderer = wheel->Get<MeshRenderer>();
        Paint(*renderer, "Rims", rims);
        setting.Radius = renderer->Shape()->bounds.extents.y;
        wheel->SetLocalPosition(wheel->LocalPosition() + Up * (setting.Distance / 2)); // which the car's weight takes
    }
}

void CarModel::FitBody()
{
    const ModelShape& body = model->ShapeOf("Body");
    const Bounds wheel = model->ShapeOf("WheelFrontRight").bounds;
    const float side =
        std::abs(model->parts[model->Find("WheelFrontRight")].position.x) + wheel.extents.x; // without mirrors
    const Vector3 least = body.bounds.Min(), most = body.bounds.Max();
    const float belt = most.y * Belt;

    Vector3 cabinLeast(0, belt, most.z), cabinMost(0, most.y, least.z);
    for (const Vertex& vertex : body.vertices)
        if (const Vector3 point = vertex.position; point.y > belt)
        {
            cabinMost.x = std::max(cabinMost.x, std::min(point.x, side));
            cabinMost.z = std::max(cabinMost.z, point.z);
            cabinLeast.z = std::min(cabinLeast.z, point.z);
        }
    cabinLeast.x = -cabinMost.x;
    Fit(lower, {-side, least.y, least.z}, {side, belt, most.z});
    Fit(cabin, cabinLeast, cabinMost);
    Fit(outline, {-side, least.y, least.z}, {side, most.y, most.z});
    if (exhaust) exhaust->SetLocalPosition({0, least.y, least.z});
    if (shadow) shadow->SetLocalScale({side / 0.87f, 1, (most.z - least.z) / 3.87f});
}
