#include "client/battle/view/PanelActorHead.h"

#include "client/battle/objects/Actor.h"
#include "client/battle/select/DiplomacyManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/core/GameSwitches.h"
#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/Utility.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/army.h"
#include "config/tables/skill.h"
#include "engine/Clock.h"

#include <fmt/format.h>

PANEL(PanelActorHead, nodes(ArmyName, SprtroopLevel, ProcessBarTitle, BuffList, ProcessBar),
      controllers(diplomacyType, showName, showProcress));

void PanelActorHead::OnFirstOpen()
{
    Owner().Add<SceneUIScaleAndRotation>();
}

void PanelActorHead::OnClose()
{
    StopRoutines();
    _actor = nullptr;
}

void PanelActorHead::SetData(Actor& actor)
{
    _actor = &actor;
    // Beyond its object, which is drawn larger from farther away.
    const float over = actor.isGod() ? 40 : 10;
    Owner().Get<SceneUIScaleAndRotation>()->SetData(2, {{0, over, 8}, {0, over, 14}}, 1);
    SkeinPanel::SetData();
}

void PanelActorHead::UpdateView()
{
    if (!_actor) return;
    Panel->GetController("diplomacyType")->SetSelectedIndex(int(_actor->GetDiplomacy()));
    ShowName();
    ShowIcons();
    _timeProcess.Stop();
    _timeProcess = StartRoutine(UpdateProcess());
}

void PanelActorHead::ShowName()
{
    const auto selector = Selector::Instance();
    const bool alone = selector && selector->Selections().size() == 1 && _actor->IsSelected();
    Panel->GetController("showName")
        ->SetSelectedIndex(alone && !(_actor->IsBuilding() && _actor->HasState(MapObjState::RUIN)));
    if (!alone) return;
    const std::string name = _actor->InstName(), gang = _actor->GangName();
    const std::string owner = _actor->PlayerName() + (gang.empty() || gang == name ? "" : "(" + gang + ")");
    ArmyName->SetText(owner + (owner.empty() ? "" : "\n") +
                      (name.empty() ? _actor->GetArmyTypeString(_actor->WeaponType()) : name));
    SprtroopLevel->SetText(std::to_string(_actor->InstLevel()));
    SprtroopLevel->SetVisible(_actor->IsTroop());
}

std::vector<const Buff*> PanelActorHead::GetTerrainBuffId(const Actor& actor)
{
    constexpr int32_t Followed = 11; // its enemies don't learn of it
    const DiplomacyType relation = actor.GetDiplomacy();
    const bool isOurs = relation == DiplomacyType::Owner || relation == DiplomacyType::Friend;
    std::vector<const Buff*> buffs;
    if (GameUtils::Switch("closeTerrainBuff", false)) return buffs;
    for (const int32_t id : actor.Attr().terrainBuffs)
        if (const Buff* buff = ResourceLoader::GetConfig<TBuff>().buffMap.Get(id); buff && (isOurs || id != Followed))
            buffs.push_back(buff);
    return buffs;
}

static std::vector<std::string> IconsOf(const Actor& actor)
{
    std::vector<std::string> icons;
    if (actor.HasState(MapObjState::Repairing)) icons.push_back("repair");
    if (!actor.IsTroop()) return icons;
    if (const auto* type = ResourceLoader::GetConfig<TCombatArmyType>().armyTypeMap.Get(actor.ArmyType())) {
        if (actor.HasState(MapObjState::SpecialBehavior1)) icons.push_back(type->iconState1());
        if (actor.HasState(MapObjState::SpecialBehavior2)) icons.push_back(type->iconState2());
    }
    for (const int32_t lack : actor.Attr().objAttr.buffs) {
        if (lack == BuffState::CanNotAttack) icons.push_back("gBullet_less");
        if (lack == BuffState::CanNotMove) icons.push_back("gFuel_less");
        if (lack == BuffState::FoodShortage) icons.push_back("gFood_less");
    }
    for (const Buff* buff : PanelActorHead::GetTerrainBuffId(actor))
        icons.push_back(buff->icon());
    std::erase(icons, "");
    return icons;
}

void PanelActorHead::ShowIcons()
{
    BuffList->ReturnItems();
    for (const std::string& icon : IconsOf(*_actor))
        BuffList->AddItem()->SetIcon(SkeinManager::GetLocalUrl(SkeinManager::Icons, icon));
}

static const char* ProcessTitle(int32_t state, const Actor& actor)
{
    switch (state) {
    case MapObjState::Buiding:
        return "PROGRESS_TYPE_BUILDING";
    case MapObjState::BuildingArmy:
        return "PROGRESS_TYPE_BUILDINGARMY";
    case MapObjState::Loading:
        return "PROGRESS_TYPE_LOADING";
    case MapObjState::UnLoading:
        return "PROGRESS_TYPE_UNLOADING";
    case MapObjState::Garrisoning:
        return "PROGRESS_TYPE_GARRISONING";
    case MapObjState::Occupying:
        return "PROGRESS_TYPE_OCCUPYING";
    case MapObjState::Repairing:
        return "PROGRESS_TYPE_REPAIRING";
    case MapObjState::Supplying:
        return "PROGRESS_TYPE_SUPPLYING";
    case MapObjState::Transporting:
        return "PROGRESS_TYPE_TRANSPORTING";
    case MapObjState::Leveluping:
        return "PROGRESS_TYPE_LEVELUPING";
    case MapObjState::Destroying:
        return actor.IsFacilitiyBuilding() ? "PROGRESS_TYPE_FACILITY_DESTROYING" : "PROGRESS_TYPE_DESTROYING";
    case MapObjState::RebuildingToCity:
    case MapObjState::RebuildingToDistrict:
        return "PROGRESS_TYPE_TOCITY";
    case MapObjState::Pacifying:
        return actor.IsSubBuilding() ? "PROGRESS_TYPE_REBUILD" : "PROGRESS_TYPE_PACIFY";
    default:
        return "PROGRESS_TYPE_BUILDING";
    }
}

// As it stands now: it has gone on since the server told.
PanelActorHead::Process PanelActorHead::GetProcess() const
{
    const MapObjAttr& attr = _actor->Attr().objAttr;
    const double passed = Clock::Now() - _actor->LastSyncTime();
    if (_actor->IsSpawn())
        return {"PROGRESS_TYPE_SPAWN", passed + double(attr.extStartTime) / 1000, double(attr.extTime) / 1000};
    if (attr.curState.processes.empty()) return {};
    const auto& [state, told] = *attr.curState.processes.begin();
    const bool stopped = _actor->HasState(MapObjState::STATE_RESERVE1);
    const double factor = stopped ? 0 : told->timeFactor;
    return {ProcessTitle(state, *_actor), told->curTime + passed * factor, double(told->totalTime), factor};
}

Routine PanelActorHead::UpdateProcess()
{
    const auto shown = Panel->GetController("showProcress");
    for (;;) {
        const Process process = _actor ? GetProcess() : Process();
        shown->SetSelectedIndex(process.total > 0);
        if (process.total <= 0) co_return;
        ProcessBar->SetMax(process.total);
        ProcessBar->SetValue(process.current);
        const double left = process.factor > 0 ? (process.total - process.current) / process.factor : 0;
        ProcessBarTitle->SetText(Localization::Get(process.title) + "  " + Utility::SecondsToTimeLeftString(left));
        co_await Seconds(1);
    }
}
