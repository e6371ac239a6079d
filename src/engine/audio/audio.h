// Sound: clips, sources in the world, and a mixer whose groups have levels in decibels.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/component.h"
#include "engine/core/field_types.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine
{

// A sound file (.ogg, .wav), decoded.
class Sound final : public Asset
{
    SCENE_CLASS(Sound)

public:
    int channels = 1;
    int rate = 44100;
    std::vector<int16_t> samples;
    float Length() const; // seconds

    static constexpr std::string_view Endings[] = {".ogg", ".wav"};
    static std::unique_ptr<Sound> Read(const std::filesystem::path& file);
};

// Plays one clip at a time. Its object gives the place; a source that is not spatial sounds the same everywhere.
class AudioSource : public Component
{
    COMPONENT(AudioSource)

public:
    Ref<Sound> clip;
    std::string group = "Master"; // of the mixer
    float volume = 1;
    float pitch = 1;
    bool loop = false;
    bool playOnEnable = true;
    bool mute = false;
    bool spatial = false;
    float nearDistance = 1;   // metres within which it is at full volume
    float farDistance = 500;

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
    void OnDestroy() override;
};

// The groups of assets/settings/mixer.json, each below another, each with a level that may carry a name of its own.
namespace mixer
{
// By the parameter's name, such as "MasterVolume"; in decibels, -80 is silence. False where no group has it.
bool SetLevel(std::string_view parameter, float decibels);
float Level(std::string_view parameter);
// All sound, for the application in the background.
void SetSilent(bool silent);
}

}
