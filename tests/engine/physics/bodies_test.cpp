// Bodies fall, rest, push and follow what the game does to them.

#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "support/engine_test.h"

using namespace engine;

namespace
{

// Notes how far its object has come in each frame.
class Odometer : public Component
{
    COMPONENT(Odometer)

public:
    std::vector<float> ways;
    bool carried = false; // moves itself

private:
    void OnFixedStep() override
    {
        if (carried) Get<RigidBody>()->MovePosition(Owner().Position() + Vector3(3 * time::Delta(), 0, 0));
    }
    void OnLateFrame() override
    {
        physics::Raycast({{-50, 3, 0}, {1, 0, 0}}, 100); // looking does not disturb
        ways.push_back(Owner().Position().x - std::exchange(last, Owner().Position().x));
    }
    float last = 0;
};

// Moved by the game in its frames.
class Shuttle : public Component
{
    COMPONENT(Shuttle)
    void OnFrame() override
    {
        Owner().SetPosition(Owner().Position() + Vector3(3 * time::Delta(), 0, 0));
        Owner().SetRotation(AngleAxis(90 * time::Delta(), Up) * Owner().Rotation());
    }
};

class BodyTest : public AssetTest
{
protected:
    static constexpr float Step = time::PhysicsStep;

    BodyTest() { Box("Ground", {0, -0.5f, 0}, {50, 1, 50}); }

    Object& Box(const std::string& name, Vector3 position, Vector3 size = Vector3(1), Object* parent = nullptr)
    {
        Object& object = CreateObject(name, parent);
        object.SetLocalPosition(position);
        object.Add<BoxCollider>().size = size;
        return object;
    }
    RigidBody& Body(const std::string& name, Vector3 position, float mass = 1)
    {
        RigidBody& body = Box(name, position).Add<RigidBody>();
        body.mass = mass;
        return body;
    }
    void Steps(int count)
    {
        for (int i = 0; i < count; ++i) runtime->Frame(Step + 0.000001f);
    }
    static float Height(const Component& component) { return component.Owner().Position().y; }
};

}

TEST_F(BodyTest, ABodyFallsAsGravityHasItThenRestsAndSleeps)
{
    RigidBody& body = Body("Crate", {0, 10, 0});
    Steps(30);
    EXPECT_NEAR(body.Velocity().y, -9.81f * 30 * Step, 0.01f);
    EXPECT_NEAR(Height(body), 10 - 9.81f / 2 * std::pow(30 * Step, 2.0f), 0.2f);
    Seconds(6);
    EXPECT_NEAR(Height(body), 0.5f, 0.02f);
    EXPECT_TRUE(body.IsSleeping());
    body.AddForce({0, 300, 0});
    Steps(2);
    EXPECT_GT(Height(body), 0.7f);
}

TEST_F(BodyTest, FieldsOfABodyCountInTheNextStep)
{
    RigidBody& body = Body("Crate", {0, 5, 0});
    body.useGravity = false;
    body.SetVelocity({1, 0, 0});
    Steps(10);
    EXPECT_NEAR(body.Owner().Position().x, 10 * Step, 0.001f);
    EXPECT_NEAR(Height(body), 5, 0.001f);
    body.drag = 250; // more than a step can take away
    Steps(1);
    EXPECT_EQ(body.Velocity(), Vector3(0));
    body.drag = 0;
    body.freezePosition = true;
    body.useGravity = true;
    body.AddForce({500, 0, 0});
    Steps(10);
    EXPECT_NEAR(Height(body), 5, 0.001f);
    body.freezePosition = false;
    body.SetMass(4);
    body.AddForce({8, 0, 0}, ForceMode::Impulse);
    EXPECT_NEAR(body.Velocity().x, 2, 0.001f);
}

TEST_F(BodyTest, ForcesBesideTheCenterOfMassTurnTheBody)
{
    RigidBody& body = Body("Crate", {0, 5, 0}, 2);
    body.useGravity = false;
    body.AddForceAt({0, 0, 1}, {1, 5, 0}, ForceMode::Impulse); // pushes the right side forward
    EXPECT_LT(body.AngularVelocity().y, -0.1f);
    EXPECT_GT(body.VelocityAt({1, 5, 0}).z, body.Velocity().z);
    body.SetAngularVelocity(Vector3(0));
    body.SetCenterOfMass({1, 0, 0});
    body.AddForceAt({0, 0, 1}, {1, 5, 0}, ForceMode::Impulse);
    EXPECT_NEAR(body.AngularVelocity().y, 0, 0.001f);
}

TEST_F(BodyTest, AKinematicBodyReportsItsSpeedAndPushes)
{
    RigidBody& pusher = Body("Pusher", {0, 0.5f, 0});
    pusher.SetKinematic(true);
    RigidBody& crate = Body("Crate", {0, 0.5f, 2});
    Steps(1);
    for (int i = 0; i < 40; ++i)
    {
        pusher.MovePosition(pusher.Owner().Position() + Vector3(0, 0, 2 * Step));
        Steps(1);
        EXPECT_NEAR(pusher.Velocity().z, 2, 0.01f);
    }
    EXPECT_NEAR(pusher.Owner().Position().z, 40 * 2 * Step, 0.01f);
    EXPECT_GT(crate.Owner().Position().z, 40 * 2 * Step + 0.9f);
    pusher.MoveRotation(AngleAxis(6, Up));
    Steps(1);
    EXPECT_EQ(pusher.Velocity(), Vector3(0));
    EXPECT_NEAR(pusher.AngularVelocity().y, glm::radians(6.0f) / Step, 0.01f);
    pusher.Owner().SetPosition({0, 0.5f, -40}); // put elsewhere, not moved
    Steps(1);
    EXPECT_EQ(pusher.Velocity(), Vector3(0));

    pusher.SetKinematic(false);
    pusher.SetVelocity({0, 3, 0});
    Steps(1);
    EXPECT_NEAR(pusher.Velocity().y, 3 - 9.81f * Step, 0.01f);
}

TEST_F(BodyTest, AKinematicBodyMovedInFramesReportsAnEvenSpeed)
{
    for (float frame : {1.0f / 60, 0.05f}) // steps come in some frames, or twice in some
    {
        RigidBody& body = Body("Shuttle", {0, 5, 0});
        body.SetKinematic(true);
        body.Owner().Add<Shuttle>();
        for (int i = 0; i < 60; ++i)
        {
            runtime->Frame(frame);
            if (i < 4) continue;
            EXPECT_NEAR(body.Velocity().x, 3, 0.01f) << i;
            EXPECT_NEAR(body.AngularVelocity().y, glm::radians(90.0f), 0.02f) << i;
        }
        EXPECT_NEAR(body.Owner().Position().x, 3 * 60 * frame, 0.01f);
        body.Get<Shuttle>()->SetEnabled(false);
        Steps(2);
        EXPECT_EQ(body.Velocity(), Vector3(0));
    }
}

TEST_F(BodyTest, BodiesFollowTheHandOfTheGame)
{
    RigidBody& crate = Body("Crate", {0, 0.5f, 0});
    Object& shelf = Box("Shelf", {10, 2, 0}, {2, 0.2f, 2});
    Seconds(4);
    crate.Owner().SetPosition({10, 2.7f, 0}); // onto the shelf
    Seconds(4);
    EXPECT_NEAR(Height(crate), 2.6f, 0.02f);
    EXPECT_TRUE(crate.IsSleeping());
    shelf.SetLocalScale({1, 3, 1}); // grows into the crate, which has to give way
    Seconds(2);
    EXPECT_NEAR(Height(crate), 2.8f, 0.03f);
    shelf.SetActive(false);
    Seconds(1);
    EXPECT_NEAR(Height(crate), 0.5f, 0.02f);

    crate.Owner().SetActive(false);
    Seconds(1);
    shelf.SetActive(true);
    crate.Owner().SetPosition({10, 4, 0});
    crate.Owner().SetActive(true);
    Steps(3);
    EXPECT_NEAR(crate.Velocity().y, -9.81f * 3 * Step, 0.01f); // from rest again
    shelf.Get<BoxCollider>()->SetEnabled(false);
    Seconds(2);
    EXPECT_NEAR(Height(crate), 0.5f, 0.02f);
}

TEST_F(BodyTest, BodiesGlideFromStepToStep)
{
    for (bool carried : {false, true})
    {
        RigidBody& body = Body("Sled", {0, 3, carried ? 10.0f : 0.0f});
        body.useGravity = false;
        body.drag = 0;
        body.isKinematic = carried;
        if (!carried) body.SetVelocity({3, 0, 0});
        auto& odometer = body.Owner().Add<Odometer>();
        odometer.carried = carried;
        for (int i = 0; i < 60; ++i) runtime->Frame(0.01f);
        for (size_t i = 5; i < odometer.ways.size(); ++i) EXPECT_NEAR(odometer.ways[i], 0.03f, 0.001f) << carried << i;
        EXPECT_NEAR(body.Owner().Position().x, 1.8f, 0.1f);

        // What puts it somewhere in a frame finds it there, and so does what switches off its body.
        runtime->scheduler.Run([&] { body.Owner().SetPosition({-20, 3, 0}); }, 0);
        runtime->Frame(0.001f);
        EXPECT_EQ(body.Owner().Position().x, -20);
        for (int i = 0; i < 4; ++i) runtime->Frame(0.01f);
        const float stepped = body.Owner().Position().x;
        runtime->scheduler.Run([&] { body.SetEnabled(false); }, 0);
        runtime->Frame(0.001f);
        EXPECT_EQ(body.Owner().Position().x, stepped);
    }
}

TEST_F(BodyTest, WhatIsHeldInItsCourseStands)
{
    RigidBody& body = Body("Sled", {0, 3, 0});
    body.useGravity = false;
    body.ownCenterOfMass = true;
    body.centerOfMass = {0, 0.1f, 0.3f};
    body.SetVelocity({0, 0, 9});
    Seconds(0.5f);
    body.isKinematic = true;
    for (int i = 0; i < 3; ++i)
    {
        Steps(1);
        EXPECT_NEAR(glm::length(body.Velocity()), 0, 0.01f) << i;
    }
}

TEST_F(BodyTest, CollidersBelongToTheNearestBodyAbove)
{
    RigidBody& table = Body("Table", {0, 0.5f, 0});
    table.Owner().SetLocalScale(Vector3(2));
    table.Owner().SetPosition({0, 5, 0});
    Object& leg = Box("Leg", {0, -1, 0}, {0.2f, 1, 0.2f}, &table.Owner()); // 2 m long, below the top
    EXPECT_EQ(leg.Get<Collider>()->Body(), &table);
    Seconds(3);
    EXPECT_NEAR(Height(table), 3, 0.03f);

    leg.SetParent(nullptr); // stays where it is, and carries the table no less
    EXPECT_EQ(leg.Get<Collider>()->Body(), nullptr);
    Seconds(1);
    EXPECT_NEAR(Height(table), 3, 0.03f);
    leg.SetPosition({20, 1, 0});
    Seconds(2);
    EXPECT_NEAR(Height(table), 1, 0.03f);

    // A body below another one goes its own way.
    RigidBody& inner = Body("Inner", {0, 0, 0});
    inner.Owner().SetParent(&table.Owner());
    inner.Owner().SetPosition({5, 0.5f, 0});
    Seconds(1);
    table.SetVelocity({0, 5, 0});
    Steps(5);
    EXPECT_GT(Height(table), 1.3f);
    EXPECT_NEAR(Height(inner), 0.5f, 0.03f);
}

TEST_F(BodyTest, BodiesGoWithTheirScene)
{
    WriteScene("A", R"({"name": "Crate", "position": [0, 3, 0], "components": [
        {"type": "RigidBody", "mass": 2}, {"type": "SphereCollider", "radius": 0.25}]},
        {"name": "Floor", "components": [{"type": "BoxCollider", "size": [9, 1, 9]}]})");
    WriteScene("B", "");
    LoadScene("A"); // takes the first ground away
    Seconds(3);
    EXPECT_NEAR(FindObject("Crate")->Position().y, 0.75f, 0.02f);
    LoadScene("B");
    EXPECT_FALSE(physics::Raycast({{0, 9, 0}, {0, -1, 0}}));
}

TEST_F(BodyTest, FastBodiesDoNotPassThinWalls)
{
    const struct
    {
        const char* wall;
        float speed; // metres per second
        bool passes;
    } cases[] = {{"standing", 15, false}, {"standing", 50, false}, {"standing", 140, false},
                 {"moved", 50, false},    {"trigger", 50, true},   {"light", 50, true}};
    for (const auto& [kind, speed, passes] : cases)
    {
        const std::string_view wall = kind;
        Object& other = Box("Wall", {20, 2, 0}, {0.05f, 4, 6});
        other.Get<BoxCollider>()->isTrigger = wall == "trigger";
        if (wall == "moved") other.Add<RigidBody>().isKinematic = true;
        if (wall == "light") other.Add<RigidBody>().mass = 1;
        for (int i = 0; i < 7; ++i) // wherever the steps fall
        {
            RigidBody& body = Body("Car", {i * 0.2f, 0.6f, 0}, 1000);
            body.SetVelocity({speed, 0, 0});
            Seconds(25 / speed + 0.2f);
            EXPECT_EQ(body.Owner().Position().x > 20, passes) << kind << " at " << speed;
            Destroy(&body.Owner());
            Frames(1);
        }
        Destroy(&other);
        Frames(1);
    }
}

TEST_F(BodyTest, FastBodiesAreSlowedByWhateverTheyRunIntoFromBehind)
{
    RigidBody& slow = Body("Slow", {10, 0.6f, 0}, 1000);
    slow.isKinematic = true;
    RigidBody& body = Body("Car", {0, 0.6f, 0}, 1000);
    body.SetVelocity({20, 0, 0});
    for (float time = 0; time < 1.2f; time += FrameTime)
    {
        slow.MovePosition(slow.Owner().Position() + Right * 4.0f * FrameTime);
        Frames(1);
    }
    EXPECT_LT(body.Velocity().x, 5);
}

TEST_F(BodyTest, TheTimeScaleChangesTheLengthOfTheStep)
{
    RigidBody& body = Body("Crate", {0, 100, 0});
    time::Hold(body, 0.5f);
    Seconds(2); // one second of game time
    EXPECT_NEAR(body.Velocity().y, -9.81f, 0.2f);
    time::Hold(body, 0);
    const Vector3 velocity = body.Velocity();
    Seconds(1);
    EXPECT_EQ(body.Velocity(), velocity);
}

TEST_F(BodyTest, TheSameInputGivesTheSameOutputToTheLastBit)
{
    auto run = [&] {
        Restart();
        Box("Ground", {0, -0.5f, 0}, {50, 1, 50});
        std::vector<RigidBody*> bodies;
        for (int i = 0; i < 60; ++i)
        {
            RigidBody& body = Body("Crate", {i % 3 * 0.9f, 1 + i * 0.7f, i % 2 * 0.3f}, 1.0f + i % 5);
            body.Owner().SetAngles({i * 20.0f, i * 7.0f, 0});
            bodies.push_back(&body);
        }
        Seconds(4);
        bodies[3]->Owner().SetActive(false);
        bodies[7]->AddForce({300, 900, 0}, ForceMode::Impulse);
        Seconds(3);
        std::vector<Matrix4> places;
        for (RigidBody* body : bodies) places.push_back(body->Owner().WorldMatrix());
        return places;
    };
    const std::vector<Matrix4> first = run();
    auto shifted = std::make_unique<std::array<char, 10000>>(); // other addresses must not matter
    const std::vector<Matrix4> second = run();
    EXPECT_EQ(std::memcmp(first.data(), second.data(), first.size() * sizeof(Matrix4)), 0);
}
