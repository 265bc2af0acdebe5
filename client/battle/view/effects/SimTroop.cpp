/*
 * Lets a model fire volleys at a target for as long as it is there. Start begins the endless
 * ShootVector, which launches a ProcessOneShoot for each volley, and that one calls Fire for each
 * muzzle at each shot. Fire makes the flash and sends a SimBullet on its way.
 */
#include "client/battle/view/effects/SimBullet.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/maths/Random.h"
#include "engine/model/AnimationPlayer.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"

namespace {

// A unit that fires at something for show, without a battle around it.
class SimTroop : public Component {
public:
    // Without one the unit just stays idle.
    Ref<Object> _target;
    bool _targetInSea = false;
    Ref<AnimationPlayer> _animation;
    std::vector<Ref<Object>> _muzzles;
    std::shared_ptr<Prefab> _muzzleFire, _bullet;
    std::shared_ptr<AudioClip> _audioClip;
    // Seconds until the first shot of a volley, between its shots, and between two volleys.
    float _muzzleDelay = 0, _repeatInterval = 0, _loopTime = 1;
    int32_t _repeat = 1;

protected:
    void OnCreate() override { Play("idle", 0, AnimationPlayer::Wrap::Loop); }
    void Start() override
    {
        if (_target) StartRoutine(ShootVector());
    }

private:
    // Several of them don't fire in step.
    Routine ShootVector()
    {
        co_await Seconds(RandomShare() * _loopTime);
        while (true) {
            // The volley runs beside this loop, so _loopTime counts from the beginning of one
            // volley to the beginning of the next. With a _muzzleDelay of 0.5, three shots 0.2
            // apart and a _loopTime of 2, shots fall at 0.5, 0.7 and 0.9, and the next volley
            // begins at 2.
            StartRoutine(ProcessOneShoot());
            co_await Seconds(_loopTime);
        }
    }

    Routine ProcessOneShoot()
    {
        Play("shoot", 1, AnimationPlayer::Wrap::Once);
        if (_audioClip) Owner().Add<AudioSource>()->PlayOnce(_audioClip);
        if (_muzzleDelay > 0) co_await Seconds(_muzzleDelay);
        // The target is checked again after each wait, because Fire reads its position.
        for (int32_t shot = 0; shot < _repeat && _target; shot++) {
            for (const auto& muzzle : _muzzles)
                Fire(*muzzle);
            co_await Seconds(_repeatInterval);
        }
    }

    void Play(const char* clipName, int layer, AnimationPlayer::Wrap wrap) const
    {
        if (!_animation) return;
        for (auto& clip : _animation->GetClips()) {
            // A part of the name is enough, in the same case. Several clips can match, and each of
            // them is set up and faded to in turn.
            if (clip.name.find(clipName) == std::string::npos) continue;
            clip.layer = layer;
            clip.wrap = wrap;
            _animation->CrossFade(clip.name);
        }
    }

    void Fire(Object& muzzle) const
    {
        if (_muzzleFire) _muzzleFire->Make(&muzzle);
        if (!_bullet) return;
        const Ref<Object> bullet = _bullet->Make();
        bullet->SetRotation(muzzle.Rotation());
        if (const auto flight = bullet->Get<SimBullet>())
            flight->Fly(muzzle.Position(), _target->Position(), _targetInSea);
    }
};

COMPONENT(SimTroop, _target, _targetInSea, _animation, _muzzles, _muzzleFire, _bullet, _audioClip, _muzzleDelay,
          _repeatInterval, _loopTime, _repeat);

}
