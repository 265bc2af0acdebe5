#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <memory>

namespace engine {
class AudioClip;
class Prefab;
}

// The way of a shell from a gun to its target.
struct Trajectory {
    Vector3 speed{0};
    float gravity = 0; // negative is down
    float lifeTime = 0;

    // With at least so much speed: more when the target is too far for it.
    static Trajectory Find(Vector3 from, Vector3 to, float speed, float gravity);
    // Falls from where it is, and keeps the way that leads it over the target.
    static Trajectory Drop(Vector3 from, Vector3 to, float gravity);
    Vector3 At(float time) const { return speed * time + Vector3(0, gravity * time * time / 2, 0); }
};

// A shell, rocket or torpedo on its way. It only shows the fight: the server decides what it hits.
class Bullet : public Component {
public:
    // 1 for no scatter.
    float _accuracy = 0.7f;
    // Keeps to one height, and hits as it flies.
    bool _isMissile = false;
    float _posY = -1.6f;
    // Seconds until it can be seen: some leave a shaft first.
    float _timeToShow = 0;
    // Its light on the ground below.
    Ref<Object> _groundLight;
    // The whistle of a bomb. It ends two seconds after the impact; a longer one is not heard.
    std::shared_ptr<AudioClip> _audioFly;
    // What it leaves; where there is no effect for a miss, that for a hit.
    std::shared_ptr<Prefab> _groundHit, _groundMiss, _seaHit, _seaMiss;

    void Fly(Vector3 start, const Trajectory& trajectory);

    void LateUpdate() override;

private:
    void ShowShell(bool show);
    void Land(Vector3 place);

    Vector3 _startLogicPos{0};
    Trajectory _way;
    float _flyTime = 0;
    bool _isShown = true;
};
