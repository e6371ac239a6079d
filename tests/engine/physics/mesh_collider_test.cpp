// Colliders with the form of a model.

#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "support/test_car.h"

using namespace engine;

namespace
{

class MeshColliderTest : public EngineTest
{
protected:
    // A valley along z: two slopes of 45 degrees that meet at the origin.
    static std::unique_ptr<Model> Valley()
    {
        auto model = std::make_unique<Model>();
        Mesh mesh;
        for (Vector3 point : {Vector3(-4, 4, -50), Vector3(-4, 4, 50), Vector3(0, 0, -50), Vector3(0, 0, 50),
                              Vector3(4, 4, -50), Vector3(4, 4, 50)})
            mesh.vertices.push_back({.position = point});
        mesh.indices = {0, 1, 2, 2, 1, 3, 2, 3, 4, 4, 3, 5};
        model->materials.push_back(model->Keep(std::make_unique<Material>()));
        model->parts.push_back({.name = "Valley", .meshes = {mesh}});
        model->Changed();
        return model;
    }
    Object& Show(const std::string& name, Vector3 position)
    {
        Object& object = CreateObject(name);
        object.SetPosition(position);
        object.Add<MeshRenderer>().model = model.get();
        object.Add<MeshCollider>();
        return object;
    }
    static float HeightAt(float x, float z = 0)
    {
        auto hit = physics::Raycast({{x, 100, z}, -Up});
        return hit ? hit->point.y : -1;
    }

    std::unique_ptr<Model> model = Valley();
};

}

TEST_F(MeshColliderTest, HasTheFormOfWhatItsObjectShows)
{
    Show("Valley", {0, 0, 0});
    Object& second = Show("Second", {20, 1, 0});
    second.SetLocalScale({1, 2, 1});
    for (float x : {-3, -1, 0, 2}) EXPECT_NEAR(HeightAt(x), std::abs(x), 0.001f) << x;
    EXPECT_NEAR(HeightAt(22), 5, 0.001f);
    EXPECT_NEAR(physics::Raycast({{22, 9, 0}, -Up})->normal.x, -2 / std::sqrt(5.0f), 0.001f);
    EXPECT_EQ(HeightAt(10), -1);
    EXPECT_NEAR(physics::Raycast({{2, 9, 0}, -Up})->normal.x, -0.707f, 0.01f);
    EXPECT_EQ(physics::OverlapSphere({0, 1, 0}, 0.5f).size(), 0u); // between the slopes
    EXPECT_EQ(physics::OverlapSphere({0, 1, 0}, 0.8f).size(), 1u);

    // The triangles outlive their model.
    Object& ball = CreateObject("Ball");
    ball.SetPosition({3, 5, 0});
    ball.Add<SphereCollider>();
    ball.Add<RigidBody>().angularDrag = 2;
    FindObject("Valley")->Get<MeshRenderer>()->SetEnabled(false);
    Seconds(10);
    EXPECT_NEAR(ball.Position().x, 0, 0.05f);
    EXPECT_NEAR(ball.Position().y, 0.707f, 0.03f);
}

TEST_F(MeshColliderTest, ABodyCarriesTheHull)
{
    Object& valley = Show("Valley", {0, 0, 0});
    EXPECT_NEAR(HeightAt(0), 0, 0.01f);
    valley.Add<RigidBody>();
    EXPECT_NEAR(HeightAt(0), 4, 0.01f); // the lid
}

TEST_F(MeshColliderTest, WithoutAModelItWaitsForOneAndOutlivesItsBody)
{
    Object& valley = CreateObject("Valley");
    auto& body = valley.Add<RigidBody>();
    body.isKinematic = true;
    auto& collider = valley.Add<MeshCollider>();
    Frames(2);
    EXPECT_EQ(HeightAt(0), -1);
    Destroy(&body);
    Frames(2);
    collider.model = model.get();
    Frames(2);
    EXPECT_NEAR(HeightAt(0), 0, 0.01f) << "triangles, since no body carries it any more";
}

// Down a slope of 45 degrees into a valley, at up to 20 metres per second: none of them falls through, and there they lie still.
TEST_F(MeshColliderTest, PebblesStayOnTriangles)
{
    Show("Field", {0, 0, 0}).SetLocalScale({5, 5, 1});
    std::vector<Object*> pebbles;
    for (int i = 0; i < 60; ++i)
    {
        Object& pebble = CreateObject("Pebble");
        const float size = 0.1f + static_cast<float>(i % 4) * 0.1f, x = 3 + static_cast<float>(i % 7) * 2;
        pebble.SetPosition({x, x + 4, static_cast<float>(i) - 30});
        if (i % 3 == 0)
            pebble.Add<SphereCollider>().radius = size / 2;
        else
            pebble.Add<BoxCollider>().size = Vector3(size);
        pebble.Add<RigidBody>().angularDrag = 1;
        pebbles.push_back(&pebble);
    }
    Seconds(15);
    for (const Object* pebble : pebbles)
    {
        const Vector3 place = pebble->Position();
        EXPECT_NEAR(place.y - std::abs(place.x), 0.15f, 0.2f);
        EXPECT_LT(glm::length(pebble->Get<RigidBody>()->Velocity()), 0.5f);
    }
}

TEST_F(MeshColliderTest, PebblesLieOnTrianglesAndDoNotSinkIn)
{
    Show("Field", {0, 0, 0}).SetLocalScale({2, 0.001f, 0.1f});
    for (const float size : {0.1f, 0.15f, 0.3f})
    {
        Object& pebble = CreateObject("Pebble");
        pebble.SetPosition({size * 20, 0.3f, 1});
        pebble.Add<BoxCollider>().size = Vector3(size);
        pebble.Add<RigidBody>();
        Seconds(1);
        for (int i = 0; i < 100; ++i, Frames(1)) EXPECT_GT(pebble.Position().y, size * 0.4f) << size;
    }
}

TEST_F(MeshColliderTest, CarsDriveOnTriangles)
{
    Object& field = Show("Field", {0, 0, 0});
    field.SetLocalScale({10, 0.5f, 10}); // gentle slopes
    TestCar car({10, 0.6f, -100});
    car.Drive(150);
    Seconds(6);
    EXPECT_TRUE(car.StandsOnItsWheels());
    EXPECT_GT(car.Speed(), 5);
    EXPECT_NEAR(car.object.Position().y, std::abs(car.object.Position().x) * 0.05f, 0.1f);
}
