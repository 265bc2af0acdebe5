#pragma once

#include "engine/assets/Asset.h"

#include <cstdint>
#include <future>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A sound from a .wav or .mp3 file. Its length is known at once; it is unpacked beside the frames when it is first
// heard.
class AudioClip : public Asset {
public:
    // Null for what is neither.
    static std::shared_ptr<AudioClip> Read(std::string bytes);
    ~AudioClip() override;

    // Seconds.
    float GetLength() const { return length; }

    // For the sources: 0 without a device, and until it is unpacked.
    uint32_t GetSound();

private:
    struct Samples {
        std::vector<int16_t> values;
        int channels = 1, rate = 44100;
    };
    AudioClip() = default;
    static Samples ReadWav(const std::string& bytes);
    static Samples ReadMp3(const std::string& bytes);

    float length = 0;
    std::string packed;
    std::future<Samples> unpacked;
    uint32_t sound = 0;
};

}
