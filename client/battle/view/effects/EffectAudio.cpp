/*
 * Plays the clip for its owner at the start, unless the clip or the audio manager is missing.
 */
#include "client/battle/view/effects/EffectAudio.h"

#include "client/ui/AudioManager.h"
#include "engine/assets/AssetField.h"
#include "engine/sound/AudioClip.h"

COMPONENT(EffectAudio, clip);

void EffectAudio::Start()
{
    if (clip && AudioManager::Instance())
        AudioManager::Instance()->PlayEffect(clip, Owner(), AudioManager::LoopType::Once, true);
}
