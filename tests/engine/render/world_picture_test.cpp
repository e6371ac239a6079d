#include "engine/app/screen.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "support/picture_test.h"

using namespace engine;

// A camera above a grey square of 20 metres; up in the picture is +z.
class WorldPictureTest : public PictureTest
{
protected:
    void SetUp() override
    {
        PictureTest::SetUp();
        if (IsSkipped()) return;
        camera = &CreateObject("Camera").Add<Camera>();
        camera->Owner().SetPlace({0, 20, 0}, AngleAxis(90, Right));
        camera->fieldOfView = 45;
        day = &CreateObject("Day").Add<Daylight>();
        day->fog = false;
        day->direction = 0; // the noon sun stands in the south: shadows fall towards +z
        Place({0, -0.5f, 0}, {20, 1, 20}, {0.7f, 0.7f, 0.7f});
    }

    MeshRenderer& Place(Vector3 at, Vector3 size, Color color)
    {
        auto& renderer = CreateObject("Box").Add<MeshRenderer>();
        renderer.model = models.emplace_back(Model::Box(size, color)).get();
        renderer.Owner().SetPosition(at);
        return renderer;
    }

    // At a point on the ground, in metres.
    float Ground(float x, float z) const
    {
        const Vector3 at = camera->WorldToScreen({x, 0, z});
        return Brightness(static_cast<int>(at.x), static_cast<int>(at.y));
    }

    Camera* camera = nullptr;
    Daylight* day = nullptr;
    std::vector<std::unique_ptr<Model>> models;
};

TEST_F(WorldPictureTest, TheSunThrowsShadowsAwayFromItself)
{
    Place({0, 3, 0}, {4, 1, 4}, {1, 0, 0});
    for (int tier : {6, 7, 8})
    {
        SCOPED_TRACE(tier);
        render::SetQuality(tier);
        Shoot();
        EXPECT_GT(Ground(0, -5), 150);
        EXPECT_LT(Ground(0, 3.8f), Ground(0, -5) * 0.75f);
        const std::string lid = Pixel(32, 24);
        EXPECT_GT(lid.substr(1, 2), "c0") << lid; // the box shows its upper side, in its colour
        EXPECT_LT(lid.substr(3, 2), "60") << lid;
    }
}

TEST_F(WorldPictureTest, LampsShineAtNightWhereTheyStand)
{
    auto& lamp = CreateObject("Lamp").Add<Light>();
    lamp.Owner().SetPlace({5, 3, 3}, AngleAxis(90, Right));
    lamp.kind = Light::Kind::Spot;
    lamp.onlyAtNight = true;
    lamp.intensity = 3;
    Shoot();
    const float byDay = Ground(5, 3);
    EXPECT_NEAR(byDay, Ground(5, -3), 8);
    day->hour = 0;
    EXPECT_TRUE(Daylight::IsNight());
    Shoot();
    EXPECT_LT(Ground(-5, 3), byDay * 0.6f);
    EXPECT_GT(Ground(5, 3), Ground(-5, 3) * 1.5f);
    EXPECT_LT(Ground(5, -3), Ground(5, 3) * 0.7f); // outside of its cone

    // However many small ones, such as indicators, flash before the eye.
    render::SetQuality(6);
    Shoot();
    const float before = Ground(5, 3);
    for (int i = 0; i < 10; ++i)
    {
        auto& small = CreateObject("Small").Add<Light>();
        small.Owner().SetPosition({5, 13, 3});
        small.range = 1.5f;
    }
    Shoot();
    EXPECT_NEAR(Ground(5, 3), before, 2);
}

TEST_F(WorldPictureTest, AMirrorBeforeTheEyeHidesTheShineOfALamp)
{
    day->hour = 0;
    auto& lamp = CreateObject("Lamp").Add<Light>();
    lamp.Owner().SetPosition({0, 5, 0});
    lamp.halo = lamp.range = 1;
    Shoot();
    const float shine = Brightness(32, 24);
    Place({0, 19, 0}, {0.5f, 0.01f, 0.5f}, {0, 0, 0}).OwnMaterial().blend = Material::Blend::Transparent;
    Shoot();
    EXPECT_LT(Brightness(32, 24), shine * 0.5f);
}

// Such as the front of a sign and the plate behind it, seen by a driver whose wheel is close before his eyes.
TEST_F(WorldPictureTest, WhatLiesAMillimetreBeforeSomethingIsSeenFromFarAway)
{
    camera->nearDistance = 0.05f;
    camera->fieldOfView = 5;
    constexpr Vector3 Away(700, 0, -600); // from the middle of a town
    for (const float distance : {120, 60, 20})
    {
        camera->Owner().SetPlace(Away + Vector3(0, 8, 0), AngleAxis(8, Up));
        const Vector3 at = Away + Vector3(0, 8, distance);
        Place(at - Forward * 0.001f, {40, 40, 0.02f}, {1, 0, 0});
        Place(at, {40, 40, 0.02f}, {0, 0, 0}); // what is drawn last wins where depths are alike
        for (int tier : {6, 8})
        {
            render::SetQuality(tier);
            Shoot();
            for (int x = 2; x < 62; x += 4)
                for (int y = 2; y < 46; y += 4)
                    EXPECT_GT(Pixel(x, y).substr(1, 2), "60") << distance << " m, " << x << "," << y;
        }
    }
}

// The simpler forms of houses have some.
TEST_F(WorldPictureTest, TrianglesThinnerThanADotLeaveNoBlackOnes)
{
    screen::SetSize(640, 480);
    for (int i = 0; i < 400; ++i)
    {
        Place({i % 20 - 10, 2, i / 20 - 10}, {9, 1e-5f, 1e-5f}, {1, 1, 1}).Owner().SetRotation(AngleAxis(i * 3.1f, Up));
        std::vector<Vertex>& corners = models.back()->parts[0].meshes[0].vertices;
        for (size_t k = 0; k < corners.size(); k += 2) corners[k].color = {0, 0, 0};
        models.back()->Changed();
    }
    Shoot();
    int black = 0;
    for (int x = 120; x < 520; ++x)
        for (int y = 40; y < 440; ++y) black += Brightness(x, y) < 30;
    EXPECT_EQ(black, 0);
}

TEST_F(WorldPictureTest, HeadlampsLightTheRoadAndNoUpperFloors)
{
    camera->Owner().SetPlace({0, 4, -10}, {1, 0, 0, 0});
    Place({0, 5, 12}, {20, 10, 1}, {0.7f, 0.7f, 0.7f}); // a house across the street
    day->hour = 0;
    const auto redOf = [&](Vector3 point) {
        const Vector3 at = camera->WorldToScreen(point);
        return std::stoi(Pixel(static_cast<int>(at.x), static_cast<int>(at.y)).substr(1, 2), nullptr, 16);
    };
    const Vector3 door(0, 0.8f, 11.5f), attic(0, 7, 11.5f);
    Shoot();
    const int doorBefore = redOf(door), atticBefore = redOf(attic);
    auto& lamps = CreateObject("Lamps").Add<Light>();
    lamps.Owner().SetPosition({0, 0.7f, -4});
    lamps.kind = Light::Kind::Headlamps;
    lamps.intensity = 10;
    lamps.range = 50;
    lamps.angle = 110;
    Shoot();
    EXPECT_GT(redOf(door), doorBefore + 60);
    EXPECT_LT(redOf(attic), atticBefore + 30);
}

TEST_F(WorldPictureTest, FogTakesWhatIsFarAway)
{
    camera->Owner().SetPlace({0, 1, -10}, {1, 0, 0, 0});
    Place({-2, 1, 0}, {3, 3, 1}, {0, 0, 0});
    Place({8, 4, 60}, {12, 12, 1}, {0, 0, 0});
    auto redOf = [&](Vector3 point) {
        const Vector3 at = camera->WorldToScreen(point);
        return std::stoi(Pixel(static_cast<int>(at.x), static_cast<int>(at.y)).substr(1, 2), nullptr, 16);
    };
    const Vector3 near(-2, 1, -0.5f), far(8, 4, 59.5f);
    Shoot();
    const int clear = redOf(far);
    EXPECT_LT(clear, 60);
    day->fog = true;
    day->fogColor = {1, 0, 0};
    day->fogDistance = 40;
    Shoot();
    EXPECT_GT(redOf(far), clear + 100);
    EXPECT_LT(redOf(near), redOf(far) / 2);
    camera->clear = Camera::Clear::Color;
    Shoot();
    EXPECT_NEAR(redOf(far), clear, 2) << "no weather on a card";
}

TEST_F(WorldPictureTest, CamerasShareThePictureAndDrawIntoTextures)
{
    // The right half: an empty view in plain green, drawn over the first.
    auto& right = CreateObject("Right").Add<Camera>();
    right.view = {0.5f, 0, 0.5f, 1};
    right.depth = 1;
    right.clear = Camera::Clear::Color;
    right.background = {0, 0.5f, 0};
    right.layers = LayerMask{0};
    Shoot();
    EXPECT_GT(Brightness(16, 24), 150);
    EXPECT_LT(Brightness(48, 24), 70);

    // What lies ahead of the camera is in the upper part of its texture.
    Place({0, 1, 4}, {20, 1, 4}, {0, 0, 0});
    RenderTexture texture(32);
    camera->target = texture;
    DrawList list;
    list.vertices = {{{0, 0}, {0, 1}, ~0u}, {{64, 0}, {1, 1}, ~0u}, {{64, 48}, {1, 0}, ~0u}, {{0, 48}, {0, 0}, ~0u}};
    list.indices = {0, 1, 2, 0, 2, 3};
    list.commands = {{texture, {0, 0, -1, 0}, 0, 6}};
    render::SubmitToScreen(list, 0);
    Shoot();
    EXPECT_LT(Brightness(32, 36), 90);
    EXPECT_GT(Brightness(32, 12), 150);
}

TEST_F(WorldPictureTest, ListsStandInTheWorldAmongOtherThings)
{
    Place({3, 4, 0}, {4, 1, 4}, {0, 0, 1});
    DrawList list;
    list.vertices = {
        {{-6, -2}, {}, 0xff000000}, {{6, -2}, {}, 0xff000000}, {{6, 2}, {}, 0xff000000}, {{-6, 2}, {}, 0xff000000}};
    list.indices = {0, 1, 2, 0, 2, 3};
    list.commands = {{nullptr, {0, 0, -1, 0}, 0, 6}};
    render::SubmitToWorld(list, glm::translate(Matrix4(1), Vector3(0, 1, 0)) * glm::mat4_cast(AngleAxis(90, Right)), 0);
    Shoot();
    EXPECT_LT(Ground(-3, 0), 20);
    EXPECT_GT(Ground(-3, 6), 120);
    EXPECT_LT(Pixel(44, 24).substr(1, 2), "30"); // the blue box hides the list
    EXPECT_GT(Pixel(44, 24).substr(5, 2), "a0");
}

TEST_F(WorldPictureTest, TransparentThingsAreDrawnFromFarToNear)
{
    auto pane = [&](float height, Color color) -> MeshRenderer& {
        MeshRenderer& renderer = Place({0, height, 0}, {8, 0.1f, 8}, color);
        renderer.OwnMaterial().blend = Material::Blend::Transparent;
        return renderer;
    };
    pane(6, {1, 0, 0, 0.8f}); // the near one first
    MeshRenderer& far = pane(2, {0, 0, 1, 0.8f});
    Shoot();
    const std::string seen = Pixel(32, 24);
    EXPECT_GT(seen.substr(1, 2), "b0") << seen;
    EXPECT_LT(seen.substr(5, 2), "90") << seen;
    EXPECT_GT(seen.substr(5, 2), "20") << seen; // shines through
    far.order = 1;
    Shoot();
    EXPECT_GT(Pixel(32, 24).substr(5, 2), "b0");
}

TEST_F(WorldPictureTest, TheGroundIsDarkerAroundWhatStandsOnIt)
{
    day->cloudiness = 1;
    render::SetQuality(6); // without ambient occlusion
    camera->Owner().SetPosition({2, 6, 0});
    MeshRenderer& post = Place({4, 0, 0}, {2, 2, 2}, {1, 1, 1});
    for (Vertex& vertex : models.back()->parts[0].meshes[0].vertices) vertex.position.y += 1;
    models.back()->Changed();
    Shoot();
    const float beside = Ground(2.8f, 0), away = Ground(1.5f, 0);
    post.Owner().SetActive(false);
    Shoot();
    EXPECT_LT(beside, Ground(2.8f, 0) - 8);
    EXPECT_NEAR(away, Ground(1.5f, 0), 3);
}

TEST_F(WorldPictureTest, WhatIsDrawnInOneGoKeepsItsOwnPlaceAndColours)
{
    const std::pair<float, Color> boxes[] = {{-5, {1, 0, 0}}, {0, {0, 1, 0}}, {5, {0, 0, 1}}};
    for (auto& [x, color] : boxes) Place({x, 1, 0}, {2, 1, 2}, color);
    MeshRenderer& again = Place({-5, 1, 5}, {2, 1, 2}, {1, 0, 0}); // the same model twice, in two colours
    MeshRenderer& other = CreateObject("Twin").Add<MeshRenderer>();
    other.model = again.model;
    other.OwnMaterial().color = {0, 0, 1};
    other.Owner().SetPosition({5, 1, 5});
    other.Owner().SetLocalScale({-1, 1, 1});
    Shoot();
    auto strongest = [&](float x, float z) {
        const Vector3 at = camera->WorldToScreen({x, 1, z});
        const std::string seen = Pixel(static_cast<int>(at.x), static_cast<int>(at.y));
        const std::string parts[] = {seen.substr(1, 2), seen.substr(3, 2), seen.substr(5, 2)};
        return std::ranges::max_element(parts) - parts;
    };
    for (int i = 0; i < 3; ++i) EXPECT_EQ(strongest(boxes[i].first, 0), i);
    EXPECT_EQ(strongest(-5, 5), 0);
    EXPECT_EQ(strongest(5, 5), 2);
}

TEST_F(WorldPictureTest, WetRoadsMirrorWhatStandsThereAndLawnsDoNot)
{
    camera->Owner().SetPlace({0, 1, -9}, AngleAxis(5, Right));
    Place({0, 2, 5}, {20, 4, 1}, {1, 0, 0});
    Object& rain = CreateObject("Rain");
    rain.Add<WetGround>();
    Material& ground = FindComponents<MeshRenderer>()[0]->OwnMaterial();
    for (const float roughness : {0.9f, 1.0f})
    {
        SCOPED_TRACE(roughness);
        ground.roughness = roughness;
        auto redness = [&](bool isWet) {
            rain.SetActive(isWet);
            Shoot();
            const std::string seen = Pixel(32, 20);
            return std::stof("0x" + seen.substr(1, 2)) / (std::stof("0x" + seen.substr(5, 2)) + 1);
        };
        const float dry = redness(false), wet = redness(true);
        if (roughness < 1)
            EXPECT_GT(wet, dry * 1.3f);
        else
            EXPECT_NEAR(wet, dry, 0.02f);
    }
}

TEST_F(WorldPictureTest, SnowLiesOnLawnsAndRoofsAndNotOnWallsOrIndoors)
{
    camera->Owner().SetPlace({0, 6, -12}, AngleAxis(25, Right)); // sees a wall and the lawn before it
    Place({0, 2, 2}, {20, 4, 1}, {0.05f, 0.2f, 0.05f});
    Material& ground = FindComponents<MeshRenderer>()[0]->OwnMaterial();
    ground.color = {0.05f, 0.2f, 0.05f};
    Object& snow = CreateObject("Snow");
    snow.Add<SnowCover>();
    const auto brighterBy = [&](Vector3 place) {
        const Vector3 at = camera->WorldToScreen(place);
        float seen[2];
        for (const bool snows : {false, true})
        {
            snow.SetActive(snows);
            Shoot();
            seen[snows] = Brightness(static_cast<int>(at.x), static_cast<int>(at.y));
        }
        return seen[1] - seen[0];
    };
    for (const auto& [roughness, isWhite] : {std::pair(1.0f, true), {0.85f, true}, {0.96f, false}})
    {
        ground.roughness = roughness;
        EXPECT_EQ(brighterBy({0, 0, -3}) > 60, isWhite) << roughness;
    }
    EXPECT_LT(brighterBy({0, 2, 1.5f}), 10) << "the wall";
}

TEST_F(WorldPictureTest, SnowLiesOnTheRoofsOfCarsAndNotOnTheirBonnetsOrTheirPanes)
{
    const float car = 0.3f, pane = 0.08f; // as rough
    const struct
    {
        float height, roughness;
        bool isWhite;
    } cases[] = {{1.5f, car, true}, {0.9f, car, false}, {1.5f, pane, false}};
    CreateObject("Snow").Add<SnowCover>();
    for (const auto& [height, roughness, isWhite] : cases)
    {
        MeshRenderer& roof = Place({0, 0, 0}, {6, height * 2, 6}, {0.3f, 0, 0});
        roof.OwnMaterial().roughness = roughness;
        Shoot();
        EXPECT_EQ(Pixel(32, 24).substr(3, 2) > "80", isWhite) << height << " " << roughness << " " << Pixel(32, 24);
        roof.Owner().Destroy();
        Frames(1);
    }
}

TEST_F(WorldPictureTest, DropsMakeRingsOnWetGroundAndNotOnAPolishedFloor)
{
    camera->Owner().SetPlace({0, 1, -9}, AngleAxis(5, Right));
    Place({0, 2, 5}, {20, 4, 1}, {1, 0, 0});
    auto& floor = CreateObject("Floor").Add<WetGround>();
    const auto row = [&] {
        Shoot();
        std::string seen;
        for (int x = 0; x < 64; x += 2) seen += Pixel(x, 8);
        return seen;
    };
    for (const bool isPolished : {false, true})
    {
        floor.isPolished = isPolished;
        const std::string before = row();
        Seconds(0.3f);
        EXPECT_EQ(row() == before, isPolished);
    }
}

TEST_F(WorldPictureTest, OneRendererShowsItsModelAtManyPlacesUntilTheyAreTooSmall)
{
    MeshRenderer& many = Place({0, 50, 0}, {2, 1, 2}, {1, 0, 0}); // behind the camera
    auto isRed = [&](float x) {
        const Vector3 at = camera->WorldToScreen({x, 1, 0});
        return Pixel(static_cast<int>(at.x), static_cast<int>(at.y)).substr(3, 2) < "60";
    };
    const std::vector places{glm::translate(Matrix4(1), {-5, 1, 0}), glm::translate(Matrix4(1), {5, 1, 0})};
    many.ShowAt(places, 2);
    Shoot();
    EXPECT_TRUE(isRed(-5) && isRed(5));
    EXPECT_FALSE(isRed(0));
    many.ShowAt(places, 0.01f);
    Shoot();
    EXPECT_FALSE(isRed(-5) || isRed(5));
}

TEST_F(WorldPictureTest, SmallThingsAreLeftOutUnlessTheyMatter)
{
    MeshRenderer& hand = Place({0, 1, 0}, {0.5f, 0.5f, 0.5f}, {1, 0, 0});
    auto isRed = [&] { return Pixel(32, 24).substr(3, 2) < "90"; };
    Shoot();
    EXPECT_FALSE(isRed()) << Pixel(32, 24);
    hand.detail = 3;
    Shoot();
    EXPECT_TRUE(isRed()) << Pixel(32, 24);
}

TEST_F(WorldPictureTest, WhileTimeStandsStillItIsDrawnOnlyWhereItLooksDifferent)
{
    MeshRenderer& box = Place({0, 3, 0}, {4, 1, 4}, {1, 0, 0});
    time::Hold(*camera, 0);
    for (int i = 0; i < 3; ++i) Shoot();
    const std::string red = Pixel(32, 24);
    models.back()->materials[0]->color = {0, 0, 1}; // nobody is told of this, so that the kept picture shows
    Shoot();
    EXPECT_EQ(Pixel(32, 24), red);

    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a thing moves",
         [&] {
             box.Owner().SetPosition({0, 3, 5});
         }},
        {"another colour",
         [&] {
             box.OwnMaterial().color = {0, 1, 0};
         }},
        {"once more",
         [&] {
             box.OwnMaterial().color = {1, 1, 0};
         }},
        {"another hour", [&] { day->hour = 18.5f; }},
        {"another view", [&] { camera->fieldOfView = 30; }},
        {"a thing goes", [&] { Destroy(&box.Owner()); }},
        {"another size of the window", [&] { screen::SetSize(80, 60); }},
    };
    for (const auto& [what, change] : changes)
    {
        const std::vector<uint8_t> before = shot->pixels;
        change();
        for (int i = 0; i < 2; ++i) Shoot();
        EXPECT_NE(shot->pixels, before) << what;
    }
}
