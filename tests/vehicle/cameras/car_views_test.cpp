// What one sees of the road from each body: from the driver's seat, and over the bonnet.

#include "core/open_screens.h"
#include "engine/app/screen.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/model_shape.h"
#include "engine/ui/group.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "guidance/minimap/map_parts.h"
#include "support/engine_test.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/looks/cars.h"

using namespace engine;

namespace
{

// All of a car that one can't see through.
class Solid
{
public:
    explicit Solid(const Object& car)
    {
        for (const auto* renderer : car.GetAllInChildren<MeshRenderer>())
        {
            const ModelShape* shape = renderer->Shape();
            if (!shape || !renderer->model) continue;
            for (const ModelShape::Section& section : shape->sections)
            {
                const Material& material = *renderer->model->materials[section.material];
                if (material.blend != Material::Blend::Opaque) continue;
                isPaint.resize(corners.size() / 3 + section.indexCount / 3, material.name == "Paint");
                for (uint32_t i = 0; i < section.indexCount; ++i)
                    corners.push_back(
                        renderer->Owner().ToWorld(shape->vertices[shape->indices[section.firstIndex + i]].position));
            }
        }
    }

    struct Thing
    {
        float distance = 1000;      // metres; far more than any car is long where there is none
        bool isPaintBehind = false; // the inner side of the bodywork, which nobody should see
    };
    float Distance(Vector3 from, Vector3 direction) const { return First(from, direction).distance; }
    Thing First(Vector3 from, Vector3 direction) const
    {
        Thing nearest;
        for (size_t i = 0; i + 2 < corners.size(); i += 3)
        {
            const Vector3 a = corners[i + 1] - corners[i], b = corners[i + 2] - corners[i];
            const Vector3 p = glm::cross(direction, b);
            const float det = glm::dot(a, p);
            if (std::abs(det) < 1e-9f) continue;
            const Vector3 t = from - corners[i];
            const float u = glm::dot(t, p) / det;
            if (u < 0 || u > 1) continue;
            const Vector3 q = glm::cross(t, a);
            const float v = glm::dot(direction, q) / det, far = glm::dot(b, q) / det;
            if (v >= 0 && u + v <= 1 && far > 0 && far < nearest.distance) nearest = {far, isPaint[i / 3] && det < 0};
        }
        return nearest;
    }

private:
    std::vector<Vector3> corners;
    std::vector<bool> isPaint; // for each three of them
};

struct Sight
{
    float road = 100;   // metres before the bumper from which on the road is seen
    float open = 0;     // part of the picture that is not the car
    float nearest = 99; // metres to what cuts into the picture
    float behind = 0;   // part of the picture that shows paint from behind
};

// From there, with this field of view in degrees.
Sight Look(const Solid& solid, const Object& eye, float field, float bumper)
{
    const Vector3 from = eye.Position();
    Sight sight;
    for (float ahead = 30; ahead > 0.5f; ahead -= 0.5f)
    {
        const Vector3 way = Vector3(from.x, 0, bumper + ahead) - from;
        if (solid.Distance(from, glm::normalize(way)) < glm::length(way)) break;
        sight.road = ahead;
    }
    constexpr int Columns = 16, Rows = 9;
    const float high = std::tan(glm::radians(field / 2));
    for (int i = 0; i < Columns * Rows; ++i)
    {
        const Vector2 at((i % Columns + 0.5f) / Columns * 2 - 1, (i / Columns + 0.5f) / Rows * 2 - 1);
        const auto [distance, isPaintBehind] =
            solid.First(from, eye.Rotation() * glm::normalize(Vector3(at.x * high * Columns / Rows, at.y * high, 1)));
        sight.open += (distance > 100) / float(Columns * Rows);
        sight.behind += isPaintBehind / float(Columns * Rows);
        sight.nearest = std::min(sight.nearest, distance);
    }
    return sight;
}

}

class CarViewsTest : public EngineTest
{
};

TEST_F(CarViewsTest, EachBodyShowsTheRoadFromTheSeatAndOverTheBonnet)
{
    Object& views = *resources::Load<Object>("CAMERA_SET_INGAME");
    const float seatField = views.Find("Seat")->Get<VirtualCamera>()->fieldOfView;
    const float bonnetField = views.Find("Bonnet")->Get<VirtualCamera>()->fieldOfView;
    std::set<std::string> bodies;
    for (const auto& record : resources::Load<CarData>("Garage/CarData")->cardata)
    {
        const std::string& body = record->CarAssetName;
        if (!bodies.insert(body).second) continue;
        Object& car = Instantiate(*resources::Load<Object>(CarDynamicData::LocalResourcePath + record->CarName));
        const auto& parts = *car.Get<Cars>();
        const Solid solid(car);
        const float bumper = parts.body->WorldBounds().Max().z;

        const Sight seat = Look(solid, *parts.interiorPoint, seatField, bumper);
        EXPECT_LE(seat.road, 10) << body << ": the driver doesn't see the road";
        constexpr float Light = glm::radians(11.0f); // above the horizon stands the one over his lane, 26 m ahead
        EXPECT_GT(solid.Distance(parts.interiorPoint->Position(), {0, std::sin(Light), std::cos(Light)}), 100)
            << body << ": the roof hides the light from the driver";
        EXPECT_GE(seat.nearest, 0.2f) << body << ": something cuts into the driver's view";
        const Vector3 wheel = parts.interiorPoint->ToLocal(parts.steeringWheel->Position());
        EXPECT_LT(-wheel.y / wheel.z, std::tan(glm::radians(seatField / 2)))
            << body << ": the hands are below the picture";

        const Vector3 place = parts.interiorPoint2->Position(); // in a drive it stands in the middle
        parts.interiorPoint2->SetPosition({0, place.y, place.z});
        const Sight bonnet = Look(solid, *parts.interiorPoint2, bonnetField, bumper);
        EXPECT_LE(bonnet.road, 1.5f) << body << ": the bonnet hides the line that one stands at";
        EXPECT_GE(bonnet.open, 0.65f) << body << ": the bonnet fills the picture";
        EXPECT_GE(bonnet.nearest, 0.25f) << body << ": the view over the bonnet lies within it";
        EXPECT_EQ(bonnet.behind, 0) << body << ": one sees the bonnet from within";
        car.Destroy();
    }
    EXPECT_GE(bodies.size(), 26u);
}

TEST_F(CarViewsTest, AnUprightWindowShowsStreetWheelAndMirror)
{
    screen::SetSize(720, 1280);
    OpenScreens::Add(GameScreen::Level, CreateObject("Level").Add<engine::Group>());
    constexpr float Wide = 0.56f, High = Wide * 16 / 9; // half the picture, for each metre ahead
    const std::set<std::string> lowRoofs{"Armoured", "CityCar", "Classic", "HotRod", "Muscle", "Offroader", "Vintage"};
    std::set<std::string> bodies;
    for (const auto& record : resources::Load<CarData>("Garage/CarData")->cardata)
    {
        const std::string& body = record->CarAssetName;
        if (!bodies.insert(body).second) continue;
        Object& car = Instantiate(*resources::Load<Object>(CarDynamicData::LocalResourcePath + record->CarName));
        Object& views = Instantiate(*resources::Load<Object>("CAMERA_SET_INGAME"));
        Frames(1);
        views.Get<MyCarCamera>()->ChangeCamera(CarViews::INTERIOR, false);
        Frames(2);
        const auto& parts = *car.Get<Cars>();
        const Object& eye = *parts.interiorPoint;
        const Solid solid(car);
        constexpr int Columns = 9, Rows = 16;
        float open = 0;
        for (int i = 0; i < Columns * Rows; ++i)
        {
            const Vector3 way(((i % Columns + 0.5f) / Columns * 2 - 1) * Wide,
                              ((i / Columns + 0.5f) / Rows * 2 - 1) * High, 1);
            open += solid.Distance(eye.Position(), eye.Rotation() * glm::normalize(way)) > 100;
        }
        EXPECT_GE(open / (Columns * Rows), lowRoofs.contains(body) ? 0.15f : 0.45f)
            << body << ": ceiling and dashboard fill the picture";
        const Vector3 wheel = eye.ToLocal(parts.steeringWheel->Position());
        EXPECT_LT(-wheel.y / wheel.z, High) << body << ": the steering wheel is below the picture";
        const Object& mirror = *car.Find("RearViewMirror(Clone)/Housing");
        for (const float side : {-265.0f, 265.0f})
        {
            const Vector3 corner = eye.ToLocal(mirror.ToWorld({side, 0, 0}));
            EXPECT_LE(std::abs(corner.x / corner.z), Wide + 0.01f) << body << ": the mirror is beside the picture";
            EXPECT_GT(corner.y / corner.z, 0) << body;
            EXPECT_GT(solid.Distance(eye.Position(), eye.Rotation() * glm::normalize(corner)), glm::length(corner))
                << body << ": the mirror is hidden";
        }
        screen::SetSize(1280, 720);
        Frames(2);
        const Vector3 top = eye.ToLocal(mirror.ToWorld({0, 90, 0}));
        EXPECT_LT(top.y / top.z, 0.49f) << body << ": in a wide window, the instructor's words hide the mirror";
        screen::SetSize(720, 1280);
        views.Destroy();
        car.Destroy();
        Frames(1);
    }
}

TEST_F(CarViewsTest, TheMapLiesOnTheScreenOfTheDashboard)
{
    Object& views = Instantiate(*resources::Load<Object>("CAMERA_SET_INGAME"));
    for (const std::string name : {"sq_hbk_001", "sq_suv_002", "sq_trk_001"})
    {
        Object& car = Instantiate(*resources::Load<Object>(CarDynamicData::LocalResourcePath + name));
        Object& screen = CreateObject("Screen");
        auto& map = screen.Add<DashboardMap>();
        map.map = CreateObject("Streets", &screen).Add<MapView>();
        views.Get<MyCarCamera>()->ChangeCamera(CarViews::INTERIOR, false);
        Frames(2);
        const Solid solid(car);
        for (const Vector3& corner : {Vector3(-0.12f, -0.06f, 0), Vector3(0.12f, -0.06f, 0), Vector3(0, 0.06f, 0)})
        {
            const Vector3 place = screen.ToWorld(corner);
            EXPECT_LT(solid.Distance(place, screen.Forward()), 0.01f) << name;
            EXPECT_GT(solid.Distance(place, -screen.Forward()), 0.1f) << name << ": it is hidden";
        }
        car.Destroy();
        Frames(1);
    }
}
