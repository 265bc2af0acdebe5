/*
 * Keeps three floating panels and the marks on a centre's model in step with the actor. Each event
 * of the behaviour leads to ShowSigns, which runs four checks one after the other, and each of
 * them decides afresh from the zoom, the visibility and the relation. The checks don't depend on
 * one another: each of the first three has a panel of its own, which it opens on need and closes
 * when its condition fails, while the last one talks to the model directly. Death closes the
 * panels, and ShowSigns does nothing for the dead, so that late news can't open them again.
 */
#include "client/battle/objects/behaviours/BhCitySigns.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/map/SpecialCities.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/map/Territory.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/view/PanelCenterCityLevel.h"
#include "client/battle/view/PanelSceneListIcon.h"
#include "client/battle/view/Presenter.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/goods.h"
#include "config/tables/map.h"
#include "config/tables/territory.h"
#include "engine/ProfileScope.h"

#include <algorithm>

// Of the zoom, from which none of it is shown.
constexpr int32_t Layers = 4;

// Makes the panel only if there is none yet, so that the checks can call it at each event. The
// panel may still be null afterwards, which is why callers test it before they fill it.
template <class Panel>
static void Open(Ref<Panel>& panel, const Actor& actor)
{
    if (!panel) panel = UIManager::Instance()->AddSceneUIWithCache<Panel>(&actor.Owner(), ui::Host::Space::World);
}

// Does nothing with a null panel, so that callers needn't know whether it is open. Clearing the
// reference is what lets the next Open ask for a panel again.
template <class Panel>
static void Close(Ref<Panel>& panel)
{
    if (panel) UIManager::Instance()->CloseSceneUIWithCache(panel);
    panel = nullptr;
}

void BhCitySigns::HandleOnDie()
{
    Close(_panelSceneCityLevel);
    Close(_panelSceneListIcon);
    Close(_panelSceneCityConnected);
}

void BhCitySigns::ShowSigns()
{
    // HandleOnDie has closed the panels, and changes or zooming may still be reported after it.
    if (_actor.HasState(MapObjState::DEAD)) return;
    UpdateCenterBuildingLevel();
    CheckResourceGrow();
    CheckCityConnect();
    MarkModel();
}

// --- Its level

void BhCitySigns::UpdateCenterBuildingLevel()
{
    const ProfileScope scope("BhSymbol.UpdateCenterBuildingLevel");
    // From near they look the part.
    constexpr int32_t speaking[] = {301, 303, 305, 306, 307};
    const bool isNear = Zoom::IsNear();
    // An invisible actor shows no level at any zoom. The listed types lose theirs only when near;
    // the others keep it there.
    if (!_actor.IsVisible() || (isNear && std::ranges::count(speaking, _actor.ArmyType())))
        return Close(_panelSceneCityLevel);
    Open(_panelSceneCityLevel, _actor);
    if (!_panelSceneCityLevel) return;
    constexpr int32_t large[] = {301, 306, 307};
    const bool isLarge = std::ranges::count(large, _actor.ArmyType());
    _panelSceneCityLevel->SetData(_actor.InstLevel());
    const Ref<SceneUIScaleAndRotation> fit = _panelSceneCityLevel->UIScaleAndRotation();
    // Near, the panel gets offsets from the actor. Further out LieDown gets a place on the map
    // instead, worked out from where the actor is now.
    if (isNear) return fit->SetData(Layers, {{0, 0, -30}, {0, 0, -40}}, 0.4f);
    const bool isFar = ActorManager::LayerIndex() > Zoom::Middle;
    // Larger centres need the sign further from their middle, and so does a wider view. Type 303
    // at the middle zoom gets the offset (0, 6, -45) and the scale 0.25; type 301 beyond it gets
    // (0, 10, -135) and 0.5.
    const float below = isFar ? (isLarge ? -135 : -100) : isLarge ? -70 : -45;
    fit->LieDown(_actor.TransformPos() + Vector3(0, isFar ? 10 : 6, below), isFar ? 0.5f : 0.25f);
}

// --- Its goods

bool BhCitySigns::IsOnCityLand() const
{
    return IsCityLand(GameUtils::GetTerrainId(_actor.ServerPosLogic()));
}

// Gives one icon or none. It is empty if the switch for produced goods is off, if the place has no
// territory or no rules, or if the rules name no icon.
static std::vector<std::string> SpecialGoodsAt(const Vector2D& place)
{
    const auto* territory = GameUtils::IsShowProduceGoods() ? GameUtils::GetMapData(place) : nullptr;
    const auto* rules = territory ? Config<TSpecialCityRules>().Get(territory->cityRule) : nullptr;
    if (!rules || rules->produceGoodsHighIcon().empty()) return {};
    return {SkeinManager::GetLocalUrl(SkeinManager::Icons, rules->produceGoodsHighIcon())};
}

// The more there is the richer the picture.
static std::string IconOf(const ResourceDisAttr& resource)
{
    const Goods* goods = GoodsManager::GetGoods(resource.resId);
    if (!goods) return "";
    const auto* settings = Config<TInitGConfig>().Get(CurrentBattle::Id());
    // Without settings for the current battle the grade is 1. Grades below 2 use the plain icon,
    // and higher ones append their number: "iron" at grade 3 becomes "iron_3".
    const int32_t grade = settings ? settings->ResourceGrade(resource.resId, resource.total) : 1;
    return SkeinManager::GetLocalUrl("基础包", goods->icon() + (grade < 2 ? "" : "_" + std::to_string(grade)));
}

// City land takes its goods from the rules of its territory, other land from the growth table
// under its terrain id. A missing map or table entry gives an empty list.
std::vector<std::string> BhCitySigns::GetGoodsIcons() const
{
    const Vector2D& place = _actor.ServerPosLogic();
    if (IsOnCityLand()) return SpecialGoodsAt(place);
    const MapDataSet* map = TerrainDatabase::MapSet();
    const ResourceGrowAttr* land = map ? map->_resdisClient.info.Get(GameUtils::GetTerrainId(place)) : nullptr;
    std::vector<std::string> icons;
    if (land)
        for (const auto& resource : land->growattrs)
            icons.push_back(IconOf(resource));
    // IconOf returns an empty name for unknown goods. If these stayed, a list of nothing else
    // would not count as empty, and CheckResourceGrow would open a panel without pictures.
    std::erase(icons, "");
    return icons;
}

void BhCitySigns::CheckResourceGrow()
{
    const ProfileScope scope("BhSymbol.CheckResourceGrow");
    if (!_actor.IsVisible() || !ShowResGrow.IsOn()) return Close(_panelSceneListIcon);
    // The icons are worked out only when the panel opens. While it stays open, later events skip
    // the lookups and leave its content alone.
    if (_panelSceneListIcon) return;
    const std::vector<std::string> icons = GetGoodsIcons();
    if (icons.empty()) return;
    Open(_panelSceneListIcon, _actor);
    if (!_panelSceneListIcon) return;
    _panelSceneListIcon->SetData(icons);
    using Places = std::vector<Vector3>;
    // Both sets have the same heights and differ only in z, which is smaller on city land.
    _panelSceneListIcon->UIScaleAndRotation()->SetData(
        Layers,
        IsOnCityLand() ? Places{{0, 25, -10}, {0, 22, -13}, {0, 25, 15}, {0, 50, 30}}
                       : Places{{0, 25, 0}, {0, 22, 0}, {0, 25, 35}, {0, 50, 70}},
        0.6f);
}

// --- Whether the player can reach it

void BhCitySigns::CheckCityConnect()
{
    const ProfileScope scope("BhSymbol.CheckCityConnect");
    // Those who share their view with the player, and members of the player's gang, never get this
    // sign.
    const bool isForeign = !_actor.IsShareView() && !_actor.IsMyGangMember();
    if (!GameUtils::IsShowConnectSnapshot() || !isForeign || !_actor.IsVisible())
        return Close(_panelSceneCityConnected);
    // There are three outcomes: who can be attacked gets the connected icon, who can't but has no
    // hit points left gets the disconnected one, and who can't and still has some gets no sign.
    const bool reaches = ActorManager::Instance()->CanBeAttackedListContains(_actor.Id());
    // Who is beaten can be taken, but not from here.
    if (!reaches && _actor.Attr().objAttr.curHp > 0) return Close(_panelSceneCityConnected);
    Open(_panelSceneCityConnected, _actor);
    if (!_panelSceneCityConnected) return;
    // Set at each call, unlike the goods, because an open panel may have to change from one icon
    // to the other.
    _panelSceneCityConnected->SetData(
        {SkeinManager::GetLocalUrl("战场主界面", reaches ? "连地图标-连接" : "连地图标-断开")});
    using Places = std::vector<Vector3>;
    _panelSceneCityConnected->UIScaleAndRotation()->SetData(
        Layers,
        IsOnCityLand() ? Places{{0, 35, 10}, {0, 40, 48}, {0, 25, 100}, {0, 50, 180}}
                       : Places{{0, 35, 0}, {0, 40, 35}, {0, 25, 80}, {0, 50, 140}},
        0.55f);
}

// --- What its model shows

static Colour ColourOf(DiplomacyType relation)
{
    // Who surrenders keeps the red of an enemy; the effect in MarkModel tells the two apart.
    // Relations not named here, such as Neutral, are yellow.
    switch (relation) {
    case DiplomacyType::Owner:
        return {0, 0.2f, 1};
    case DiplomacyType::Friend:
        return {0.2f, 1, 0.4f};
    case DiplomacyType::Enemy:
    case DiplomacyType::Surrender:
        return {1, 0.2f, 0.2f};
    default:
        return {1, 1, 0.443f};
    }
}

void BhCitySigns::MarkModel() const
{
    const auto presenter = _actor.CurrentPresenter().As<Presenter>();
    // Without a model of this kind there is nothing to mark. A new model gets its marks through
    // OnModelChanged.
    if (!presenter || !_actor.IsVisible()) return;
    const DiplomacyType relation = _actor.GetDiplomacy();
    const bool isNear = Zoom::IsNear(), surrenders = relation == DiplomacyType::Surrender;
    // At most one of the two flags is true: the first for the wider view, the second for near.
    // Both are false for who doesn't surrender.
    presenter->ShowSurrenderEffect(!isNear && surrenders, isNear && surrenders);

    const auto* territory = GameUtils::GetMapData(_actor.ServerPosLogic());
    const auto* rules = territory ? Config<TSpecialCityRules>().Get(territory->cityRule) : nullptr;
    const std::string emblem = rules ? rules->highIcon() : "";
    // An emblem from the territory's rules goes before the actor's own logo, whose id is then 0.
    // Without an emblem the id must be above 1: 2 is shown, 0 and 1 are not. Near, neither
    // appears.
    const int32_t logo = emblem.empty() ? _actor.Attr().cityLogoIconId : 0;
    presenter->ShowCityLogo(!isNear && (logo > 1 || !emblem.empty()), logo, ColourOf(relation), emblem);
}
