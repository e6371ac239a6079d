// Trigger volumes and collisions: which components are told what, and when.

#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "support/engine_test.h"

using namespace engine;

namespace
{

// Notes every meeting of its object.
class Guest : public Component
{
    COMPONENT(Guest)

public:
    std::function<void(Collider&)> onEnter;
    std::vector<Collision> collisions;

private:
    void Note(std::string_view what, const Collider& other)
    {
        notes.push_back(fmt::format("{} {} {}", Owner().name, what, other.Owner().name));
    }
    void OnTriggerEnter(Collider& other) override
    {
        Note("enter", other);
        if (onEnter) onEnter(other);
    }
    void OnTriggerStay(Collider& other) override { Note("stay", other); }
    void OnTriggerExit(Collider& other) override { Note("exit", other); }
    void Keep(std::string_view what, const Collision& collision)
    {
        Note(what, *collision.other);
        collisions.push_back(collision);
    }
    void OnCollisionEnter(const Collision& collision) override { Keep("hit", collision); }
    void OnCollisionStay(const Collision& collision) override { Keep("lean", collision); }
    void OnCollisionExit(const Collision& collision) override { Keep("leave", collision); }
};

class MeetingTest : public EngineTest
{
protected:
    Guest& Box(const std::string& name, Vector3 position, bool isTrigger, Object* parent = nullptr)
    {
        Object& object = CreateObject(name, parent);
        object.SetLocalPosition(position);
        object.Add<BoxCollider>().isTrigger = isTrigger;
        return object.Add<Guest>();
    }
    // A body that hangs in the air.
    Guest& Body(const std::string& name, Vector3 position, bool isTrigger = false)
    {
        Guest& guest = Box(name, position, isTrigger);
        guest.Owner().Add<RigidBody>().useGravity = false;
        return guest;
    }
    Notes Steps(int count)
    {
        notes.clear();
        for (int i = 0; i < count; ++i) runtime->Frame(time::PhysicsStep + 0.000001f);
        std::ranges::sort(notes);
        return notes;
    }
};

}

TEST_F(MeetingTest, ATriggerReportsEnterThenStayInEveryStepThenExitToBothSides)
{
    Box("Zone", {0, 0, 0}, true);
    Object& car = Body("Car", {0.5f, 0, 0}).Owner();
    EXPECT_EQ(Steps(1), (Notes{"Car enter Zone", "Zone enter Car"}));
    EXPECT_EQ(Steps(1), (Notes{"Car stay Zone", "Zone stay Car"}));
    Seconds(5); // long enough to fall asleep
    EXPECT_TRUE(car.Get<RigidBody>()->IsSleeping());
    EXPECT_EQ(Steps(1), (Notes{"Car stay Zone", "Zone stay Car"}));
    car.SetPosition({0.9f, 0.9f, 0}); // still a corner
    EXPECT_EQ(Steps(1), (Notes{"Car stay Zone", "Zone stay Car"}));
    car.SetPosition({0, 3, 0});
    EXPECT_EQ(Steps(2), (Notes{"Car exit Zone", "Zone exit Car"}));
}

TEST_F(MeetingTest, OnlyWhatHasABodyIsNoticed)
{
    struct Case
    {
        const char* what;
        bool triggerA, bodyA, triggerB, bodyB, meet;
    };
    const Case cases[] = {
        {"two bodies that are triggers", true, true, true, true, true},
        {"a trigger with a body and one without", true, true, true, false, true},
        {"a trigger with a body and a wall", true, true, false, false, true},
        {"two triggers that stand still", true, false, true, false, false},
        {"a trigger and a wall", true, false, false, false, false},
    };
    for (const Case& c : cases)
    {
        Restart();
        Guest& a = c.bodyA ? Body("A", {}, c.triggerA) : Box("A", {}, c.triggerA);
        Guest& b = c.bodyB ? Body("B", {0.5f, 0, 0}, c.triggerB) : Box("B", {0.5f, 0, 0}, c.triggerB);
        for (Guest* guest : {&a, &b})
            if (RigidBody* body = guest->Get<RigidBody>()) body->isKinematic = true;
        EXPECT_EQ(Steps(1), (c.meet ? Notes{"A enter B", "B enter A"} : Notes{})) << c.what;
        Seconds(3);
        EXPECT_EQ(Steps(1), (c.meet ? Notes{"A stay B", "B stay A"} : Notes{})) << c.what << ", at rest";
    }
}

TEST_F(MeetingTest, TheObjectsOfTheColliderAndOfItsBodyAreTold)
{
    Guest& car = Body("Car", {0, 0, 0});
    Guest& sensor = Box("Sensor", {0, 0, 5}, true, &car.Owner()); // ahead of the car, and part of it
    Box("Wall", {0, 0, 5}, false);
    EXPECT_EQ(Steps(1), (Notes{"Car enter Wall", "Sensor enter Wall", "Wall enter Sensor"}));
    car.Owner().SetPosition({9, 0, 0}); // the sensor comes along
    EXPECT_EQ(Steps(1), (Notes{"Car exit Wall", "Sensor exit Wall", "Wall exit Sensor"}));
    car.Get<RigidBody>()->SetVelocity({-100, 0, 0});
    EXPECT_EQ(Steps(3), (Notes{"Car enter Wall", "Sensor enter Wall", "Wall enter Sensor"}));
    sensor.Owner().SetLocalPosition({0, 0, 0}); // within its own car: that is no meeting
    Steps(1);
    EXPECT_EQ(Steps(1), Notes{});
}

TEST_F(MeetingTest, SwitchingOffRaisesNoExitAndSwitchingOnRaisesEnter)
{
    Object& zone = Box("Zone", {}, true).Owner();
    Object& car = Body("Car", {}).Owner();
    const Notes enter{"Car enter Zone", "Zone enter Car"};
    EXPECT_EQ(Steps(1), enter);
    zone.SetActive(false);
    EXPECT_EQ(Steps(2), Notes{});
    zone.SetActive(true);
    EXPECT_EQ(Steps(1), enter);
    car.SetActive(false);
    EXPECT_EQ(Steps(2), Notes{});
    car.SetActive(true);
    EXPECT_EQ(Steps(1), enter);
    car.Get<Collider>()->SetEnabled(false);
    EXPECT_EQ(Steps(2), Notes{});
    car.Get<Collider>()->SetEnabled(true);
    EXPECT_EQ(Steps(1), enter);
    Destroy(&zone);
    Steps(1);
    EXPECT_EQ(Steps(1), Notes{});
}

TEST_F(MeetingTest, WhatIsScaledOrMovesToAnotherParentIsMeasuredAnew)
{
    Object& zone = Box("Zone", {3, 0, 0}, true).Owner();
    Object& car = Body("Car", {}).Owner();
    const Notes enter{"Car enter Zone", "Zone enter Car"}, exit{"Car exit Zone", "Zone exit Car"};
    EXPECT_EQ(Steps(2), Notes{});
    zone.SetLocalScale({6, 1, 1});
    EXPECT_EQ(Steps(1), enter);
    zone.SetLocalScale(Vector3(1));
    EXPECT_EQ(Steps(1), exit);
    Object& street = CreateObject("Street");
    street.SetPosition({-3, 0, 0});
    zone.SetParent(&street, false);
    EXPECT_EQ(Steps(1), enter);
    street.SetLocalScale({2, 1, 1});
    EXPECT_EQ(Steps(1), exit);
    street.SetLocalScale(Vector3(1));
    EXPECT_EQ(Steps(1), enter);

    // A body may go and leave its collider behind, which is not noticed without one.
    Destroy(car.Get<RigidBody>());
    Steps(1);
    EXPECT_EQ(Steps(1), exit);
    EXPECT_EQ(Steps(1), Notes{});
}

TEST_F(MeetingTest, DisabledComponentsAreToldAndObjectsThatAreSwitchedOffAreNot)
{
    Guest& zone = Box("Zone", {}, true);
    Guest& second = zone.Owner().Add<Guest>();
    Guest& car = Body("Car", {});
    second.SetEnabled(false);
    EXPECT_EQ(Steps(1), (Notes{"Car enter Zone", "Zone enter Car", "Zone enter Car"}));

    // The first component switches the object off: the second one is not told any more, nor is it of other
    // meetings in the same step.
    car.Owner().SetActive(false);
    Steps(1);
    zone.onEnter = [&](Collider&) { zone.Owner().SetActive(false); };
    car.Owner().SetActive(true);
    Body("Bus", {});
    EXPECT_EQ(Steps(1), (Notes{"Bus enter Zone", "Bus hit Car", "Car enter Zone", "Car hit Bus", "Zone enter Car"}));
}

TEST_F(MeetingTest, LayersThatDoNotCollideDoNotMeet)
{
    Guest& ghost = Body("Ghost", {});
    Box("Zone", {}, true);
    Box("Wall", {0, -0.9f, 0}, false);
    ghost.Owner().layer = 9;
    layers::SetCollide(0, 9, false);
    EXPECT_EQ(Steps(2), Notes{});
    EXPECT_EQ(ghost.Owner().Position(), Vector3(0));
    ghost.Owner().layer = 0;
    EXPECT_EQ(Steps(1), (Notes{"Ghost enter Zone", "Ghost hit Wall", "Wall hit Ghost", "Zone enter Ghost"}));
    layers::SetCollide(0, 9, true);
}

class LayersTest : public AssetTest
{
};

TEST_F(LayersTest, TheirNamesAndWhatPassesWhatAreData)
{
    Write("settings/layers.json",
          R"({"layers": ["Default", "Car", "Ghost"], "apart": [["Car", "Ghost"], ["Car", "Bus"]]})");
    log::Capture log;
    layers::LoadSettings();
    EXPECT_TRUE(log.Contains("\"Bus\""));
    auto crate = [](const std::string& name, const std::string& layer, int height) {
        return fmt::format(R"({{"name": "{}", "layer": "{}", "position": [0, {}, 0], "components": [
            {{"type": "BoxCollider"}}, {{"type": "RigidBody", "useGravity": {}}}]}})",
                           name, layer, height, height > 0);
    };
    WriteScene("Yard", crate("Floor", "Car", 0) + "," + crate("Ghost", "Ghost", 3) + "," + crate("Lost", "Attic", 9));
    LoadScene("Yard");
    EXPECT_TRUE(log.Contains("/Lost: there is no layer \"Attic\""));
    FindObject("Floor")->Get<RigidBody>()->isKinematic = true;
    const Ray down{{0, 20, 0}, -Up};
    EXPECT_EQ(physics::Raycast(down, physics::Far, LayerMask::Of({"Car"}))->collider->Owner().name, "Floor");
    EXPECT_EQ(physics::SphereCast(down, 0.3f, physics::Far, LayerMask::Of({"Ghost"}))->collider->Owner().name, "Ghost");
    Seconds(2);
    EXPECT_LT(FindObject("Ghost")->Position().y, -5) << "falls through the car";
    EXPECT_NEAR(FindObject("Lost")->Position().y, 1, 0.1f);
}

TEST_F(MeetingTest, ACollisionTellsWhereHowFastAndHowHard)
{
    Guest& wall = Box("Wall", {0, 0, 3}, false);
    Guest& car = Body("Car", {0, 0, 0});
    RigidBody& body = *car.Get<RigidBody>();
    body.mass = 2;
    body.SetVelocity({0, 0, 10});
    Seconds(0.5f);
    ASSERT_FALSE(car.collisions.empty());
    const Collision& hit = car.collisions.front();
    EXPECT_EQ(hit.other, wall.Get<Collider>());
    EXPECT_EQ(hit.body, nullptr);
    EXPECT_NEAR(hit.relativeVelocity.z, -10, 0.01f);
    EXPECT_NEAR(hit.impulse, 20, 1);
    ASSERT_FALSE(hit.points.empty());
    EXPECT_NEAR(hit.points[0].point.z, 2.5f, 0.4f);
    EXPECT_NEAR(hit.points[0].normal.z, -1, 0.01f);
    const Collision& felt = wall.collisions.front();
    EXPECT_EQ(felt.body, &body);
    EXPECT_NEAR(felt.relativeVelocity.z, 10, 0.01f);
    EXPECT_NEAR(felt.points[0].normal.z, 1, 0.01f);

    car.Owner().SetPosition({0, 0, 2.01f});
    body.useGravity = true;
    physics::SetGravity({0, 0, 9.81f}); // leans on the wall
    Steps(5);
    EXPECT_EQ(Steps(1), (Notes{"Car lean Wall", "Wall lean Car"}));
    body.SetVelocity({0, 0, -9});
    Steps(1);
    EXPECT_EQ(Steps(1), (Notes{"Car leave Wall", "Wall leave Car"}));
}
