#include "engine/audio/speaker.h"

#include "engine/core/log.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>

namespace engine
{

namespace
{
// OpenAL's axes are right-handed.
Vector3 Turned(Vector3 v) { return {v.x, v.y, -v.z}; }

// Where there is no sound card, the search for one would fill the console.
void Ignore(const char*, int, const char*, int, const char*, ...) {}
void SilenceTheSearch()
{
    setenv("ALSOFT_LOGLEVEL", "0", false);
    void* alsa = dlopen("libasound.so.2", RTLD_LAZY);
    void* setter = alsa ? dlsym(alsa, "snd_lib_error_set_handler") : nullptr;
    if (setter) reinterpret_cast<int (*)(decltype(&Ignore))>(setter)(&Ignore);
}
}

std::unique_ptr<Speaker> Speaker::Open()
{
    SilenceTheSearch();
    ALCdevice* device = alcOpenDevice(nullptr);
    if (!device)
    {
        log::Info("There is no sound card; the game goes on without sound");
        return nullptr;
    }
    return std::unique_ptr<Speaker>(new Speaker(device, nullptr));
}

std::unique_ptr<Speaker> Speaker::OpenForRendering(int rate)
{
    const int attributes[] = {ALC_FORMAT_CHANNELS_SOFT,
                              ALC_STEREO_SOFT,
                              ALC_FORMAT_TYPE_SOFT,
                              ALC_FLOAT_SOFT,
                              ALC_FREQUENCY,
                              rate,
                              ALC_HRTF_SOFT,
                              ALC_FALSE,
                              0};
    return std::unique_ptr<Speaker>(new Speaker(alcLoopbackOpenDeviceSOFT(nullptr), attributes));
}

Speaker::Speaker(ALCdevice* device, const int* attributes)
    : device(device), context(alcCreateContext(device, attributes))
{
    alcMakeContextCurrent(context);
    alDistanceModel(AL_NONE); // the gain says it all
}

Speaker::~Speaker()
{
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

std::vector<float> Speaker::Render(int frames)
{
    std::vector<float> samples(frames * 2);
    alcRenderSamplesSOFT(device, samples.data(), frames);
    return samples;
}

unsigned Speaker::BufferOf(Sound& sound)
{
    std::shared_ptr<const Sound::Samples> samples = sound.Decoded();
    if (!samples || samples->empty() || sound.Channels() > 2) return 0;
    unsigned& buffer = buffers[samples];
    if (!buffer)
    {
        alGenBuffers(1, &buffer);
        alBufferData(buffer, sound.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples->data(),
                     static_cast<int>(samples->size() * sizeof(int16_t)), sound.Rate());
    }
    return buffer;
}

unsigned Speaker::Play(Sound& sound, float position, const Settings& settings)
{
    const unsigned buffer = BufferOf(sound);
    if (!buffer) return 0;
    alGetError();
    unsigned playing = 0;
    alGenSources(1, &playing);
    if (alGetError() != AL_NO_ERROR) return 0;
    alSourcei(playing, AL_BUFFER, static_cast<int>(buffer));
    Set(playing, settings);
    SetPosition(playing, position);
    alSourcePlay(playing);
    return playing;
}

void Speaker::Set(unsigned playing, const Settings& settings)
{
    const Vector3 place = Turned(settings.place.value_or(Vector3(0)));
    alSourcef(playing, AL_GAIN, settings.gain);
    alSourcef(playing, AL_PITCH, settings.pitch);
    alSourcei(playing, AL_LOOPING, settings.loop);
    alSourcei(playing, AL_SOURCE_SPATIALIZE_SOFT, settings.place.has_value());
    alSourcei(playing, AL_SOURCE_RELATIVE, !settings.place);
    alSource3f(playing, AL_POSITION, place.x, place.y, place.z);
}

void Speaker::SetPaused(unsigned playing, bool paused) { paused ? alSourcePause(playing) : alSourcePlay(playing); }
void Speaker::SetPosition(unsigned playing, float seconds) { alSourcef(playing, AL_SEC_OFFSET, seconds); }
void Speaker::Stop(unsigned playing) { alDeleteSources(1, &playing); }
void Speaker::LetEnd(unsigned playing)
{
    alSourcei(playing, AL_LOOPING, false); // it may have been a loop until a moment ago
    ending.push_back(playing);
}

void Speaker::SetListener(Vector3 position, Vector3 forward, Vector3 up)
{
    position = Turned(position), forward = Turned(forward), up = Turned(up);
    const float axes[] = {forward.x, forward.y, forward.z, up.x, up.y, up.z};
    alListener3f(AL_POSITION, position.x, position.y, position.z);
    alListenerfv(AL_ORIENTATION, axes);
}

void Speaker::SetAllPaused(bool paused) { paused ? alcDevicePauseSOFT(device) : alcDeviceResumeSOFT(device); }

void Speaker::CleanUp()
{
    std::erase_if(ending, [](unsigned playing) {
        int state = 0;
        alGetSourcei(playing, AL_SOURCE_STATE, &state);
        if (state == AL_PLAYING) return false;
        alDeleteSources(1, &playing);
        return true;
    });
    std::erase_if(buffers, [](auto& entry) {
        if (!entry.first.expired()) return false;
        alGetError();
        alDeleteBuffers(1, &entry.second);
        return alGetError() == AL_NO_ERROR; // else a source still plays it
    });
}

}
