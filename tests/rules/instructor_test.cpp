#include "core/state/settings.h"
#include "rules/instructor/notification_collider.h"
#include "support/running_level.h"

namespace
{

class MessageTest : public EngineTest
{
protected:
    // Through a zone in the middle.
    std::string Pass()
    {
        hud.told = "";
        KRVGameConstants::SelectedInstructorMood = "Stern";
        for (float z = -10; z < 10; z += 0.5f, Frames(1)) car.SetPosition({0, 1, z});
        return hud.told;
    }

    WrittenHud& hud = CreateObject("Hud").Add<WrittenHud>();
    Object& car = [this]() -> Object& {
        Object& object = CreateObject("Car");
        object.tag = "Car";
        object.SetPosition({0, 1, -10});
        object.Add<RigidBody>().isKinematic = true;
        object.Add<BoxCollider>().isTrigger = true;
        return object;
    }();
};

}

TEST_F(MessageTest, TheInstructorSpeaksWhereTheAuthorWantsHimTo)
{
    Object& zone = Instantiate(*resources::Load<Object>("Rules/Message"), nullptr, [](Object& object) {
        object.Get<NotificationCollider>()->message = LocalisableText::CreateNonLocalised("Rules.NoParking");
    });
    EXPECT_EQ(Pass(), "No Parking! ") << "a key is found whether it is marked as one or not";
    EXPECT_EQ(KRVGameConstants::SelectedInstructorMood.Get(), "Happy");
    EXPECT_EQ(Pass(), "") << "once";
    Destroy(&zone);

    Object& silent = Instantiate(*resources::Load<Object>("Rules/Message"));
    EXPECT_EQ(Pass(), "");
    EXPECT_EQ(KRVGameConstants::SelectedInstructorMood.Get(), "Stern");
    Destroy(&silent);
    Frames(1);

    Object& many = CreateObject("Many");
    many.SetPosition({0, 1, 0});
    many.Add<BoxCollider>().isTrigger = true;
    many.SetActive(false);
    many.Add<MultipleNotificationCollider>().message = {LocalisableText::CreateNonLocalised("Left!"),
                                                        LocalisableText::CreateNonLocalised("Right!")};
    many.SetActive(true);
    std::set<std::string> heard;
    for (int i = 0; i < 20; ++i) heard.insert(Pass());
    EXPECT_EQ(heard, (std::set<std::string>{"Left! ", "Right! "}));
}
