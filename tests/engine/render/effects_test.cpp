// Particles, trails and lines: what there is of them, and how they look.
#include "engine/render/camera.h"
#include "engine/render/line_renderer.h"
#include "engine/render/particle_emitter.h"
#include "engine/render/trail_renderer.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"
#include "engine/ui/particle_image.h"
#include "support/picture_test.h"

using namespace engine;

class ParticleTest : public EngineTest
{
protected:
    int Count() { return static_cast<int>(emitter.Particles().size()); }
    void Fill()
    {
        emitter.speed = 0;
        // With a life of one second, 20 a second make about 20 at a time.
        emitter.rate = 20;
        emitter.life = 1;
    }

    ParticleEmitter& emitter = CreateObject("Smoke").Add<ParticleEmitter>();
};

TEST_F(ParticleTest, ComeAtTheirRateAndLiveTheirTime)
{
    Fill();
    Seconds(0.5f);
    EXPECT_NEAR(Count(), 10, 1);
    Seconds(2);
    EXPECT_NEAR(Count(), 20, 1);
    emitter.most = 5;
    // A little more than a life, so that the particles from before the limit have died.
    Seconds(1.1f);
    EXPECT_EQ(Count(), 5);

    emitter.SetEmits(false);
    Seconds(0.5f);
    EXPECT_GT(Count(), 0); // they fly on
    Seconds(0.6f);
    EXPECT_EQ(Count(), 0);
    EXPECT_TRUE(emitter.IsAlive()); // it may emit again
    emitter.Stop();
    EXPECT_FALSE(emitter.IsAlive());
}

TEST_F(ParticleTest, ARoundOfBurstsEnds)
{
    Fill();
    emitter.rate = 0;
    emitter.duration = 0.5f;
    emitter.loop = false;
    // Each burst has a time within the round and a number. The seven still live when the two come,
    // which makes nine; the last are gone at 0.4 + 1 = 1.4 s.
    emitter.bursts = {{0, 7}, {0.4f, 2}};
    Frames(1);
    EXPECT_EQ(Count(), 7);
    Seconds(0.6f);
    EXPECT_EQ(Count(), 9);
    EXPECT_FALSE(emitter.IsPlaying());
    EXPECT_TRUE(emitter.IsAlive());
    Seconds(1);
    EXPECT_FALSE(emitter.IsAlive());

    // A frame that lasts many rounds has all their bursts, and only one of a round that is not repeated.
    emitter.life = 100;
    emitter.loop = true;
    emitter.duration = 0.1f;
    emitter.bursts = {{0, 1}};
    emitter.Play();
    runtime->Frame(0.3f);
    // 0.3 s hold three rounds of 0.1, and the border may add or take one. With a life of 100 none
    // dies meanwhile.
    EXPECT_NEAR(Count(), 3, 1);
}

TEST_F(ParticleTest, FlyThroughTheWorldOrWithTheirObject)
{
    emitter.rate = 0;
    emitter.speed = 2;
    emitter.life = 10;
    emitter.Owner().SetPlace({0, 0, 0}, AngleAxis(90, Up)); // +x is ahead
    emitter.Emit(1);
    Seconds(1);
    emitter.Owner().SetPosition({0, 5, 0});
    Seconds(1);
    const Vector3 free = emitter.Particles().at(0).position;
    // Two metres a second for two seconds make 4 along +x; moving the object to y 5 leaves the
    // particle alone.
    EXPECT_NEAR(free.x, 4, 0.1f);
    EXPECT_NEAR(free.y, 0, 0.01f);

    emitter.Clear();
    emitter.local = true;
    emitter.Emit(1);
    emitter.Owner().SetPosition({0, 50, 0});
    Seconds(1);
    EXPECT_NEAR(emitter.Particles().at(0).position.z, 2, 0.1f); // ahead of it, wherever it is
    // Local positions count from the object, but the extent is in the world and has gone up with
    // it.
    EXPECT_NEAR(emitter.Extent()->center.y, 50, 0.1f);
}

using EffectDataTest = AssetTest;

TEST_F(EffectDataTest, ANumberByChanceIsOneOrTwo)
{
    // A pair is a range to draw from, a single number is fixed. Three numbers are neither: the log
    // has to name the field, and the rest must still load.
    WriteScene("Smoke", R"({"name": "Smoke", "components": [{"type": "ParticleEmitter", "rate": 50, "life": 3,
        "speed": [1, 2], "spread": 360, "area": [0, 0, 0], "size": [4, 3, 2]}]})");
    log::Capture lines;
    LoadScene("Smoke");
    EXPECT_TRUE(lines.Contains("size"));
    Seconds(1);
    auto& emitter = *FindObject("Smoke")->Get<ParticleEmitter>();
    Vector3 sum(0);
    for (const Particle& particle : emitter.Particles())
    {
        EXPECT_EQ(particle.life, 3);
        EXPECT_GE(glm::length(particle.velocity), 0.99f);
        EXPECT_LE(glm::length(particle.velocity), 2.01f);
        sum += Normalized(particle.velocity);
    }
    // Fifty unit vectors in random directions add up to about √50 = 7, while a common direction
    // would give 50; the limit is 0.4 * 50 = 20.
    EXPECT_LT(glm::length(sum), 0.4f * static_cast<float>(emitter.Particles().size())); // every way
}

// Looks down on 20 metres of empty ground; up in the picture is +z.
class EffectPictureTest : public PictureTest
{
protected:
    void SetUp() override
    {
        PictureTest::SetUp();
        // A skip in the base's SetUp returns only from there, so this one has to ask before it
        // builds anything.
        if (IsSkipped()) return;
        auto& camera = CreateObject("Camera").Add<Camera>();
        camera.Owner().SetPlace({0, 20, 0}, AngleAxis(90, Right));
        camera.orthographic = true;
        camera.size = 10;
        camera.clear = Camera::Clear::Color;
        camera.background = {0, 0, 0};
    }
    // A point on the ground, in metres.
    std::string At(float x, float z) const
    {
        // 20 metres on 48 pixels are 2.4 pixels a metre, counted from the middle at 32, 24.
        // Without the # the hex digits remain, and at equal length they sort like numbers, so
        // tests can compare the strings; red comes first and weighs most.
        return Pixel(static_cast<int>(32 + x * 2.4f), static_cast<int>(24 + z * 2.4f)).substr(1);
    }
};

TEST_F(EffectPictureTest, ALinesPictureRunsAlongIt)
{
    // Upper half red, lower half green.
    Texture texture;
    texture.width = 1;
    texture.height = 2;
    texture.smooth = texture.mipmaps = false;
    texture.pixels = {255, 0, 0, 255, 0, 255, 0, 255};
    auto& line = CreateObject("Line").Add<LineRenderer>();
    line.points = {{-8, 0, -6}, {8, 0, -6}, {8, 0, 6}};
    line.width = 4;
    line.flat = true;
    line.texture = texture;
    // Each 8 m of line take one picture, green for 4 and then red for 4. The point (8, 0) is 16 +
    // 6 = 22 m along, 6 into the third picture, so red.
    line.pictureLength = 8;
    Shoot();
    EXPECT_GT(At(-6, -6).substr(2, 2), "80"); // the picture's foot comes first
    EXPECT_GT(At(-2, -6).substr(0, 2), "80");
    EXPECT_GT(At(2, -6).substr(2, 2), "80");
    EXPECT_GT(At(8, 0).substr(0, 2), "80"); // round the corner
    EXPECT_EQ(At(0, 0), "000000");

    line.speed = 4;
    Seconds(1);
    Shoot();
    EXPECT_GT(At(-6, -6).substr(0, 2), "80"); // half a picture further
}

TEST_F(EffectPictureTest, ATrailFadesAndHasGaps)
{
    auto& trail = CreateObject("Wheel").Add<TrailRenderer>();
    trail.width = 3;
    trail.flat = true;
    trail.life = 1.5f;
    trail.step = 1;
    auto drive = [&](float from, float to, float seconds) {
        for (float t = 0; t < seconds; t += FrameTime)
        {
            trail.Owner().SetPosition({Lerp(from, to, t / seconds), 0, 0});
            Frames(1);
        }
    };
    drive(-10, -3, 0.5f);
    trail.emits = false;
    drive(-3, 3, 0.5f);
    trail.emits = true;
    drive(3, 10, 0.5f);
    Shoot();
    EXPECT_EQ(At(0, 0), "000000");
    // With 1.5 s driven in all, the trail is 0.14 s old at x 8, 1.14 at -5 and 1.36 at -8, close
    // to the end of its life.
    EXPECT_GT(At(8, 0), "c00000");
    EXPECT_LT(At(-8, 0), "a00000");
    EXPECT_GT(At(-5, 0), "200000");
    trail.emits = false;
    Seconds(1.6f);
    EXPECT_FALSE(trail.Extent());
}

TEST_F(EffectPictureTest, AHigherOrderLiesOnTop)
{
    auto add = [&](float height, Color color) -> LineRenderer& {
        auto& line = CreateObject("Line").Add<LineRenderer>();
        line.points = {{-8, height, 0}, {8, height, 0}};
        line.width = 6;
        line.color = color;
        return line;
    };
    add(2, {1, 0, 0});
    LineRenderer& low = add(1, {0, 0, 1});
    Shoot();
    EXPECT_GT(At(0, 0), "c00000");
    // Until now the red line won, being nearer to the camera; the order has to outweigh that.
    low.order = 5;
    Shoot();
    EXPECT_LT(At(0, 0), "400000");
}

TEST_F(EffectPictureTest, ACanvasShowsParticlesOfItsOwn)
{
    Object& object = CreateObject("Confetti", &CreateObject("Canvas").Add<Canvas>().Owner());
    object.Add<Box>().size = {0, 0};
    object.Add<ParticleImage>();
    auto& emitter = object.Add<ParticleEmitter>();
    emitter.rate = 0;
    emitter.life = 10;
    emitter.square = true;
    emitter.size = 400; // units of the canvas, of which the picture is 1920 wide
    // 64 pixels for 1920 units make a square of 400 about 13 pixels wide. In a second it flies as
    // far, clear of the middle.
    emitter.speed = 400;
    emitter.Emit(1);
    Shoot();
    EXPECT_EQ(Pixel(32, 24), "#ffffff");
    Seconds(1);
    Shoot();
    EXPECT_EQ(Pixel(32, 24), "#000000");
    EXPECT_EQ(Pixel(32, 24 + 13), "#ffffff"); // upwards
}
