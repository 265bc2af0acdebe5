#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <memory>
#include <vector>

namespace engine {
class AudioClip;
class Prefab;
}

// What a weapon fires, and how fast.
class PresenterShootingParams : public Component {
public:
    std::shared_ptr<Prefab> _muzzleFire;
    std::shared_ptr<Prefab> _bullet;
    std::shared_ptr<AudioClip> _audioClip;
    // Seconds: until the first shot of a volley, between its shots, and between two volleys.
    float _muzzleDelay = 0;
    float _repeatInterval = 0;
    float _loopTime = 0;
    // Shots of a volley.
    int32_t _repeat = 1;
    // Of the shells: units a second, and how fast they fall. None fall that hardly do.
    float _speed = 64;
    float _halfGravity = -20;
};

// The weapon of a model: its guns, and what they fire.
class ShootingParams : public Component {
public:
    // Parts that turn to the target.
    std::vector<Ref<Object>> _cannons;
    std::vector<Ref<Object>> _muzzles;
    // Another one can take its place at any time.
    Ref<PresenterShootingParams> _shooting;
    bool _isBomb = false;

protected:
    void OnCreate() override;
};
