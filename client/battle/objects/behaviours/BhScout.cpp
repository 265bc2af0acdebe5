#include "client/battle/objects/behaviours/BhScout.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/ChipManager.h"
#include "config/tables/weapon.h"
#include "engine/ProfileScope.h"

BhScout::BhScout(Actor& actor) : IActorBehaviour(actor), _look(GetLook()), _diplomacyType(actor.GetDiplomacy())
{
    actor.scoutInitialized = true;
}

// Units look the same at each level.
BhScout::Look BhScout::GetLook() const
{
    return {_actor.WeaponType(), _actor.IsBuilding() ? _actor.InstLevel() : 0, _actor.SkinID()};
}

// Whether others are seen the scouts find out, one after the other. Until then they stay as they are: they would all
// vanish for a moment at each change of any relation.
void BhScout::CheckScout()
{
    if (_actor.IsShareView() || _actor.WeaponInfo().globalShow) _actor.SetExposed(true);
}

void BhScout::HandleOnChanged()
{
    if (const Look look = GetLook(); look != _look) {
        _look = look;
        const bool shown = bool(_actor.CurrentPresenter());
        if (shown) DetachModel();
        if (shown || _actor.IsVisible()) AttachModel();
    }
    if (const DiplomacyType relation = _actor.GetDiplomacy(); relation != _diplomacyType) {
        _diplomacyType = relation;
        CheckScout();
    }
    if (_actor.CanRefreshBuildingStateShown()) ActorManager::Instance()->RequestBuildingStateUpdate();
}

void BhScout::HandleOnVisible(bool visible)
{
    const ProfileScope scope("BhScout.HandleOnVisible");
    const auto model = _actor.CurrentPresenter();
    if (!model) {
        if (visible) AttachModel();
        return;
    }
    model->CheckInvisable(_actor);
    // One that only stands in a pile comes back soon.
    if (visible || _actor.Exposed())
        model->ShowModel(visible);
    else
        DetachModel();
}

void BhScout::AttachModel()
{
    const Ref<IPresenter> model = ActorManager::Instance()->Models().AllocateModel(_actor);
    if (!model) return;
    Object& top = model->GetGameObject();
    top.SetParent(&_actor.Owner());
    top.SetLocalPosition(Vector3(0));
    if (_actor.IsTroop())
        top.SetLocalRotation(NoRotation);
    else
        top.SetRotation(FromEuler({0, 180, 0}));
    if (_actor.IsTroop()) top.SetLocalScale(ChipManager::ModelScale());
    model->Init(_actor);
    _actor.SetCurrentPresenter(model);
    if (!_actor.IsTroop()) ChipManager::ProcessActorLOD(_actor);
}

void BhScout::OnLayerChange(int32_t, int32_t)
{
    ChipManager::ProcessActorLOD(_actor);
}

void BhScout::DetachModel()
{
    const Ref<IPresenter> model = _actor.CurrentPresenter();
    model->Reset();
    ActorManager::Instance()->Models().RecycleModel(model);
    _actor.SetCurrentPresenter({});
}
