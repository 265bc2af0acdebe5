#pragma once

#include "client/battle/view/IPresenter.h"
#include "client/battle/view/PresenterColorHelper.h"
#include "client/battle/view/Shooting.h"
#include "engine/model/ParticleSystem.h"

namespace engine {
class AnimationPlayer;
class AudioClip;
}

// What all models of map objects share: clips by their names, trails and sounds, guns, and the wreck that they leave.
// The fields come with the model's file.
class BasePresenter : public Component, public IPresenter {
public:
    std::vector<Ref<ParticleSystem>> _trails;
    std::shared_ptr<AudioClip> _movingSound, _dyingSound;
    // Against what stands as high, and against what is higher up. Without the second the first does for both.
    Ref<ShootingParams> _shooting, _shootingUp;
    // Raised and turned along the shot.
    Ref<Object> _trajectoryRoot;
    std::shared_ptr<Prefab> _corpse;
    Ref<Renderer> _circleRenderer;
    // Coloured and marked as buildings are.
    bool _isBuilding = false;

    Ref<Actor> actor() const { return _actor; }
    // A constant of MapObjState.
    int32_t CurrentState() const { return _currentState; }
    bool IsShooting() const;
    // Whether a volley would reach the place from where the model is now.
    virtual bool CanHit(const ShootingParams&, Vector3) const { return true; }
    void PlayShootClip();
    void PlaySound(const std::shared_ptr<AudioClip>& sound);

    void Init(Actor& actor) override;
    void Reset() override;
    void ShowModel(bool show) override;
    void SetTintColor(DiplomacyType type) override { _colorHelper.SetTintColor(type); }
    void DrawSelected(bool selected) override { _colorHelper.DrawSelected(selected); }
    void DrawSpawning(bool spawning) override;
    bool CheckInvisable(Actor& actor) override;
    void PlayIdle() override;
    void PlayMoving() override;
    void PlayShooting(Vector3 logicTarget) override;
    void PlayShooting(Actor& target) override;
    void PlayDying() override;
    Object& GetGameObject() const override { return Owner(); }

protected:
    explicit BasePresenter(ShootingStyle style = {}) : _gunfire(*this, style) {}
    void OnCreate() override;
    bool IsShown() const { return _show; }
    void DrawCovert(bool covert) { _colorHelper.DrawCovert(covert); }
    void DrawPlain() { _colorHelper.DrawPlain(); }
    void DrawSunken(bool sunken) { _colorHelper.DrawSunken(sunken); }
    void ShowOwnParts(bool show) { _colorHelper.ShowAll(show); }
    // Not every model has it.
    static void ShowPart(const Ref<Object>& part, bool show);
    virtual void UpdateRenderers() { ShowOwnParts(_show); }
    // False when it is in that state already.
    bool SetCurrentState(int32_t state);

private:
    void SortClips();
    void PlayClip(const std::string& name);
    Routine PlayMovingAudio();
    Routine ProcessDying();
    void CreateCorpse();

    Ref<Actor> _actor;
    Ref<AnimationPlayer> _animation;
    std::string _clipIdle, _clipMove, _clipShoot, _clipDead;
    PresenterColorHelper _colorHelper;
    Shooting _gunfire;
    Routine _driving; // is heard
    int32_t _currentState = -1;
    bool _show = true;
};
