#include "engine/audio/audio.h"
#include "engine/core/log.h"

#include <SDL.h>
#include <vorbis/vorbisfile.h>

namespace engine
{

SCENE_FIELDS(Sound)
SCENE_FIELDS(AudioListener)

namespace
{

class VorbisFile
{
public:
    explicit VorbisFile(const std::filesystem::path& path)
    {
        if (ov_fopen(path.c_str(), &file) != 0) throw std::runtime_error("no Vorbis sound");
    }
    ~VorbisFile() { ov_clear(&file); }
    VorbisFile(const VorbisFile&) = delete;

    OggVorbis_File file;
};

// As much as the file holds, whatever length it claims.
Sound::Samples Decode(const std::filesystem::path& path)
{
    constexpr size_t Usual = 16; // samples for each byte; silence has more
    VorbisFile vorbis(path);
    const size_t claimed = ov_pcm_total(&vorbis.file, -1) * ov_info(&vorbis.file, -1)->channels;
    Sound::Samples samples;
    samples.reserve(std::min(claimed, Usual * std::filesystem::file_size(path)));
    std::array<int16_t, 4096> part;
    int section;
    auto read = [&] {
        return ov_read(&vorbis.file, reinterpret_cast<char*>(part.data()), sizeof part, 0, 2, 1, &section);
    };
    for (long size; (size = read()) > 0 && samples.size() < claimed;)
        samples.insert(samples.end(), part.begin(), part.begin() + size / sizeof part[0]);
    return samples;
}

std::unique_ptr<Sound> ReadWave(const std::filesystem::path& file)
{
    SDL_AudioSpec format;
    Uint8* bytes = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV(file.c_str(), &format, &bytes, &size)) throw std::runtime_error(SDL_GetError());
    const std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> data(bytes, SDL_FreeWAV);

    SDL_AudioCVT conversion;
    SDL_BuildAudioCVT(&conversion, format.format, format.channels, format.freq, AUDIO_S16SYS, format.channels,
                      format.freq);
    std::vector<Uint8> converted(size * std::max(conversion.len_mult, 1));
    std::copy_n(bytes, size, converted.begin());
    conversion.buf = converted.data();
    conversion.len = conversion.len_cvt = static_cast<int>(size);
    if (conversion.needed) SDL_ConvertAudio(&conversion);
    auto* samples = reinterpret_cast<const int16_t*>(converted.data());
    return std::make_unique<Sound>(format.channels, format.freq,
                                   Sound::Samples(samples, samples + conversion.len_cvt / sizeof(int16_t)));
}

}

Sound::Sound(int channels, int rate, Samples samples)
    : channels(channels),
      rate(rate),
      frames(samples.size() / channels),
      samples(std::make_shared<const Samples>(std::move(samples)))
{
}

std::unique_ptr<Sound> Sound::Read(const std::filesystem::path& file)
{
    if (file.extension() == ".wav") return ReadWave(file);
    VorbisFile vorbis(file);
    auto sound = std::make_unique<Sound>();
    sound->channels = ov_info(&vorbis.file, -1)->channels;
    sound->rate = static_cast<int>(ov_info(&vorbis.file, -1)->rate);
    sound->frames = ov_pcm_total(&vorbis.file, -1);
    sound->file = file;
    return sound;
}

std::shared_ptr<const Sound::Samples> Sound::Decoded()
{
    if (!samples && !file.empty())
    {
        if (!decoding.valid()) decoding = std::async(std::launch::async, Decode, file);
        if (decoding.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return nullptr;
        try
        {
            samples = std::make_shared<const Samples>(decoding.get());
        }
        catch (const std::exception& error)
        {
            log::Error("{} is broken: {}", file.string(), error.what());
            samples = std::make_shared<const Samples>();
        }
    }
    return samples;
}

}
