/*
 * Builds a grid of ten by ten blocks, 100 m each and centred on the origin, with streets, walkers,
 * trigger zones and cars, and hangs three cameras on one of the cars. BuildCity seeds the random
 * numbers first; blocks, walkers and cars then draw from that one sequence, so another order or
 * count changes whatever is built after it. Cars and zones share Lane, which turns a running
 * number into a street and a direction. Cars and walkers keep their own progress in metres and
 * move kinematic bodies along a straight line in each fixed step.
 */
#include "city.h"

#include "engine/animation/animator.h"
#include "engine/core/object.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"

using namespace engine;

namespace
{

constexpr int Blocks = 10; // along each side
constexpr float Block = 100, Edge = Blocks * Block / 2;
constexpr float Pavement = 0.15f; // above the road

// Drives along one street from end to end, and slower behind others.
class CityCar : public Component
{
    COMPONENT(CityCar)
public:
    Vector3 start, ahead; // the start is where its lane begins
    float way = 0, cruise = 12;

private:
    void OnFixedStep() override
    {
        // The car's box ends 1.95 m ahead of its origin, so rays that start at 2.1 m don't hit the
        // car itself. The sphere below starts at 3.1 m with a radius of 0.7 m and clears it too.
        const Vector3 eyes = start + ahead * (way + 2.1f) + Up * 0.7f;
        // A cast runs only if those before it hit nothing: an empty road costs all three, a
        // blocked one fewer. The second ray leans about 17 degrees to the right.
        const bool isFree = !physics::Raycast({eyes, ahead}, 25) &&
                            !physics::Raycast({eyes, ahead + Owner().Right() * 0.3f}, 12) &&
                            !physics::SphereCast({eyes + ahead + Up * 0.4f, ahead}, 0.7f, 15);
        // Speed changes by at most 8 m/s each second, so a car at 12 m/s needs 0.75 s to fall to
        // its half speed of 6. Past the far end, way wraps from 1000 m to 0 and the car starts its
        // lane again.
        speed = MoveToward(speed, isFree ? cruise : cruise / 2, 8 * time::Delta());
        way = Repeat(way + speed * time::Delta(), 2 * Edge);
        Get<RigidBody>()->MovePosition(start + ahead * way);
        // Speed over the wheel radius of 0.33 m gives radians per second: 12 m/s is about 36
        // rad/s, or 2080 degrees. Wrapping at 360 keeps the float small and precise.
        turned = Repeat(turned + speed / 0.33f * glm::degrees(time::Delta()), 360);
        for (Object* part : Owner().Children())
            if (part->HasTag("Wheel")) part->SetLocalRotation(AngleAxis(turned, Right));
    }
    float speed = 0, turned = 0;
};

class CityWalker : public Component
{
    COMPONENT(CityWalker)
public:
    Vector3 from, to;

private:
    void OnFixedStep() override
    {
        way += 1.4f * time::Delta();
        // At the end of the path the ends change places and way starts from 0. The new start is
        // where the walker just arrived, so it doesn't jump, and the rotation below turns it
        // round. The two ends must differ, or there is no direction to look in.
        if (way > glm::distance(from, to)) way = 0, std::swap(from, to);
        Get<RigidBody>()->MovePosition(MoveToward(from, to, way));
        Get<RigidBody>()->MoveRotation(LookRotation(to - from));
    }
    float way = 0;
};

class CityZone : public Component
{
    COMPONENT(CityZone)
    void OnTriggerEnter(Collider&) override { ++inside; }
    void OnTriggerStay(Collider&) override { taken += time::Delta(); }
    void OnTriggerExit(Collider&) override { --inside; }
    int inside = 0;
    float taken = 0;
};

Object& Put(const std::string& what, Vector3 place, float angle = 0)
{
    return Instantiate(*resources::Load<Object>(what), place, AngleAxis(angle, Up));
}

// Spread evenly along the four sides of a block, looking out.
void PutAlong(Vector3 middle, const std::string& what, int number, int count, float distance)
{
    // The remainder by 4 picks the side, the quotient the place along it, so count should be a
    // multiple of 4. Number 5 of 16 at distance 28 gets 90 degrees, a step of 14 and an offset of
    // 1.5 * 14 - 28 = -7 along that side.
    const float angle = 90.0f * (number % 4), step = 2 * distance / (count / 4);
    const Vector3 aside((number / 4 + 0.5f) * step - distance, Pavement, distance);
    Put(what, middle + AngleAxis(angle, Up) * aside, angle);
}

void BuildBlock(Vector3 middle)
{
    static const std::vector<std::string> houses = {"Cafe",        "Bakery",     "Apartments",     "Bookshop",
                                                    "Hotel",       "GlassTower", "ApartmentsTall", "Pharmacy",
                                                    "OfficeTower", "TownHouse"};
    static const std::vector<std::string> things = {
        "Plants/Tree", "Plants/Birch", "Plants/TreeBig",    "Plants/Poplar", "Plants/Bush",     "Plants/Hedge",
        "Props/Bench", "Props/Bin",    "Plants/TreeAutumn", "Props/Hydrant", "Props/CafeTable", "Props/Bicycle"};
    // A block holds 1 lawn, 16 houses, 16 lamps and 157 small things, 190 in all; a hundred blocks
    // make 19,000, and BuildStreets adds about a thousand.
    Put("Roads/Lawn", middle).SetLocalScale({4, 1, 4});
    for (int i = 0; i < 16; ++i) PutAlong(middle, "Buildings/" + random::Pick(houses), i, 16, 28);
    for (int i = 0; i < 16; ++i) PutAlong(middle, "Props/StreetLamp", i, 16, 39);
    for (int i = 0; i < 157; ++i)
        Put(random::Pick(things), middle + Vector3(random::Float(-38, 38), Pavement, random::Float(-38, 38)),
            random::Float(0, 360));
}

void BuildStreets()
{
    constexpr float Piece = 20;
    constexpr int Pieces = static_cast<int>(Block / Piece);
    Put("Roads/Meadow", Vector3(0));
    for (int street = 0; street <= Blocks; ++street)
        for (int piece = 0; piece <= Blocks * Pieces; ++piece)
        {
            const float line = street * Block - Edge, at = piece * Piece - Edge;
            Put(piece % Pieces ? "Roads/Street" : "Roads/StreetCrossing", {line, 0, at});
            // Swapping the coordinates lays the same piece on the street that runs the other way.
            // Crossings are left out here, because the line above already puts one wherever two
            // streets meet.
            if (piece % Pieces) Put("Roads/Street", {at, 0, line}, 90);
        }
}

// One of the lanes that cross the city, two metres to the right of the middle of a street.
struct Lane
{
    Vector3 start, ahead;
    float angle;

    explicit Lane(int number) : angle(90.0f * (number % 4))
    {
        const Quaternion turn = AngleAxis(angle, Up);
        // Number 5 has angle 90 and street 1: the point (-398, 0, -500) turns to (-500, 0, 398),
        // heading along x, 2 m to the right of the street at z = 400. From number 44 on the lanes
        // repeat.
        start = turn * Vector3(number / 4 % (Blocks + 1) * Block - Edge + 2, 0, -Edge);
        ahead = turn * Forward;
    }
};
constexpr int Lanes = 4 * (Blocks + 1);

Object& AddCar(int number, int count)
{
    static const std::vector<std::string> models = {"Sedan", "Hatchback", "Van", "Suv", "Pickup", "Coupe", "Taxi"};
    const Lane lane(number);
    Object& car = CreateObject("Car");
    car.SetRotation(AngleAxis(lane.angle, Up));
    auto& driver = car.Add<CityCar>();
    driver.start = lane.start;
    driver.ahead = lane.ahead;
    // Each lane is cut into equal sections with at most one car in each. With 200 cars there are
    // 200 / 44 + 1 = 5 sections of 200 m; car 100 lies in the third, between 420 and 580 m. The
    // margins of a tenth keep neighbours at least 40 m apart at the start.
    driver.way = 2 * Edge * (number / Lanes + random::Float(0.1f, 0.9f)) / (count / Lanes + 1);
    driver.cruise = random::Float(9, 14);
    // The same formula as in CityCar's step, so the first step goes on from here without a jump.
    car.SetPosition(driver.start + driver.ahead * driver.way);
    car.Add<RigidBody>().isKinematic = true;
    auto& box = car.Add<BoxCollider>();
    box.center = {0, 0.85f, 0};
    box.size = {1.7f, 1.2f, 3.9f};
    const std::string& name = models[number % models.size()];
    car.Add<MeshRenderer>().model = resources::Load<Model>("Models/Traffic/" + name);
    auto show = [&](const char* part, Vector3 place) -> Object& { // what moves or shines by itself
        Object& object = CreateObject(part, &car);
        object.SetLocalPosition(place);
        auto& renderer = object.Add<MeshRenderer>();
        renderer.model = resources::Load<Model>("Models/Cars/" + name);
        renderer.part = part;
        return object;
    };
    show("TailLamps", Vector3(0));
    // CityCar turns the direct children that have this tag; a wheel without it would not spin.
    show("WheelFrontRight", {0.78f, 0.33f, 1.3f}).tag = "Wheel";
    show("WheelFrontLeft", {-0.78f, 0.33f, 1.3f}).tag = "Wheel";
    show("WheelBackRight", {0.78f, 0.33f, -1.3f}).tag = "Wheel";
    show("WheelBackLeft", {-0.78f, 0.33f, -1.3f}).tag = "Wheel";
    Object& beam = CreateObject("Beam", &car);
    beam.SetLocalPosition({0, 0.75f, 2.1f});
    auto& light = beam.Add<Light>();
    light.kind = Light::Kind::Spot;
    light.range = 30;
    light.onlyAtNight = true;
    return car;
}

void AddWalker(int number)
{
    static const std::vector<std::string> people = {"Anna", "Ben", "Carla", "David", "Emma", "George", "Olga"};
    // Walker 123 gets column 3 and row 2, so the corner (-191, -290). Paths run 9 or 10 m from the
    // middle of the street, outside the lamps at 11 m, and 80 m at most ends before the next
    // street. The first hundred walk forward, the second hundred to the right, two from each
    // corner.
    const Vector3 corner(number % Blocks * Block - Edge + 9, Pavement, number / Blocks % Blocks * Block - Edge + 10);
    Object& person = Put("People/" + people[number % people.size()], corner);
    person.Get<Animator>()->controller = resources::Load<AnimatorController>("People/Walk");
    person.Add<RigidBody>().isKinematic = true;
    auto& walker = person.Add<CityWalker>();
    walker.from = corner;
    walker.to = corner + (number < Blocks * Blocks ? Forward : Right) * random::Float(40, 80);
}

void AddZone(int number, int count)
{
    const Lane lane(number);
    Object& zone = CreateObject("Zone");
    // With 400 zones a lane has 400 / 44 + 1 = 10 sections of 100 m, and each zone sits in the
    // middle of one, halfway between two crossings.
    zone.SetPlace(lane.start + lane.ahead * (2 * Edge * (number / Lanes + 0.5f) / (count / Lanes + 1)) + Up,
                  AngleAxis(lane.angle, Up));
    auto& box = zone.Add<BoxCollider>();
    box.isTrigger = true;
    box.size = {5, 3, 30};
    zone.Add<CityZone>();
}

Camera& AddCamera(const char* name, Object& car, Vector3 place, Vector3 angles, RenderTexture* picture)
{
    Object& object = CreateObject(name, &car);
    object.SetLocalPosition(place);
    object.SetLocalAngles(angles);
    auto& camera = object.Add<Camera>();
    camera.target = picture;
    return camera;
}

}

City BuildCity(int cars)
{
    constexpr int Walkers = 200, Zones = 400;
    random::Seed(7);
    BuildStreets();
    for (int i = 0; i < Blocks * Blocks; ++i)
        BuildBlock(Vector3((i % Blocks + 0.5f) * Block - Edge, 0, (i / Blocks + 0.5f) * Block - Edge));
    for (int i = 0; i < Walkers; ++i) AddWalker(i);
    for (int i = 0; i < Zones; ++i) AddZone(i, Zones);
    CreateObject("Day").Add<Daylight>();

    City city;
    for (int i = 0; i < cars; ++i) city.cars.push_back(&AddCar(i, cars));
    // Number 20 is direction 0 on street 5, the middle one, at x = 2. With fewer than 21 cars it
    // is the last one, and there must be at least one.
    Object& player = *city.cars[std::min(cars - 1, 2 * Blocks)]; // in the middle of the city
    // The cameras below get plain pointers to these pictures, so they must exist first. City owns
    // them and has to outlive the cameras' drawing; moving it leaves the pictures where they are.
    city.mirrorPicture = std::make_unique<RenderTexture>(512, 128);
    city.mapPicture = std::make_unique<RenderTexture>(256, 256);
    city.view = &AddCamera("View", player, {0, 2.4f, -6}, {8, 0, 0}, nullptr);
    city.view->Owner().tag = "MainCamera";
    city.mirror = &AddCamera("Mirror", player, {0, 1.4f, 0.5f}, {0, 180, 0}, city.mirrorPicture.get());
    city.mirror->fieldOfView = 25;
    city.mirror->farDistance = 300;
    city.mirror->quality = 6;
    city.map = &AddCamera("Map", player, {0, 120, 0}, {90, 0, 0}, city.mapPicture.get());
    city.map->orthographic = true;
    city.map->size = 80;
    // The camera hangs 120 m above the car, so this must stay well above 120 for the ground to
    // appear.
    city.map->farDistance = 200;
    city.map->quality = 6;
    return city;
}
