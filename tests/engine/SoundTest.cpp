/*
 * Checks playback and the reading of sound files on a machine without a sound device. Most checks
 * use a clip built in memory, so its length is known exactly, and playback is followed by running
 * frames. The second test reads a real file from the source tree and then broken bytes, which must
 * give no clip.
 */
#include "tests/engine/EngineTest.h"

#include "engine/sound/AudioSource.h"
#include "tools/folders/Folders.h"

#include <fstream>
#include <iterator>

namespace {

// Half a second of silence.
std::string WaveFile()
{
    // Copies the lowest bytes as they lie in memory, which is the order WAV wants only on a
    // little-endian machine.
    auto number = [](uint32_t value, int bytes) { return std::string(reinterpret_cast<char*>(&value), bytes); };
    const std::string samples(4000, '\0');
    const std::string format =
        number(1, 2) + number(1, 2) + number(8000, 4) + number(8000, 4) + number(1, 2) + number(8, 2);
    const std::string rest = "WAVEfmt " + number(16, 4) + format + "data" + number(4000, 4) + samples;
    return "RIFF" + number(static_cast<uint32_t>(rest.size()), 4) + rest;
}

}

class SoundTest : public EngineTest {};

// There is no device here: that is the point.
TEST_F(SoundTest, PlaysOnTimeWithoutADevice)
{
    const auto clip = AudioClip::Read(WaveFile());
    ASSERT_TRUE(clip);
    EXPECT_FLOAT_EQ(clip->GetLength(), 0.5f);

    const auto source = Object::Make("source")->Add<AudioSource>();
    source->clip = clip;
    source->Play();
    // The first sound would end at 0.5 and the second, begun at 0.3, at 0.8: one still plays at
    // 0.6, none at 0.9.
    Frames(0.3);
    source->PlayOnce(clip);
    Frames(0.3);
    EXPECT_TRUE(source->IsPlaying()) << "one went over the other";
    Frames(0.3);
    EXPECT_FALSE(source->IsPlaying());

    source->loop = true;
    source->Play();
    Frames(2);
    EXPECT_TRUE(source->IsPlaying());
    source->Owner().SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, ReadsWhatFilesHold)
{
    std::ifstream file(InSource("tests/engine/tone.mp3"), std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    const auto clip = AudioClip::Read(bytes);
    ASSERT_TRUE(clip);
    EXPECT_NEAR(clip->GetLength(), 0.5, 0.1);
    // The cut at 30 bytes leaves 10 of the 16 bytes of the format block.
    for (const std::string& broken :
         {std::string(), std::string("RIFF"), WaveFile().substr(0, 30), std::string(5000, 'x')})
        EXPECT_FALSE(AudioClip::Read(broken));
}
