/*
 * Shows an object on the map by its state: idle, moving, attacking or dead, each with its clips,
 * sounds and trails. The Play methods go through SetCurrentState, which lets a change pass once,
 * so asking again for the same state doesn't restart its clip. Moving and dying run on as routines
 * after the call returns. Init gives the presenter its actor, which the corpse needs, and Reset
 * brings it back to a visible, idle one. Colours for selection, invisibility and spawning are left
 * to _colorHelper.
 */
#include "client/battle/view/BasePresenter.h"

#include "client/battle/map/Common.h"
#include "client/battle/objects/Actor.h"
#include "client/battle/view/ChipManager.h"
#include "client/ui/AudioManager.h"
#include "engine/assets/Prefab.h"
#include "engine/model/AnimationPlayer.h"
#include "engine/sound/AudioClip.h"

void BasePresenter::OnCreate()
{
    _animation = Owner().GetBelow<AnimationPlayer>(true);
    // Must come before PlayIdle, which needs the name of the idle clip.
    if (_animation) SortClips();
    PlayIdle();
}

void BasePresenter::SortClips()
{
    using Wrap = AnimationPlayer::Wrap;
    struct Kind {
        const char* word;
        std::string& name;
        int layer;
        Wrap wrap;
    };
    // The first word found in a clip's name decides, so the order matters: "move_idle" would be a
    // move clip. If several clips have the same word, the last one is used. Shooting and dying lie
    // in layer 1, apart from the base clips in layer 0.
    const Kind kinds[] = {{"move", _clipMove, 0, Wrap::Loop},
                          {"shoot", _clipShoot, 1, Wrap::Once},
                          {"dead", _clipDead, 1, Wrap::Hold},
                          {"idle", _clipIdle, 0, Wrap::Loop}};
    for (auto& clip : _animation->GetClips())
        for (const Kind& kind : kinds) {
            if (clip.name.find(kind.word) == std::string::npos) continue;
            kind.name = clip.name;
            clip.layer = kind.layer;
            clip.wrap = kind.wrap;
            break;
        }
}

// An empty name, from a model without such a clip, stops the animation instead of letting the
// previous clip go on.
void BasePresenter::PlayClip(const std::string& name)
{
    if (!_animation) return;
    if (name.empty())
        _animation->Stop();
    else
        _animation->CrossFade(name, 0.3f, true);
}

void BasePresenter::PlayShootClip()
{
    // Unlike PlayClip, this leaves the running animation alone when there is no such clip.
    if (_animation && !_clipShoot.empty()) _animation->CrossFade(_clipShoot);
}

void BasePresenter::PlaySound(const std::shared_ptr<AudioClip>& sound)
{
    if (sound) AudioManager::Instance()->PlayEffect(sound, Owner(), AudioManager::LoopType::Once, true);
}

void BasePresenter::Init(Actor& actor)
{
    // By now a facility has its icon.
    if (!_colorHelper.IsReady()) _colorHelper.Initilize(Owner(), _circleRenderer, _isBuilding);
    _actor = &actor;
}

void BasePresenter::Reset()
{
    // First of all, or a routine still waiting for the end of dying would later hide the model and
    // leave a corpse.
    StopRoutines();
    _colorHelper.DrawSelected(false);
    _colorHelper.DrawInvisiable(false);
    _colorHelper.DrawSpawning(false);
    _show = true;
    // Called directly, because ShowModel does nothing if the model counts as shown already.
    UpdateRenderers();
    PlayIdle();
}

void BasePresenter::ShowModel(bool show)
{
    if (show == _show) return;
    _show = show;
    UpdateRenderers();
}

void BasePresenter::ShowPart(const Ref<Object>& part, bool show)
{
    if (part) part->SetActive(show);
}

// Cities and their buildings stand there as they will be.
void BasePresenter::DrawSpawning(bool spawning)
{
    _colorHelper.DrawSpawning(spawning && (!_isBuilding || (_actor && _actor->IsFacilitiyBuilding())));
}

// More than a question: it also stores the answer in the actor and redraws the colours.
bool BasePresenter::CheckInvisable(Actor& actor)
{
    actor.IsInvisiable = actor.IsHidden();
    _colorHelper.DrawInvisiable(actor.IsInvisiable);
    return actor.IsInvisiable;
}

bool BasePresenter::IsShooting() const
{
    return _currentState == MapObjState::ATTACK;
}

bool BasePresenter::SetCurrentState(int32_t state)
{
    if (state == _currentState) return false;
    // Whatever state follows, the trails end here, so the other Play methods needn't think of
    // them.
    if (_currentState == MapObjState::MOVE)
        for (const auto& trail : _trails)
            trail->Stop();
    _currentState = state;
    return true;
}

void BasePresenter::PlayIdle()
{
    if (SetCurrentState(MapObjState::IDLE)) PlayClip(_clipIdle);
}

void BasePresenter::PlayMoving()
{
    if (!SetCurrentState(MapObjState::MOVE)) return;
    PlayClip(_clipMove);
    for (const auto& trail : _trails)
        trail->Play();
    // One engine, though it has stopped for a moment.
    _driving.Stop();
    if (_movingSound) _driving = StartRoutine(PlayMovingAudio());
}

Routine BasePresenter::PlayMovingAudio()
{
    // The state is looked at only between two sounds, so the loop can outlast the movement by one
    // of them. PlayMoving therefore stops the old routine, or a brief halt would leave two
    // running.
    while (_currentState == MapObjState::MOVE) {
        PlaySound(_movingSound);
        co_await Seconds(_movingSound->GetLength());
    }
}

void BasePresenter::PlayShooting(Vector3 logicTarget)
{
    // The clip changes only on entering the state, but each call passes its target on to the
    // gunfire.
    if (SetCurrentState(MapObjState::ATTACK)) PlayClip(_clipIdle);
    _gunfire.At(logicTarget);
}

void BasePresenter::PlayShooting(Actor& target)
{
    if (SetCurrentState(MapObjState::ATTACK)) PlayClip(_clipIdle);
    _gunfire.At(target);
}

void BasePresenter::PlayDying()
{
    if (SetCurrentState(MapObjState::DEAD)) StartRoutine(ProcessDying());
}

Routine BasePresenter::ProcessDying()
{
    // Hiding waits until the clip has played out. Without a clip the model vanishes at once, with
    // no dying sound, and the corpse follows immediately.
    if (_animation && !_clipDead.empty()) {
        PlayClip(_clipDead);
        PlaySound(_dyingSound);
        co_await Seconds(_animation->Find(_clipDead)->length);
    }
    ShowModel(false);
    CreateCorpse();
}

// Where the object was, and for as long as it is still known.
void BasePresenter::CreateCorpse()
{
    if (!_corpse || !_actor) return;
    const Ref<Object> corpse = _corpse->Make(&_actor->Owner());
    corpse->SetRotation(_actor->TransformRot());
    corpse->SetLocalScale(ChipManager::ModelScale());
    // The corpse is an object of its own, so it has to be given the tint and scale of the model.
    PresenterColorHelper::Paint(*corpse, _colorHelper.TintColor());
    corpse->DestroyAfter(Common::ACTOR_CORPSE_TIME);
}
