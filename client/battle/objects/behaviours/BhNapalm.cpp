/*
 * Swaps the shooting parameters of a plane's bomb weapon for those of a fire effect while the
 * actor has the buff, and puts the originals back when it ends or the model changes. A set
 * _changed means that the swap is in place.
 */
#include "client/battle/objects/behaviours/BhNapalm.h"

#include "client/battle/view/PlanePresenter.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "config/tables/skill.h"
#include "engine/assets/Prefab.h"

#include <algorithm>

constexpr int32_t NAPALM_BUFF_ID = 3012;

void BhNapalm::CheckBuffEffect()
{
    const auto plane = _actor.CurrentPresenter().As<PlanePresenter>();
    const Ref<ShootingParams> weapon = plane ? plane->_shooting : Ref<ShootingParams>();
    const bool burns = std::ranges::any_of(_actor.Attr().objAttr.nbuffs,
                                           [](const auto& buff) { return buff->buffId == NAPALM_BUFF_ID; });
    if (!burns)
        Restore();
    else if (!_changed && weapon && weapon->_isBomb)
        ChangeShootingEffect(weapon);
}

void BhNapalm::ChangeShootingEffect(const Ref<ShootingParams>& weapon)
{
    const auto& skills = Config<TSkillWeapon>()._data;
    const auto skill = std::ranges::find(skills, std::to_string(NAPALM_BUFF_ID), &SkillWeapon::_buffId);
    if (skill == skills.end()) return;
    const auto prefab = ResourceLoader::GetSharedBattleAsset<Prefab>(skill->effect() + ".prefab");
    if (!prefab) return;
    _effect = prefab->Make(&weapon->Owner());
    const auto fire = _effect->Get<PresenterShootingParams>();
    if (!fire) return _effect->Destroy();
    // The originals are kept for Restore. A second swap would overwrite them with the fire's,
    // which is why CheckBuffEffect tests _changed first.
    _originalShootingParams = std::exchange(weapon->_shooting, fire);
    _changed = weapon;
}

void BhNapalm::Restore()
{
    if (!_changed) return;
    _changed->_shooting = _originalShootingParams;
    _effect->Destroy();
    _changed = nullptr;
}

// The model goes back as it came: another plane will have it.
void BhNapalm::OnModelChanged()
{
    // Must come first: _changed still refers to the old model's weapon, and while it is set the
    // new one gets no fire.
    Restore();
    CheckBuffEffect();
}
