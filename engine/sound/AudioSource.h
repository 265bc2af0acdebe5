#pragma once

#include "engine/object/Object.h"
#include "engine/sound/AudioClip.h"

#include <memory>
#include <vector>

namespace engine {

// Plays sounds where its object is. They end with it, and when it is deactivated.
class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> clip;
    bool loop = false, mute = false;
    float volume = 1;
    // Heard from its place, evenly fading from the nearest distance to the farthest. Otherwise it is the same
    // everywhere.
    bool hasPlace = true;
    float nearest = 1, farthest = 500;
    // The listener's volume doesn't count.
    bool ignoresListener = false;

    // The clip, from its beginning.
    void Play();
    // Another one over all that is playing.
    void PlayOnce(std::shared_ptr<AudioClip> once, float loudness = 1);
    void Stop();
    bool IsPlaying() const { return !voices.empty(); }

    void LateUpdate() override;

protected:
    void OnDisable() override { Stop(); }

private:
    struct Voice {
        std::shared_ptr<AudioClip> clip;
        float loudness;
        bool isClip, loop;
        // Of the real time: the same without a device.
        double end;
        uint32_t number = 0;
        // What the device has no room for stays silent.
        bool tried = false;
    };
    void Start(std::shared_ptr<AudioClip> started, float loudness, bool isClip);
    void Hear(Voice& voice);

    std::vector<Voice> voices;
};

// Where everything is heard from: the last one that was activated.
class AudioListener : public Component {
public:
    static float GetVolume();
    static void SetVolume(float value);

    void LateUpdate() override;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}
