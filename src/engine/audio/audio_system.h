// All playing voices. Keeps count of where each sound is, and has the speaker follow, where there is
// one.
#pragma once

#include "engine/audio/speaker.h"
#include "engine/core/runtime.h"

#include <string>
#include <vector>

namespace engine
{

struct MixerGroup
{
    std::string name;
    std::string below; // one that is listed before it
    std::string parameter;
    float level = 0; // decibels
};

class AudioSystem : public System
{
public:
    struct Voice
    {
        Ref<AudioSource> source;
        Ref<Sound> sound;
        bool beside = false; // the source's own, and not that of Play
        float scale = 1;
        bool paused = false;
        float position = 0;   // seconds
        unsigned playing = 0; // at the speaker
    };

    std::vector<MixerGroup>& Groups();

    void Start(Voice voice);
    // What Play started; none when that has ended.
    Voice* Find(const AudioSource& source);
    void Stop(const AudioSource& source, bool everything);
    void SetPaused(Voice& voice, bool paused);
    void SetPosition(Voice& voice, float seconds);

    // In place of the sound card, which is opened when frames keep pace with real time.
    void SetSpeaker(std::unique_ptr<Speaker> to) { speaker = std::move(to); }

    void OnInput() override;
    void OnFrameDone() override;
    void OnPause(bool paused) override;

private:
    bool HasEnded(Voice& voice);
    void Hear(Voice& voice, Vector3 ears);
    float GroupGain(std::string_view name);

    std::vector<Voice> voices;
    std::vector<MixerGroup> groups;
    bool areGroupsLoaded = false;
    std::unique_ptr<Speaker> speaker;
    bool wasSpeakerSought = false;
};

}
