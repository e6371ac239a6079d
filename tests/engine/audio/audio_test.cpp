// Sounds in time, and what is heard of them.

#include "engine/audio/audio_system.h"
#include "engine/render/camera.h"
#include "engine/storage/files.h"
#include "support/engine_test.h"

using namespace engine;

namespace
{

constexpr int Rate = 10000;

class AudioTest : public AssetTest
{
protected:
    AudioSource& Source(Object& object)
    {
        AudioSource& source = object.Add<AudioSource>();
        source.clip = &sound;
        return source;
    }
    AudioSource& Source() { return Source(CreateObject("source")); }

    // How loud the next half second is, left and right.
    Vector2 Heard()
    {
        Vector2 sum(0);
        for (int i = 0; i < 25; ++i)
        {
            Frames(1);
            const std::vector<float> samples = speaker->Render(Rate / 50);
            for (size_t at = 0; at < samples.size(); at += 2)
                sum += Vector2(std::abs(samples[at]), std::abs(samples[at + 1]));
        }
        return sum / (Rate / 2.0f);
    }
    void Listen()
    {
        auto open = Speaker::OpenForRendering(Rate);
        speaker = open.get();
        runtime->GetSystem<AudioSystem>().SetSpeaker(std::move(open));
    }

    Sound sound{1, Rate, Sound::Samples(Rate, 8000)}; // one second
    Speaker* speaker = nullptr;
};

}

TEST_F(AudioTest, SoundsEndWhenTheyShouldWithoutASoundCard)
{
    AudioSource& source = Source();
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    EXPECT_TRUE(source.IsPlaying());
    Seconds(0.9f);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.Position(), 0.9f, 0.001f);
    Seconds(0.14f);
    EXPECT_FALSE(source.IsPlaying());

    source.pitch = 2;
    source.Play();
    source.PlayOnce(&sound);
    time::Hold(source, 0); // a game that stands still goes on sounding
    Seconds(0.3f);
    EXPECT_NEAR(source.Position(), 0.6f, 0.001f);
    source.Pause();
    Seconds(2);
    EXPECT_FALSE(source.IsPlaying());
    source.Resume();
    EXPECT_TRUE(source.IsPlaying());
    source.SetPosition(0.9f);
    source.loop = true;
    Seconds(0.1f);
    EXPECT_NEAR(source.Position(), 0.1f, 0.001f);
    source.Owner().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    source.Owner().SetActive(true);
    EXPECT_TRUE(source.IsPlaying()) << "plays when it is switched on";
}

TEST_F(AudioTest, ADeviceThatNobodyHearsPlaysAllTheSame)
{
    time::SetManual(false); // as with a window; the tests have only the null device
    AudioSource& source = Source();
    source.loop = true;
    source.Play();
    source.PlayOnce(&sound);
    Frames(2);
    runtime->SetPaused(true);
    runtime->SetPaused(false);
    source.loop = false;
    Seconds(1.1f);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, EarsAreWhereTheCameraIsUnlessAListenerRuns)
{
    Listen();
    AudioSource& source = Source();
    source.loop = source.spatial = true;
    source.nearDistance = 10;
    source.farDistance = 100;
    source.Play();
    source.Owner().SetPosition({5, 0, 0});
    Object& camera = CreateObject("camera");
    camera.tag = "MainCamera";
    camera.Add<Camera>();
    camera.SetPosition({10, 0, 0});
    Vector2 heard = Heard();
    EXPECT_GT(heard.x, 2 * heard.y) << "on the left of the camera";

    Object& ears = CreateObject("ears");
    ears.Add<AudioListener>();
    heard = Heard();
    EXPECT_GT(heard.y, 2 * heard.x) << "on the right of the listener";
    ears.SetAngles({0, 90, 0});
    source.Owner().SetPosition({0, 0, 5});
    heard = Heard();
    EXPECT_GT(heard.x, 2 * heard.y) << "ahead is on the left of one who looks to the right";

    source.Owner().SetPosition({0, 0, 40});
    EXPECT_LT(Heard().x, 0.3f * heard.x);
    source.Owner().SetPosition({0, 0, 101});
    Heard();
    EXPECT_LT(Heard().x, 0.001f);

    source.spatial = false;
    heard = Heard();
    EXPECT_NEAR(heard.x, heard.y, 0.01f);
    EXPECT_GT(heard.x, 0.1f);
}

TEST_F(AudioTest, SeveralSoundsAddUpAndEndOnTheirOwn)
{
    Listen();
    AudioSource& source = Source();
    source.volume = 0.5f;
    source.Play();
    const float one = Heard().x;
    source.PlayOnce(&sound, 0.5f);
    EXPECT_NEAR(Heard().x, 1.5f * one, 0.1f * one);
    EXPECT_NEAR(Heard().x, 0.5f * one, 0.1f * one);
    EXPECT_FALSE(source.IsPlaying());
    Heard();
    EXPECT_LT(Heard().x, 0.001f);

    // A loop that is called off just when it would begin again.
    source.loop = true;
    source.Play();
    Heard();
    source.SetPosition(0.99f);
    source.loop = false;
    Heard();
    EXPECT_LT(Heard().x, 0.001f);
}

TEST_F(AudioTest, LevelsOfTheMixerAddUp)
{
    Write("settings/mixer.json", R"([{"name": "Master", "parameter": "MasterVolume"},
        {"name": "Cars", "below": "Master", "level": -6},
        {"name": "Horns", "below": "Cars", "parameter": "HornVolume"}])");
    Listen();
    AudioSource& source = Source();
    source.loop = true;
    source.Play();
    const float full = Heard().x;
    source.group = "Horns";
    EXPECT_TRUE(mixer::SetLevel("HornVolume", -14));
    Heard();
    EXPECT_NEAR(Heard().x / full, 0.1f, 0.01f);
    EXPECT_EQ(mixer::Level("HornVolume"), -14);
    mixer::SetLevel("HornVolume", 6);
    mixer::SetLevel("MasterVolume", -80);
    Heard();
    EXPECT_EQ(Heard().x, 0);
    EXPECT_FALSE(mixer::SetLevel("Bells", 0));

    log::Capture log;
    source.group = "Bells";
    source.Play();
    EXPECT_TRUE(log.Contains("no group \"Bells\""));
}

TEST_F(AudioTest, ReadsWaveFilesAndRefusesOthers)
{
    // 16 bits, one channel, 4 samples at 8000 a second.
    const std::string wave("RIFF\x2c\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x80\x3e\0\0\2\0\x10\0data\x8\0\0\0"
                           "\0\0\0\x40\0\x80\1\0",
                           52);
    Write("resources/Sounds/Tick.wav", wave);
    Write("resources/Sounds/Broken.wav", wave.substr(0, 20));
    Write("resources/Sounds/Broken.ogg", "OggS");
    auto* tick = resources::Load<Sound>("Sounds/Tick");
    ASSERT_TRUE(tick);
    EXPECT_EQ(tick->Rate(), 8000);
    EXPECT_EQ(*tick->Decoded(), (Sound::Samples{0, 0x4000, -0x8000, 1}));
    log::Capture log;
    EXPECT_FALSE(resources::Load<Sound>("Sounds/Broken"));
    EXPECT_TRUE(log.Contains("Broken"));
}

using GameSounds = EngineTest;

TEST_F(GameSounds, AreWholeAndCanBeHeard)
{
    const std::vector<std::string> paths = resources::List<Sound>("Sounds");
    EXPECT_GT(paths.size(), 30u);
    for (const std::string& path : paths)
    {
        auto* sound = resources::Load<Sound>(path);
        ASSERT_TRUE(sound) << path;
        while (!sound->Decoded()) std::this_thread::yield();
        const Sound::Samples& samples = *sound->Decoded();
        EXPECT_EQ(samples.size(), std::lround(sound->Length() * sound->Rate()) * sound->Channels()) << path;
        const auto highest = std::abs(*std::ranges::max_element(samples, {}, [](int s) { return std::abs(s); }));
        EXPECT_GT(highest, 3000) << path << " is hardly heard";
        EXPECT_LT(highest, 32767) << path << " is clipped";
    }
}

// The last page of an Ogg file says how long it is: this one claims two billion samples.
TEST_F(AudioTest, ASoundIsAsLongAsItsFileHolds)
{
    std::string file = *files::Read("assets/resources/Sounds/TrainBell.ogg");
    const size_t last = file.rfind("OggS");
    constexpr size_t Length = 6, Sum = 22; // where they stand in a page
    for (int i = 0; i < 8; ++i) file[last + Length + i] = static_cast<char>(2'000'000'000ull >> 8 * i);
    for (int i = 0; i < 4; ++i) file[last + Sum + i] = 0;
    uint32_t sum = 0;
    for (const char byte : file.substr(last))
    {
        sum ^= static_cast<uint32_t>(static_cast<uint8_t>(byte)) << 24;
        for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31 ? 0x04c11db7u : 0);
    }
    for (int i = 0; i < 4; ++i) file[last + Sum + i] = static_cast<char>(sum >> 8 * i);
    Write("resources/Liar.ogg", file);

    auto* liar = resources::Load<Sound>("Liar");
    ASSERT_GT(liar->Length(), 10000);
    std::shared_ptr<const Sound::Samples> samples;
    while (!(samples = liar->Decoded())) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_GT(samples->size(), 1000);
    EXPECT_LT(samples->capacity(), file.size() * 100);
}
