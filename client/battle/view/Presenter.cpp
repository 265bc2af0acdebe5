#include "client/battle/view/Presenter.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/CityProtectTime.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "config/tables/territory.h"
#include "engine/Log.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/model/DetailLevels.h"
#include "engine/sound/AudioClip.h"

#include <algorithm>
#include <iterator>

COMPONENT(Presenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _trajectoryRoot, _corpse,
          _circleRenderer, _isBuilding);

Presenter::Presenter()
{
    _isBuilding = true;
}

void Presenter::OnCreate()
{
    // May be missing; whatever uses it later checks for that.
    _icon = Owner().Find("icon");
    BasePresenter::OnCreate();
}

static const char* AssetOf(StateModelType type)
{
    // The enum's value is the index, so both must keep the same order: Ruin is 1 and gives
    // "Ruins", Pacify is 6 and gives "Pacify". A new type needs its entry at the same position.
    static constexpr const char* assets[] = {"",         "Ruins",      "Ruins_s", "Ruins_NPC_qiji",
                                             "Building", "Building02", "Pacify"};
    return assets[static_cast<int>(type)];
}

void Presenter::SetModel(StateModelType type)
{
    if (type == _stateModelType) return;
    ModelPools& pools = ActorManager::Instance()->Models();
    // The pool takes it back under the name it was lent by, so this has to come before the type
    // changes.
    if (_stateModel) pools.RecycleStateModel(AssetOf(_stateModelType), _stateModel);
    _stateModelType = type;
    _stateModel = nullptr;
    if (type != StateModelType::Normal) {
        const std::string asset = AssetOf(type);
        _stateModel = pools.AllocateStateModel(asset, "Troops_Share", asset + ".prefab");
    }
    if (_stateModel) {
        _stateModel->SetParent(&Owner());
        // A model from the pool may still have the placement of its last use.
        _stateModel->SetLocalPosition(Vector3(0));
        _stateModel->SetLocalRotation(NoRotation);
        _stateModel->SetLocalScale(Vector3(1));
    }
    UpdateRenderers();
}

void Presenter::Reset()
{
    // Also gives a borrowed model back to the pool.
    SetModel(StateModelType::Normal);
    ShowGodEffect(false, false, 0, 0);
    ShowLevelUp(false);
    ShowRepair(false);
    ShowBusinessNew(false);
    BasePresenter::Reset();
}

void Presenter::UpdateRenderers()
{
    BasePresenter::UpdateRenderers();
    // The base class has just set the own parts; they are hidden again only after that, or both
    // models would show at once.
    if (!_stateModel) return;
    _stateModel->SetActive(IsShown());
    if (IsShown()) ShowOwnParts(false);
}

// --- Protection and surrender

void Presenter::ShowGodEffect(bool show, bool showEffect, int64_t lifetime, double lastUpdateTime)
{
    // The dome needs both flags, the far sign only the first: with show alone there is a sign and
    // no dome.
    const bool isNear = show && showEffect;
    if (isNear && !_godEffect) _godEffect = AddEffect("zhengce", "Fanghuzhao", Owner());
    if (_godEffect) {
        _godEffect->SetActive(isNear);
        if (const auto time = _godEffect->GetBelow<CityProtectTime>(true)) time->ResetTime(lifetime, lastUpdateTime);
    }
    // The routine is started only when none runs, so that repeated calls don't begin its cycle of
    // 40 seconds anew.
    if (!isNear)
        _blinking.Stop();
    else if (!_blinking.IsRunning())
        _blinking = StartRoutine(BlinkGodEffect());
    if (show && !_iconGod) _iconGod = AddSign("iconGod", Vector3(0));
    _showsGod = show;
    ShowSign();
}

// Now and then it flares up.
Routine Presenter::BlinkGodEffect()
{
    // Without the flare the loop below never begins, and the routine ends at once.
    const Ref<Object> flare = _godEffect ? _godEffect->FindFirst("xinshoubaohu_04") : Ref<Object>();
    while (flare) {
        // It may be on already; going off first makes sure that it really is switched on.
        flare->SetActive(false);
        flare->SetActive(true);
        co_await Seconds(10);
        flare->SetActive(false);
        co_await Seconds(30);
    }
}

void Presenter::ShowSurrenderEffect(bool showIcon, bool showEffect)
{
    // Overrides the caller, and so also hides what an earlier call has shown.
    if (GameUtils::IsHideSurrender()) showIcon = showEffect = false;
    if (showEffect && !_surrenderEffect) _surrenderEffect = AddEffect("zhengce", "whiteFlag", Owner());
    // This flag hangs below the icon, so a building without one gets only the flag on its ground.
    if (showIcon && !_iconSurrender && _icon) _iconSurrender = AddEffect("zhengce", "iconSurrender", *_icon);
    if (_surrenderEffect) _surrenderEffect->SetActive(showEffect);
    if (_iconSurrender) _iconSurrender->SetActive(showIcon);
}

// --- Marks

Ref<Object> Presenter::ShowMark(const char* name, const char* asset, Vector3 place, bool show)
{
    // Marks have no member of their own: the name is how the next call finds them. Hiding one that
    // was never made does nothing.
    Ref<Object> mark = Owner().Find(name);
    if (!mark && show) {
        mark = AddEffect("Package_ActiveItems", asset, Owner());
        if (!mark) return {};
        // Without this it would keep another name, and each call would add one more.
        mark->SetName(name);
        mark->SetLocalPosition(place);
    }
    if (mark) mark->SetActive(show);
    return mark;
}

// Before it, where nothing hides them.
static Vector3 MarkPlace(const Ref<Actor>& building, float x, float z)
{
    // At a centre building the mark moves 9 further along z: the one for a level-up stands at 30
    // instead of 21.
    return {x, 2, building && building->IsCenterBuilding() ? z + 9 : z};
}

static void FitToLayer(const Ref<Object>& mark)
{
    // The layer is read when the mark is set, so the size follows a change of zoom only with the
    // next call.
    if (mark) mark->SetLocalScale(Vector3(ActorManager::LayerIndex() == 1 ? 1.5f : 1));
}

void Presenter::ShowLevelUp(bool show)
{
    FitToLayer(ShowMark("levelUp", "jiantou_model", MarkPlace(actor(), -7, 21), show));
}

void Presenter::ShowRepair(bool show)
{
    FitToLayer(ShowMark("repair", "banshou_model", MarkPlace(actor(), 5, 19), show));
}

void Presenter::ShowBusinessNew(bool show)
{
    if (const auto mark = ShowMark("businessNew", "new_model", {10, 2, 13.8f}, show)) mark->SetLocalEuler({0, 180, 0});
}

// --- What it looks like from afar

void Presenter::ShowSign()
{
    // Protection goes before the logo, and the logo before the icon. If the protection sign
    // couldn't be loaded, the choice falls through to the other two.
    const Ref<Object> shown = _showsGod && _iconGod ? _iconGod : _showsLogo ? _iconLogo : _icon;
    for (const auto& sign : {_icon, _iconLogo, _iconGod})
        if (sign) sign->SetActive(sign == shown);
}

// Lies flat, to be read from above. Drawn at the far levels of detail only.
Ref<Object> Presenter::AddSign(const std::string& name, Vector3 place)
{
    Ref<Object> sign = Owner().Find(name);
    // One that exists is in the detail levels already; adding its renderers again would list them
    // twice.
    if (sign) return sign;
    sign = AddEffect("city", name, Owner());
    if (!sign) return {};
    sign->SetName(name);
    sign->SetLocalPosition(place);
    sign->SetLocalEuler({-90, 0, 0});
    if (_icon) sign->SetLocalScale(_icon->LocalScale());
    const Ref<DetailLevels> levels = Owner().Get<DetailLevels>();
    // Level 0, the nearest, is left out: with three levels the sign joins 1 and 2. The renderers
    // are collected anew in each round, because the round before has moved them away.
    for (size_t level = 1; levels && level < levels->GetCount(); level++) {
        auto renderers = levels->GetRenderers(level);
        std::ranges::move(sign->GetAllBelow<Renderer>(true), std::back_inserter(renderers));
        levels->SetRenderers(level, std::move(renderers));
    }
    return sign;
}

void Presenter::ShowCityLogo(bool showLogo, int32_t iconId, Colour color, const std::string& iconName)
{
    // A given name wins, and the table is asked only without one. If it has no such row either,
    // the name stays empty and the ordinary icon shows.
    const auto* row = iconName.empty() ? Config<TCityLogo>().Get(iconId) : nullptr;
    const std::string name = row ? row->icon() + "_city" : iconName;
    if (showLogo && !name.empty()) LoadLogo(name, iconId, color);
    _showsLogo = showLogo && !name.empty() && _iconLogo;
    ShowSign();
}

void Presenter::LoadLogo(const std::string& name, int32_t iconId, Colour color)
{
    // ShowSign knows only the current logo, so the old one must go off before its reference is
    // replaced.
    if (_iconLogo && _iconLogo->Name() != name) _iconLogo->SetActive(false);
    _iconLogo = AddSign(name, {0, 5, 0});
    const auto renderer = _iconLogo ? _iconLogo->GetBelow<Renderer>(true) : Ref<Renderer>();
    if (!renderer) return;
    // Tinted gives a shared copy, so the loaded material keeps its own colour.
    if (const auto material = ResourceLoader::LoadFromKernelBundle<Material>("city", name + ".mat"))
        renderer->material = PresenterColorHelper::Tinted(material, color);
    else
        Log::Error("Presenter.ShowCityLogo.material = NULL iconId = {}", iconId);
}

void Presenter::SetIconScale(float scale)
{
    // Signs made later copy the icon's scale in AddSign, and so get this size too.
    for (const auto& sign : {_icon, _iconGod, _iconLogo})
        if (sign) sign->SetLocalScale({scale, scale, 1});
}
