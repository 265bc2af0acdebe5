/*
 * Keeps a list of voices for each source and brings them up to date with the speaker. Play and
 * PlayOnce add a voice through Start, which calls Hear at once; LateUpdate drops the voices whose
 * time is over and calls Hear for the rest. Hear starts a voice on the device once its clip has a
 * sound, and from then on only passes on place and volume.
 */
#include "engine/sound/AudioSource.h"

#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/sound/Speaker.h"

#include <algorithm>

namespace engine {

COMPONENT(AudioSource, clip, loop, mute, volume, hasPlace, nearest, farthest, ignoresListener);
COMPONENT(AudioListener);

namespace {

float listenerVolume = 1;
std::vector<AudioListener*> listeners;

}

void AudioSource::Play()
{
    // Only the voice of an earlier Play makes way; those from PlayOnce go on.
    std::erase_if(voices, [](const Voice& voice) {
        if (voice.isClip) speaker::Stop(voice.number);
        return voice.isClip;
    });
    Start(clip, 1, true);
}

void AudioSource::PlayOnce(std::shared_ptr<AudioClip> once, float loudness)
{
    Start(std::move(once), loudness, false);
}

void AudioSource::Start(std::shared_ptr<AudioClip> started, float loudness, bool isClip)
{
    if (!started || !IsActive()) return;
    // Has to be read before `started` is moved into the voice.
    const double end = Clock::RealNow() + started->GetLength();
    voices.push_back({std::move(started), loudness, isClip, isClip && loop, end});
    Hear(voices.back());
}

void AudioSource::Stop()
{
    for (const Voice& voice : voices)
        speaker::Stop(voice.number);
    voices.clear();
}

void AudioSource::LateUpdate()
{
    if (voices.empty()) return;
    std::erase_if(voices, [](const Voice& voice) {
        const bool over = !voice.loop && Clock::RealNow() >= voice.end;
        if (over) speaker::Stop(voice.number);
        return over;
    });
    for (Voice& voice : voices)
        Hear(voice);
}

void AudioSource::Hear(Voice& voice)
{
    // Muting only sets the volume to 0: the voice runs on, and is further along when it is heard
    // again.
    const float heard = mute ? 0 : volume * voice.loudness * (ignoresListener ? 1 : listenerVolume);
    const speaker::Voice now{hasPlace, Owner().Position(), nearest, farthest, heard};
    if (voice.number) return speaker::Change(voice.number, now);
    // A clip that isn't unpacked yet gives 0 and leaves `tried` unset, so the next frame asks
    // again. Once Start was called, a 0 from it is final.
    const uint32_t sound = voice.tried ? 0 : voice.clip->GetSound();
    if (!sound) return;
    voice.number = speaker::Start(sound, voice.loop, now);
    voice.tried = true;
}

float AudioListener::GetVolume()
{
    return listenerVolume;
}
void AudioListener::SetVolume(float value)
{
    listenerVolume = value;
}

void AudioListener::OnEnable()
{
    listeners.push_back(this);
}
void AudioListener::OnDisable()
{
    std::erase(listeners, this);
}

void AudioListener::LateUpdate()
{
    // With several listeners, only the one enabled last sets the place. When it is disabled, the
    // one before it takes over.
    if (listeners.back() == this) speaker::SetListener(Owner().Position());
}

}
