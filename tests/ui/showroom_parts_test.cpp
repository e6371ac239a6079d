// What scenes that show cars are put together from.

#include "ui/garage/showroom_parts.h"

#include "core/state/game_constants.h"
#include "engine/input/input.h"
#include "engine/render/mesh_renderer.h"
#include "engine/storage/stored.h"
#include "engine/ui/text.h"
#include "support/interface_test.h"

using namespace engine;

// Builds the parts of a showroom one at a time from bare objects, without loading a scene, and
// checks what each does to the objects it is given. A part is wired through its public fields
// first and then run for some frames or called directly. Some parts read stored values or the
// current scene of GameConstants, so tests set these before the part has to act on them.
class ShowroomPartsTest : public InterfaceTest
{
};

TEST_F(ShowroomPartsTest, ABadgeSaysHowManyStarsACarTakesAndTheChosenCarStandsThere)
{
    // These share their storage keys with the parts under test: what is written here is what the
    // badge and the car changer read, and a choice made by the changer can be read back from
    // chosen.
    Stored<int> chosen{"Car", 0}, fourth{"car4", 0};
    Object& badge = CreateObject("Badge");
    auto& label = CreateObject("Label", &badge).Add<Text>();
    auto& stars = badge.Add<StarsRequired>();
    stars.starsRequiredForThisCar = 40;
    stars.isCar4Stars = true;
    auto& changer = CreateObject("Cars").Add<CarChanger>();
    for (const char* name : {"first", "second"})
    {
        Object& car = CreateObject(name);
        // Cars start hidden, so one that is active later was shown by the changer.
        car.SetActive(false);
        changer.cars.push_back(car);
    }
    chosen = 1;
    Frames(1);
    EXPECT_EQ(std::string(label.text), "40");
    EXPECT_FALSE(changer.cars[0]->IsActive());
    EXPECT_TRUE(changer.cars[1]->IsActive());
    Object& third = CreateObject("third");
    third.SetActive(false);
    // The third car is not in the changer's list: Choose shows the object it is handed and stores
    // the number 2.
    changer.Choose(2, third);
    EXPECT_TRUE(third.IsActive());
    EXPECT_EQ(chosen, 2);

    // The badge looks up whether the car is owned when it is switched on, so it is turned off and
    // on again around the change, and then hides itself.
    badge.SetActive(false);
    fourth = 1;
    badge.SetActive(true);
    EXPECT_FALSE(badge.IsActive()) << "it is his now";
}

TEST_F(ShowroomPartsTest, CategoriesScrollByTheirButtons)
{
    auto& scroll = canvas.Owner().Add<CarCategoryScrolling>();
    auto& panel = *Add("Panel", {100, 0, 200, 600}).Get<Box>();
    scroll.carCategoryScrollingPanel = &panel;
    scroll.categoryButtons = {Add("Button", {0, 0, 200, 120}, &panel.Owner())};
    scroll.SnapToElement(3);
    // Element 3 lies three button heights of 120 up, at -360, and the panel keeps its x of 100. A
    // single scroll step moves it by 100, whatever the height of a button.
    EXPECT_EQ(panel.position, Vector2(100, -360));
    scroll.CategoryScrollDown();
    EXPECT_FLOAT_EQ(panel.position.y, -260);
    scroll.CategoryScrollUp();
    EXPECT_FLOAT_EQ(panel.position.y, -360);

    int middle = -1;
    // Five entries of the same button will do, since its height and the length of the list are
    // what the positions depend on.
    scroll.categoryButtons.resize(5, scroll.categoryButtons.front());
    scroll.scrolled.Add(&scroll, [&](int element) { middle = element; });
    scroll.CategoryScrollUp();
    // From -360 one step leads to -460, which is 3.83 button heights, so element 4 is the nearest.
    EXPECT_EQ(middle, 4);
    scroll.SnapToElement(4);
    scroll.CategoryScrollUp();
    // From element 4 at -480 the step leads to -580, nearest to a sixth element that does not
    // exist, so the count starts again at 0.
    EXPECT_EQ(middle, 0) << "after the last comes the first";
}

TEST_F(ShowroomPartsTest, TheCameraIsDraggedOnlyWhereCarsAreChosenAndNeverBelowTheFloor)
{
    auto& constants = CreateObject("Constants").Add<GameConstants>();
    Object& camera = CreateObject("Camera");
    camera.Add<DragMouseOrbit>();
    // Moves the finger by the given way once a frame for 60 frames, so {5, -5} adds up to 300
    // pixels across and 300 the other way. The angles are read after the release.
    const auto drag = [&](Vector2 way) {
        input::SendTouch(1, input::Phase::Began, {900, 500});
        Frames(1);
        for (int step = 1; step <= 60; ++step)
        {
            input::SendTouch(1, input::Phase::Moved, Vector2(900, 500) + way * static_cast<float>(step));
            Frames(1);
        }
        input::SendTouch(1, input::Phase::Ended, Vector2(900, 500) + way * 60.0f);
        Frames(2);
        return camera.Angles();
    };
    // The scene has not been set to CAR_SELECT yet, so the same drag that turns the camera below
    // must do nothing here.
    EXPECT_EQ(drag({5, -5}), Vector3(0));
    constants.currentScene = GameConstants::Scenes::CAR_SELECT;
    const Vector3 above = drag({5, -5});
    EXPECT_GT(above.x, 10);
    // The tilt stops at 30 degrees; the extra 0.1 leaves room for rounding.
    EXPECT_LT(above.x, 30.1f);
    EXPECT_GT(above.y, 10);
    // Drags far the other way, 1800 pixels in all, which would carry the camera well under the
    // floor if the angle were not held at 0.
    EXPECT_NEAR(drag({0, 30}).x, 0, 0.1f);
}

TEST_F(ShowroomPartsTest, ATurntableTurnsWhileItIsWanted)
{
    Object &table = CreateObject("Table"), &picture = CreateObject("Picture");
    picture.SetActive(false);
    auto& turn = CreateObject("Turn").Add<RotateCar>();
    turn.spawnPoint = table;
    turn.carcanvas = picture;
    turn.YAngle = 30;
    turn.EnableCarCanvas();
    Seconds(1);
    // YAngle is a speed in degrees a second: 30 for one second gives about 30, give or take a
    // frame.
    EXPECT_NEAR(table.Angles().y, 30, 1);
    EXPECT_TRUE(picture.IsActive());
    turn.DisableScript();
    Seconds(1);
    // Stopping also turns the table back to its start, and the second that passed shows that it
    // stays there.
    EXPECT_EQ(table.Angles(), Vector3(0));
    EXPECT_FALSE(picture.IsActive());
}

TEST_F(ShowroomPartsTest, AHallIsPaintedInOneScheme)
{
    auto& hall = CreateObject("Hall").Add<GarageColors>();
    const auto box = Model::Box({1, 1, 1}, {});
    // Pairs each part of the hall with its list of materials, so that one loop can fill the four
    // alike.
    const std::pair<Ref<Object>*, GarageColors::Materials*> things[]{{&hall.garage1, &hall.garage1Colors},
                                                                     {&hall.garage2, &hall.garage2Colors},
                                                                     {&hall.garage3, &hall.garage3Colors},
                                                                     {&hall.garage4, &hall.garage4Colors}};
    for (const auto& [thing, colors] : things)
    {
        *thing = CreateObject("Thing");
        (*thing)->Add<MeshRenderer>().model = box.get();
        // The schemes stand in the same order in each list, because one index has to mean the same
        // scheme for the whole hall.
        for (const char* scheme : {"red", "blue"})
        {
            colors->push_back(box->materials.front()->Copy());
            colors->back()->name = scheme;
        }
    }
    Frames(1);
    const auto scheme = [](const Ref<Object>& thing) { return thing->Get<MeshRenderer>()->SharedMaterial(0)->name; };
    // Which scheme is taken is left open, so the parts are compared with the first one and not
    // with a fixed name.
    for (const auto& [thing, colors] : things) EXPECT_EQ(scheme(*thing), scheme(hall.garage1));
    // Without this, a hall that was not painted at all would pass, as its four parts would still
    // share the model's own material.
    EXPECT_NE(scheme(hall.garage1), box->materials.front()->name);
}
