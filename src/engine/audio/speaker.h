// Audio output: OpenAL behind a handful of calls.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/math.h"

#include <AL/alc.h>
#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace engine
{

class Speaker
{
public:
    // None where the machine has no sound card.
    static std::unique_ptr<Speaker> Open();
    // A silent one: Render gives what would be heard next.
    static std::unique_ptr<Speaker> OpenForRendering(int rate);
    std::vector<float> Render(int frames); // left, right, left, ...
    ~Speaker();

    struct Settings
    {
        float gain = 1; // 0..1
        float pitch = 1;
        bool loop = false;
        std::optional<Vector3> place; // none: sounds the same everywhere
    };

    // Starts so many seconds into the sound. 0 where it is not decoded yet, or too many play already.
    unsigned Play(Sound& sound, float position, const Settings& settings);
    void Set(unsigned playing, const Settings& settings);
    void SetPaused(unsigned playing, bool paused);
    void SetPosition(unsigned playing, float seconds);
    void Stop(unsigned playing);
    void LetEnd(unsigned playing); // on its own, after its last sample

    void SetListener(Vector3 position, Vector3 forward, Vector3 up);
    // Stands still with everything that plays, for a game in the background.
    void SetAllPaused(bool paused);
    // Frees what ended on its own, and the copies of sounds that are gone.
    void CleanUp();

private:
    Speaker(ALCdevice* device, const int* attributes);
    unsigned BufferOf(Sound& sound);

    ALCdevice* device;
    ALCcontext* context;
    std::map<std::weak_ptr<const Sound::Samples>, unsigned, std::owner_less<>> buffers;
    std::vector<unsigned> ending;
};

}
