// Rays, swept spheres and what stands in a place.

#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "support/engine_test.h"

using namespace engine;
using physics::Triggers;

namespace
{

class QueryTest : public EngineTest
{
protected:
    template <class T>
    T& Add(const std::string& name, Vector3 position, int layer = 0, Object* parent = nullptr)
    {
        Object& object = CreateObject(name, parent);
        object.SetLocalPosition(position);
        object.layer = layer;
        return object.Add<T>();
    }
    static std::string NameOf(const std::optional<physics::Hit>& hit)
    {
        return hit ? hit->collider->Owner().name : "nothing";
    }
};

}

TEST_F(QueryTest, ARayFindsTheNearestThatTheMaskLetsThrough)
{
    Add<BoxCollider>("Box", {0, 0, 10}, 1).size = {2, 2, 2};
    Add<SphereCollider>("Ball", {0, 0, 20}, 2).radius = 1;
    Add<CapsuleCollider>("Post", {0, 0, 30}, 3).radius = 1;
    Add<BoxCollider>("Zone", {0, 0, 5}, 1).isTrigger = true;
    const Ray ahead{{0, 0, 0}, {0, 0, 2}}; // of any length
    struct Case
    {
        uint32_t layers;
        std::string name;
        float distance;
    };
    for (const Case& c : {Case{~0u, "Box", 9}, Case{4, "Ball", 19}, Case{8, "Post", 29}, Case{16, "nothing", 0}})
    {
        auto hit = physics::Raycast(ahead, physics::Far, {c.layers});
        EXPECT_EQ(NameOf(hit), c.name);
        if (!hit) continue;
        EXPECT_NEAR(hit->distance, c.distance, 0.02f);
        EXPECT_NEAR(hit->point.z, c.distance, 0.02f);
        EXPECT_NEAR(hit->normal.z, -1, 0.01f);
    }
    EXPECT_EQ(NameOf(physics::Raycast(ahead, physics::Far, {}, Triggers::Hit)), "Zone");
    EXPECT_EQ(NameOf(physics::Raycast(ahead, 8.9f)), "nothing");
    EXPECT_EQ(NameOf(physics::Raycast({{0, 0, 10}, {0, 0, 1}})), "Ball"); // from within the box
    EXPECT_EQ(NameOf(physics::Raycast({{0.99f, 9, 9.01f}, {0, -1, 0}})), "Box");
    EXPECT_EQ(NameOf(physics::Raycast({{1.01f, 9, 10}, {0, -1, 0}})), "nothing");

    std::string all;
    for (auto& hit : physics::RaycastAll(ahead)) all += hit.collider->Owner().name + " ";
    EXPECT_EQ(all, "Box Ball Post ");
}

TEST_F(QueryTest, ASphereMeetsWhatARayPasses)
{
    Add<BoxCollider>("Box", {1, 0, 10});
    EXPECT_FALSE(physics::Raycast({{0, 0, 0}, Forward}));
    auto hit = physics::SphereCast({{0, 0, 0}, Forward}, 0.8f);
    ASSERT_TRUE(hit);
    EXPECT_NEAR(hit->point.x, 0.5f, 0.03f);
    EXPECT_GT(hit->distance, 8.6f);
    EXPECT_LT(hit->distance, 9.1f);
    EXPECT_FALSE(physics::SphereCast({{0, 0, 0}, Forward}, 0.4f));
    EXPECT_FALSE(physics::SphereCast({{1, 0, 9.9f}, Forward}, 0.8f)); // overlaps from the beginning
}

TEST_F(QueryTest, QueriesSeeTheWorldAsItIsNow)
{
    Object& car = CreateObject("Car");
    car.Add<RigidBody>().isKinematic = true;
    Add<BoxCollider>("Door", {0, 0, 0}, 0, &car);
    const Ray down{{5, 9, 0}, -Up};
    EXPECT_FALSE(physics::Raycast(down));
    car.SetPosition({5, 0, 0});
    EXPECT_EQ(NameOf(physics::Raycast(down)), "Door");
    Add<BoxCollider>("Roof", {5, 3, 0});
    EXPECT_EQ(NameOf(physics::Raycast(down)), "Roof");
    FindObject("Roof")->SetActive(false);
    car.SetLocalScale({1, 4, 1});
    EXPECT_NEAR(physics::Raycast(down)->distance, 7, 0.01f);

    auto& tower = Add<BoxCollider>("Tower", {20, 0, 0});
    const Ray beside{{23, 9, 0}, -Up};
    EXPECT_FALSE(physics::Raycast(beside));
    tower.size = {8, 2, 1}; // nothing moves
    EXPECT_NEAR(physics::Raycast(beside)->distance, 8, 0.01f);
    tower.center = {0, 1, 0};
    EXPECT_NEAR(physics::Raycast(beside)->distance, 7, 0.01f);
    tower.isTrigger = true;
    EXPECT_FALSE(physics::Raycast(beside));
    tower.isTrigger = false;
    tower.Owner().layer = 3;
    EXPECT_FALSE(physics::Raycast(beside, physics::Far, {1}));
    Object& hill = CreateObject("Hill");
    tower.Owner().SetParent(&hill);
    hill.SetPosition({0, 2, 0});
    EXPECT_NEAR(physics::Raycast(beside)->distance, 5, 0.01f);
    tower.SetEnabled(false);
    EXPECT_FALSE(physics::Raycast(beside));
}

TEST_F(QueryTest, PlacesAndBounds)
{
    auto& ball = Add<SphereCollider>("Ball", {0, 2, 0});
    ball.radius = 1;
    auto& box = Add<BoxCollider>("Box", {4, 0, 0});
    box.center = {0, 1, 0};
    box.size = {2, 1, 1};
    box.Owner().SetAngles({0, 90, 0});
    EXPECT_NEAR(glm::distance(box.WorldBounds().center, {4, 1, 0}), 0, 0.001f);
    EXPECT_NEAR(glm::distance(box.WorldBounds().extents, {0.5f, 0.5f, 1}), 0, 0.001f);
    EXPECT_NEAR(glm::distance(box.ClosestPoint({0, 1, 0}), {3.5f, 1, 0}), 0, 0.01f);
    EXPECT_NEAR(glm::distance(ball.ClosestPoint({0, 9, 0}), {0, 3, 0}), 0, 0.01f);
    EXPECT_EQ(box.ClosestPoint({4, 1, 0.2f}), Vector3(4, 1, 0.2f)); // within

    auto near = physics::OverlapSphere({2, 1, 0}, 1.4f); // touches the box, and just the ball
    EXPECT_EQ(near.size(), 1u);
    EXPECT_EQ(physics::OverlapSphere({2, 1, 0}, 1.6f).size(), 2u);
    EXPECT_EQ(physics::OverlapSphere({4, 1, 0}, 0.1f), std::vector<Collider*>{&box});
}
