#include "client/battle/hud/selection/PanelSelectInfoMain.h"

#include "client/battle/hud/selection/MapObjInfo.h"
#include "client/battle/hud/selection/PanelMultipleChoiceItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/TravelTime.h"
#include "client/battle/select/DiplomacyManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/Trim.h"
#include "client/core/Utility.h"
#include "client/session/GameLobbyManager.h"
#include "client/session/PlayerManager.h"
#include "client/ui/SkeinTools.h"
#include "config/tables/weapon.h"
#include "engine/Clock.h"

#include <fmt/format.h>

PANEL(PanelSelectInfoMain,
      nodes(TroopIconLoader, GBossIconLoader, TroopNameText, TroopOwner, TroopLevel, TroopHPText, TroopHPBar,
            TroopMorale, TroopSkill, TroopSupply, TroopBullet, TroopOil, TroopSpeed, GDropGoodsLoader, GDropNumText,
            BuildIconLoader, BuildNameText, BuildOwner, BuildLevelText, BuildHPText, BuildHPBar, BuildPeople,
            BuildPeopleSpeed, BuildSteel, BuildSteelSpeed, BuildOil, BuildOilSpeed, BuildRubber, BuildRubberSpeed,
            MultipleChoseList),
      controllers(Contro_type, Contro_TroopOwner, Contro_BuildingOwner, Contro_morale, foodState, bulletState, oilState,
                  troopsFrame, troopsProduceItem_show));

// What was told a moment ago is still good.
static constexpr double KeepSeconds = 3;

void PanelSelectInfoMain::Start()
{
    Listen<ShortcutInfoRes>(&PanelSelectInfoMain::OnShortcutInfoRes);
    MapObjInfo::Instance()->OnInfo.Add(this, &PanelSelectInfoMain::OnMapObjInfo);
    Selector::Instance()->OnSelectionChange.Add(this, &PanelSelectInfoMain::OnSelChange);
    PlayerManager::Instance()->OnSynMainPlayer.Add(this, &PanelSelectInfoMain::OnSelChange);
    StartRoutine(FollowActor());
    SetStart();
    OnSelChange();
}

void PanelSelectInfoMain::ToogleTheSingleRoot(Page page)
{
    Panel->GetController("Contro_type")->SetSelectedIndex(page);
}

void PanelSelectInfoMain::OnSelChange()
{
    const auto& selections = Selector::Instance()->Selections();
    if (selections.size() > 1) return UpdateMultiUI();
    if (selections.empty() || selections.front()._id == MapObjId()) return ToogleTheSingleRoot(Nothing);
    const MapObjId& id = selections.front()._id;
    if (id == _selectedId && Clock::Now() < _waitShortCutInfoTime + KeepSeconds) return UpdateSingleUI();
    // What is known of it stays until there is something new.
    if (id != _selectedId) ToogleTheSingleRoot(Nothing);
    _selectedId = id;
    RequestShortcutInfo();
}

void PanelSelectInfoMain::RequestShortcutInfo()
{
    _shortCutInfoData = nullptr;
    _waitShortCutInfoTime = Clock::Now();
    SocketWorker::Instance()->SendProtocol<ShortcutInfoReq>({.targetId = _selectedId});
    if (!GameLobbyManager::IsTeachBattle) MapObjInfo::Instance()->Ask(_selectedId);
}

void PanelSelectInfoMain::OnShortcutInfoRes(const Shared<ShortcutInfoRes::Data>& reply)
{
    if (reply->targetId != _selectedId) return;
    _shortCutInfoData = reply;
    UpdateSingleUI();
}

// A base also shows where its new units gather.
void PanelSelectInfoMain::OnMapObjInfo(const MapObjId& id, const Shared<LCMapObjInfoRes::Data>& info)
{
    if (!GetSelected() || id != _selectedId) return;
    Selector::Instance()->SetRallyPointPosition(info->rallyPointPosition);
    Selector::Instance()->RefreshRallyPoint(info->rallyPointPosition, true);
}

// The one object that is selected, when it is the one that was asked about.
const PickInfo* PanelSelectInfoMain::GetSelected() const
{
    const auto& selections = Selector::Instance()->Selections();
    return selections.size() == 1 && selections.front()._id == _selectedId ? &selections.front() : nullptr;
}

void PanelSelectInfoMain::UpdateSingleUI()
{
    const PickInfo* selected = GetSelected();
    if (!selected || !_shortCutInfoData) return;
    const CombatWeaponInfo* weapon = ResourceLoader::GetConfig<TCombatWeaponInfo>().Get(selected->_weaponType);
    if (!weapon) return;
    if (ActorKind::IsBuildingTp(selected->_armyType))
        DrawBuilding(*selected, *weapon);
    else if (ActorKind::IsTroopTp(selected->_armyType))
        DrawTroop(*selected, *weapon);
    if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(_selectedId)) DrawState(*actor);
}

void PanelSelectInfoMain::ShowIcon(const Ref<ui::Loader>& loader, std::string name)
{
    if (name.starts_with("npc_")) name.erase(0, 4);
    loader->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, name));
}

std::string PanelSelectInfoMain::OwnerText(DiplomacyType relation) const
{
    std::string text =
        fmt::format("{}: {}", Localization::Get("SITUATION_GUISHU"), Trim(_shortCutInfoData->roleName()));
    if (const std::string gang = _shortCutInfoData->gangName(); !gang.empty()) text += fmt::format(" ({})", Trim(gang));
    if (relation == DiplomacyType::Surrender) text += fmt::format("({})", Localization::Get("Surrender"));
    return text;
}

// Hit points change many times a second in a fight: a few times are enough to read them.
Routine PanelSelectInfoMain::FollowActor()
{
    for (;;) {
        const Ref<Actor> actor = GetSelected() ? ActorManager::Instance()->TryGetActor(_selectedId) : nullptr;
        if (actor && _shortCutInfoData) DrawState(*actor);
        co_await Frames(5);
    }
}

void PanelSelectInfoMain::DrawState(const Actor& actor)
{
    const auto& state = actor.Attr().objAttr;
    const std::string level = std::to_string(actor.InstLevel()),
                      points = fmt::format("{}/{}", state.curHp, state.maxHp);
    const bool isBuilding = actor.IsBuilding();
    (isBuilding ? BuildLevelText : TroopLevel)->SetText(isBuilding ? "Lv." + level : level);
    (isBuilding ? BuildHPText : TroopHPText)->SetText(points);
    const Ref<ui::ProgressBar>& bar = isBuilding ? BuildHPBar : TroopHPBar;
    bar->SetMax(state.maxHp);
    bar->SetValue(state.curHp);
    if (isBuilding) return;
    const std::string way = Utility::SecondsToTimeLeftMinuteString(TravelTime::Of(actor));
    TroopSpeed->SetText(way.empty() ? "--" : way);
}

void PanelSelectInfoMain::UpdateMultiUI()
{
    ToogleTheSingleRoot(Several);
    SkeinTools::SetGListData<PanelMultipleChoiceItem>(
        MultipleChoseList, PickInfoGroup::Of(Selector::Instance()->Selections()),
        [](auto& item, const PickInfoGroup& group, int32_t) { item.SetData(group); });
}
