// Sound: clips, sources in the world, and a mixer whose groups have levels in decibels.
//
// Sounds go on in real time whatever the time scale, and end when they should where nothing can be heard too:
// without a sound card, in a test, in a headless run.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/component.h"
#include "engine/core/field_types.h"

#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

// A sound file (.ogg, .wav).
class Sound final : public Asset
{
    SCENE_CLASS(Sound)

public:
    using Samples = std::vector<int16_t>; // one for each channel in turn

    Sound() = default;
    Sound(int channels, int rate, Samples samples);

    int Channels() const { return channels; }
    int Rate() const { return rate; }
    float Length() const { return static_cast<float>(frames) / static_cast<float>(rate); } // seconds
    // None until the file is decoded. That begins with the first call, on another thread.
    std::shared_ptr<const Samples> Decoded();

    static constexpr std::string_view Endings[] = {".ogg", ".wav"};
    static std::unique_ptr<Sound> Read(const std::filesystem::path& file);

private:
    int channels = 1;
    int rate = 44100;
    size_t frames = 0;
    std::filesystem::path file;
    std::future<Samples> decoding;
    std::shared_ptr<const Samples> samples;
};

// Plays one clip at a time. Its object gives the place; a source that is not spatial sounds the same
// everywhere.
class AudioSource : public Component
{
    COMPONENT(AudioSource)

public:
    Ref<Sound> clip;
    std::string group = "Master"; // of the mixer
    float volume = 1;             // 0..1
    float pitch = 1;              // 2 is twice as fast
    bool loop = false;
    bool playOnEnable = true;
    bool mute = false;
    bool spatial = false;
    float nearDistance = 1;  // metres within which it is at full volume
    float farDistance = 500; // where it can't be heard any more

    // From the beginning, whether it plays already or not. Nothing while the source does not run.
    void Play();
    // Beside what plays already, and not stopped by Stop.
    void PlayOnce(Sound* sound, float scale = 1);
    void Pause();
    void Resume();
    void Stop();
    bool IsPlaying() const;
    float Position() const; // seconds into the clip
    void SetPosition(float seconds);

private:
    void OnEnable() override;
    void OnDisable() override;
};

// Hears in place of the main camera.
class AudioListener : public Component
{
    COMPONENT(AudioListener)

private:
    void OnEnable() override;
    void OnDisable() override;
};

// The groups of assets/settings/mixer.json, each below another, each with a level that may carry a name of
// its own:
// [{"name": "Master", "parameter": "MasterVolume"}, {"name": "Horns", "below": "Master", "level": -6}]
namespace mixer
{
// By the parameter's name, such as "MasterVolume"; in decibels, -80 is silence. False where no group has it.
bool SetLevel(std::string_view parameter, float decibels);
float Level(std::string_view parameter);
}

}
