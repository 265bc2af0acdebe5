#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <memory>

namespace engine {
class AudioClip;
}

// The sound of an effect, heard once when it begins.
class EffectAudio : public Component {
public:
    std::shared_ptr<AudioClip> clip;

protected:
    void Start() override;
};
