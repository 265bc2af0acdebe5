/*
 * Turns the bytes of a .wav or .mp3 file into an AudioClip and later into a sound on the device.
 * Read tells the two apart by a leading "RIFF": WAV samples are converted on the spot and put into
 * a future that is already fulfilled, while an MP3 is only measured and kept packed. GetSound is
 * made to be asked again and again: it starts the decoding on another thread, gives 0 until the
 * future is ready, then uploads the samples and keeps the sound's number.
 */
#include "engine/sound/AudioClip.h"

#include "engine/assets/Bundle.h"
#include "engine/sound/Speaker.h"

#include <SDL.h>
#include <mpg123.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <utility>

namespace engine {

namespace {

// The value is never read. Its initialiser runs for its effect, which is to register the reader
// for both endings during static initialisation.
[[maybe_unused]] const bool isAudioClipKnown = [] {
    for (const char* ending : {".wav", ".mp3"})
        Bundle::AddKind<AudioClip>(ending,
                                   [](const std::string& bytes, const std::string&) { return AudioClip::Read(bytes); });
    return true;
}();

// Reads an MP3 file that lies in memory.
class Mp3 {
public:
    explicit Mp3(const std::string& bytes) : rest(bytes)
    {
        mpg123_init();
        handle = mpg123_new(nullptr, nullptr);
        mpg123_param(handle, MPG123_ADD_FLAGS, MPG123_QUIET, 0);
        // Clears every output format, so that the loop below admits signed 16-bit samples alone,
        // at each rate that mpg123 supports. Unpack relies on this when it reads straight into
        // int16_t.
        mpg123_format_none(handle);
        const long* rates = nullptr;
        size_t count = 0;
        for (mpg123_rates(&rates, &count); count > 0; count--)
            mpg123_format(handle, *rates++, MPG123_MONO | MPG123_STEREO, MPG123_ENC_SIGNED_16);
        // The callbacks get `this` as their handle, so the object must stay where it is while the
        // handle lives.
        mpg123_replace_reader_handle(handle, ReadBytes, Seek, nullptr);
        long found = 0;
        int encoding = 0;
        // Asking for the format reads as far as the first frame, which settles channels and rate
        // before anything is unpacked. If either step fails, Length gives 0 and Unpack gives
        // nothing.
        isOpen = mpg123_open_handle(handle, this) == MPG123_OK &&
                 mpg123_getformat(handle, &found, &channels, &encoding) == MPG123_OK;
        rate = static_cast<int>(found);
    }
    ~Mp3() { mpg123_delete(handle); }
    Mp3(const Mp3&) = delete;

    float Length()
    {
        // Goes through the whole file to count its samples instead of estimating them. The count
        // is per channel, so 88200 at a rate of 44100 is 2 seconds whether mono or stereo. An
        // error code is negative, and Read turns it away together with 0.
        mpg123_scan(handle);
        return isOpen && rate > 0 ? static_cast<float>(mpg123_length(handle)) / static_cast<float>(rate) : 0;
    }
    std::vector<int16_t> Unpack()
    {
        std::vector<int16_t> values;
        std::vector<int16_t> part(1 << 16);
        // Ends at the first state that isn't OK, be it the end or an error. What that last call
        // still delivered is added before the state is tested.
        for (int state = MPG123_OK; isOpen && state == MPG123_OK;) {
            size_t read = 0;
            state = mpg123_read(handle, reinterpret_cast<unsigned char*>(part.data()), part.size() * 2, &read);
            values.insert(values.end(), part.begin(), part.begin() + static_cast<ptrdiff_t>(read / 2));
        }
        return values;
    }

    bool isOpen = false;
    int channels = 1, rate = 44100;

private:
    static ssize_t ReadBytes(void* self, void* to, size_t count)
    {
        auto& mp3 = *static_cast<Mp3*>(self);
        // Near the end only the rest is copied, and at the end 0 bytes, which mpg123 takes for the
        // end of the file.
        count = std::min(count, mp3.rest.size() - mp3.place);
        std::memcpy(to, mp3.rest.data() + mp3.place, count);
        mp3.place += count;
        return static_cast<ssize_t>(count);
    }
    static off_t Seek(void* self, off_t by, int from)
    {
        auto& mp3 = *static_cast<Mp3*>(self);
        const auto size = static_cast<off_t>(mp3.rest.size());
        const off_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? static_cast<off_t>(mp3.place) : size;
        // The end itself is a valid place, anything past it is not, and a refused seek leaves the
        // place alone. So `place` never exceeds the size, and the subtraction in ReadBytes can't
        // wrap around.
        if (start + by < 0 || start + by > size) return -1;
        mp3.place = static_cast<size_t>(start + by);
        return start + by;
    }

    // A reference, not a copy: the string must outlive this object and stay unchanged.
    const std::string& rest;
    size_t place = 0;
    mpg123_handle* handle = nullptr;
};

}

AudioClip::Samples AudioClip::ReadWav(const std::string& bytes)
{
    SDL_AudioSpec spec{};
    uint8_t* data = nullptr;
    uint32_t size = 0;
    // The 1 has SDL close the memory stream itself, also on failure. Empty samples make Read
    // return null.
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1, &spec, &data, &size))
        return {};
    // More than two channels are mixed down to two, since the speaker takes only mono and stereo.
    // The rate stays as it is.
    Samples samples{{}, std::min<int>(spec.channels, 2), spec.freq};
    SDL_AudioCVT change{};
    if (SDL_BuildAudioCVT(&change, spec.format, spec.channels, spec.freq, AUDIO_S16SYS,
                          static_cast<uint8_t>(samples.channels), spec.freq) >= 0) {
        // SDL converts in place, so the buffer must hold the largest stage in between: 1000 bytes
        // of 8-bit sound with a len_mult of 2 need 2000.
        std::vector<uint8_t> buffer(size_t{size} * static_cast<size_t>(std::max(change.len_mult, 1)));
        std::memcpy(buffer.data(), data, size);
        change.buf = buffer.data();
        change.len = static_cast<int>(size);
        // SDL_ConvertAudio sets this, but it is skipped when the format already fits. Then the
        // length is the original one.
        change.len_cvt = change.len;
        if (change.needed) SDL_ConvertAudio(&change);
        samples.values.resize(static_cast<size_t>(change.len_cvt) / 2);
        std::memcpy(samples.values.data(), buffer.data(), samples.values.size() * 2);
    }
    SDL_FreeWAV(data);
    return samples;
}

// Runs on the thread that GetSound starts, so it works on the given bytes alone and touches no
// clip.
AudioClip::Samples AudioClip::ReadMp3(const std::string& bytes)
{
    Mp3 mp3(bytes);
    return {mp3.Unpack(), mp3.channels, mp3.rate};
}

std::shared_ptr<AudioClip> AudioClip::Read(std::string bytes)
{
    std::shared_ptr<AudioClip> clip(new AudioClip);
    if (bytes.starts_with("RIFF")) {
        Samples samples = ReadWav(bytes);
        if (samples.values.empty() || samples.rate <= 0) return nullptr;
        // The values of the channels alternate: 88200 values in 2 channels are 44100 moments, at a
        // rate of 44100 one second.
        clip->length = static_cast<float>(samples.values.size() / samples.channels) / static_cast<float>(samples.rate);
        std::promise<Samples> ready;
        ready.set_value(std::move(samples));
        clip->unpacked = ready.get_future();
        return clip;
    }
    // Must come before the bytes are moved away, since the reader refers to them. It is gone by
    // the end of this statement.
    clip->length = Mp3(bytes).Length();
    if (clip->length <= 0) return nullptr;
    clip->packed = std::move(bytes);
    return clip;
}

// When an MP3 is still being unpacked, destroying the future from std::async waits for that thread
// to finish.
AudioClip::~AudioClip()
{
    speaker::DeleteSound(sound);
}

uint32_t AudioClip::GetSound()
{
    if (sound || !speaker::IsOpen()) return sound;
    // The exchange empties `packed`, so the decoding starts only once, and the thread owns its
    // bytes whatever happens to the clip.
    if (!packed.empty())
        unpacked = std::async(std::launch::async, [bytes = std::exchange(packed, {})] { return ReadMp3(bytes); });
    // Asks without waiting, so that a frame is never held up. After get() the future is no longer
    // valid, so a sound that couldn't be made isn't tried again.
    if (!unpacked.valid() || unpacked.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return 0;
    const Samples samples = unpacked.get();
    return sound = speaker::MakeSound({samples.values, samples.channels, samples.rate});
}

}
