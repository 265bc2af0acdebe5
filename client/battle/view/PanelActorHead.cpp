/*
 * Fills the panel over a map object with its name, its icons and a progress bar. UpdateView sets
 * the name and the icons and starts a routine, which works out the progress anew each second, from
 * the last message and the time since, until nothing is left to count. A tap on the free button
 * first asks the server for the price, or opens a box in the teaching battle; both ways end in
 * Finish, which sends the request.
 */
#include "client/battle/view/PanelActorHead.h"

#include "client/battle/objects/Actor.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/army.h"
#include "config/tables/skill.h"
#include "engine/Clock.h"

#include <algorithm>
#include <cmath>
#include <limits>

PANEL(PanelActorHead, nodes(ArmyName, SprtroopLevel, ProcessBarTitle, BuffList, ProcessBar), clicks(OnFreeButtonClick),
      controllers(diplomacyType, showName, showProcress, showStopBuilding, state, freeBTN_show));

static constexpr double ForFree = 60; // seconds that the server gives away
static constexpr int32_t FollowBuff = 11;

void PanelActorHead::OnFirstOpen()
{
    Owner().Add<SceneUIScaleAndRotation>();
    // In front of the icons that stand over its neighbours. A tap goes through to them.
    Owner().Get<ui::Host>()->SetOrder(std::numeric_limits<int>::max());
}

void PanelActorHead::OnClose()
{
    // The routine reads the actor without a check, so it has to end before the actor is let go.
    StopRoutines();
    _actor = nullptr;
}

// Beyond its object, which is drawn larger from farther away. An alliance's city is tall.
std::vector<Vector3> PanelActorHead::PlacesOver(const Actor& actor)
{
    const float over = actor.ArmyType() == ArmyType::GangCityArea ? 27 : 10;
    return {{0, over, 8}, {0, over, 14}};
}

void PanelActorHead::SetData(Actor& actor)
{
    _actor = &actor;
    Owner().Get<SceneUIScaleAndRotation>()->SetData(2, PlacesOver(actor), 1);
    SkeinPanel::SetData();
}

// The icons are on top of it all.
float PanelActorHead::GetHeight() const
{
    // Counts from the middle of the panel up to the top of the list. With a panel 200 high and the
    // list at 30, the icons reach 100 - 30 = 70. Without icons the list's own height comes off: at
    // a height of 20, 50 are left.
    return Panel->GetHeight() / 2 - BuffList->GetY() - (_icons.empty() ? BuffList->GetHeight() : 0);
}

void PanelActorHead::Turn(const char* controller, int32_t page)
{
    SetPage(controller, page);
}

void PanelActorHead::UpdateView()
{
    // Ends the old routine first, so that two never drive the bar together and none goes on
    // without an actor.
    _timeProcess.Stop();
    if (!_actor) return;
    Turn("diplomacyType", int(_actor->GetDiplomacy()));
    Turn("showStopBuilding", _actor->IsFacilitiyBuilding() && _actor->Attr().objAttr.facilityAvailable != 0);
    ShowName();
    ShowIcons();
    _timeProcess = StartRoutine(UpdateProcess());
}

// --- Name and icons

void PanelActorHead::ShowName()
{
    const auto selector = Selector::Instance();
    const bool alone = selector && selector->Selections().size() == 1 && _actor->IsSelected();
    // A building in ruins hides its name even when it alone is selected; the texts below are
    // filled all the same.
    Turn("showName", alone && !(_actor->IsBuilding() && _actor->HasState(MapObjState::RUIN)));
    if (!alone) return;
    const std::string name = _actor->InstName(), player = _actor->PlayerName(), gang = _actor->GangName();
    // The alliance is left out where it would repeat a name that is there already. Player Ann in
    // the alliance Wolves gives "Ann (Wolves)", but on an object that is itself called Wolves only
    // Ann is named.
    const bool isSaid = gang.empty() || gang == name || gang == player;
    const std::string owner = player + (isSaid ? "" : " (" + gang + ")");
    // The owner has the first line, if there is one. An object without a name of its own is called
    // by its type.
    std::string text =
        owner + (owner.empty() ? "" : "\n") + (name.empty() ? _actor->GetArmyTypeString(_actor->WeaponType()) : name);
    std::ranges::replace(text, '\r', ' ');
    ArmyName->SetText(text);
    SprtroopLevel->SetText(std::to_string(_actor->InstLevel()));
    SprtroopLevel->SetVisible(_actor->IsTroop());
}

std::vector<const Buff*> PanelActorHead::GetTerrainBuffId(const Actor& actor)
{
    std::vector<const Buff*> buffs;
    if (GameUtils::Switch("closeTerrainBuff", false)) return buffs;
    for (const int32_t id : actor.Attr().terrainBuffs) {
        // An id that the table doesn't know is skipped.
        const Buff* buff = Config<TBuff>().buffMap.Get(id);
        // Who is followed does not know it.
        if (buff && (id != FollowBuff || actor.IsShareView())) buffs.push_back(buff);
    }
    return buffs;
}

static std::vector<std::string> IconsOf(const Actor& actor)
{
    std::vector<std::string> icons;
    if (actor.HasState(MapObjState::Repairing)) icons.push_back("repair");
    // Anything but a troop can show the repair icon at most.
    if (!actor.IsTroop()) return icons;
    if (const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(actor.ArmyType())) {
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
    const std::vector<std::string> icons = IconsOf(*_actor);
    // The same icons in the same order keep their items, so a repeated update doesn't rebuild the
    // list. GetHeight also relies on _icons being what is shown.
    if (icons == _icons) return;
    _icons = icons;
    BuffList->ReturnItems();
    for (const std::string& icon : icons)
        BuffList->AddItem()->SetIcon(SkeinManager::GetLocalUrl(SkeinManager::Icons, icon));
}

// --- What it is busy with

namespace {

// Pages of the controller "state", by what the object does.
constexpr std::pair<int32_t, int32_t> Pages[] = {
    {MapObjState::Buiding, 0},       {MapObjState::BuildingArmy, 1},      {MapObjState::Destroying, 2},
    {MapObjState::Garrisoning, 4},   {MapObjState::Leveluping, 6},        {MapObjState::Loading, 7},
    {MapObjState::Occupying, 8},     {MapObjState::Pacifying, 9},         {MapObjState::Repairing, 10},
    {MapObjState::Supplying, 11},    {MapObjState::RebuildingToCity, 12}, {MapObjState::RebuildingToDistrict, 12},
    {MapObjState::Transporting, 13}, {MapObjState::UnLoading, 14},
};
constexpr int32_t SimpleDestroying = 3, LevelStopped = 5, Rebuilding = 15, BuildStopped = 16, Busy = 17, Spawning = 21;

int32_t PageOf(int32_t state, const Actor& actor)
{
    const bool isSimple = actor.IsFacilitiyBuilding() || actor.IsTroop();
    // A troop may be in several of these states at once, and the last one in the list that it has
    // wins: one that is both repairing and levelling up shows as levelling up. Without any of them
    // the state of the process stays.
    if (actor.IsTroop())
        for (const int32_t shown :
             {MapObjState::Destroying, MapObjState::Repairing, MapObjState::Leveluping, MapObjState::Buiding})
            if (actor.HasState(shown)) state = shown;
    // Has to come before the facilities' line below, which would give them page 0 for destroying
    // too.
    if (state == MapObjState::Destroying && isSimple) return SimpleDestroying;
    if (state == MapObjState::Pacifying && actor.IsSubBuilding()) return Rebuilding;
    if (actor.IsFacilitiyBuilding()) return 0;
    const auto* page = std::ranges::find(Pages, state, &std::pair<int32_t, int32_t>::first);
    if (page != std::end(Pages)) return page->second;
    // Each kind of troop has orders of its own that take a while.
    return actor.IsTroop() ? Busy : 0;
}

// Tells whether the player may end this process early: on his own objects, never on a facility. It
// is given the state of the process itself, not the one that PageOf may put in its place for a
// troop.
bool MayFinish(int32_t state, const Actor& actor)
{
    if (!actor.IsMy() || actor.IsFacilitiyBuilding()) return false;
    if (state == MapObjState::Destroying) return !actor.IsCenterBuilding();
    constexpr int32_t others[] = {MapObjState::Buiding, MapObjState::Repairing, MapObjState::Leveluping,
                                  MapObjState::RebuildingToCity, MapObjState::Pacifying};
    return std::ranges::count(others, state) > 0;
}

}

// It has gone on since the server told.
PanelActorHead::Process PanelActorHead::GetProcess() const
{
    const MapObjAttr& attr = _actor->Attr().objAttr;
    // In seconds. The message holds the progress as it was at the last sync, so what has passed
    // since is added here.
    const double passed = Clock::Now() - _actor->LastSyncTime();
    // These two times come in milliseconds. A start of 2000 and a length of 10000, read 3 seconds
    // after the sync, give 5 of 10. The factor stays 1 and the free button stays off.
    if (_actor->IsSpawn()) return {Spawning, passed + double(attr.extStartTime) / 1000, double(attr.extTime) / 1000};
    // The total of 0 makes ShowProcess hide the bar and ends the routine.
    if (attr.curState.processes.empty()) return {};
    // Of several processes only the first is shown.
    const auto& [state, told] = *attr.curState.processes.begin();
    Process process{PageOf(state, *_actor), double(told->curTime), double(told->totalTime), told->timeFactor,
                    MayFinish(state, *_actor)};
    // In this state the work stands still: with a factor of 0 the time passed adds nothing, and
    // the routine ends after showing it once.
    if (_actor->HasState(MapObjState::STATE_RESERVE1)) {
        process.factor = 0;
        if (_actor->HasState(MapObjState::Leveluping)) process.page = LevelStopped;
        if (_actor->HasState(MapObjState::Buiding)) process.page = BuildStopped;
    }
    // Told 40 of 100 at a factor of 2, it stands at 50 after 5 seconds.
    process.current += passed * process.factor;
    return process;
}

void PanelActorHead::ShowProcess(const Process& process)
{
    const double rest = process.total - process.current;
    // While it runs, what is left counts; while it is stopped, the whole length does. At 250 of
    // 300 the 50 left are below 60, so it is free, but stopped at the same point it is not, since
    // 300 is compared.
    const bool isFree = process.canFinish && process.total > 0 && (process.factor > 0 ? rest : process.total) < ForFree;
    Turn("showProcress", process.total > 0);
    Turn("freeBTN_show", isFree);
    if (process.total <= 0) return;
    Turn("state", process.page);
    // The factor turns what is left into seconds: 50 at a factor of 2 take 25. A stopped process
    // has no time to tell.
    const double left = process.factor > 0 ? std::nearbyint(rest / process.factor) : 0;
    ProcessBar->SetMax(process.total);
    // With less than a second to go, or when it is overdue, the bar is already full. A stopped one
    // stays where it is.
    ProcessBar->SetValue(process.factor > 0 && left < 1 ? process.total : process.current);
    std::string text = process.factor > 0 ? Utility::SecondsToTimeLeftString(left) : "";
    if (isFree && rest > 0) text += Localization::Get("FreeTile");
    ProcessBarTitle->SetText(text);
}

Routine PanelActorHead::UpdateProcess()
{
    for (;;) {
        const Process process = GetProcess();
        // Shown before the checks below, so that an empty or stopped process reaches the panel
        // once as well.
        ShowProcess(process);
        if (process.total <= 0 || process.factor <= 0) co_return;
        // The end of the spawning is found from the time alone, without a further message.
        if (_actor->IsSpawn() && process.current >= process.total) {
            _actor->SetIsSpawn(false);
            PlaceEffect("Effect", "ChengShi_shengji", _actor->TransformPos());
            co_return;
        }
        // Each turn reads the clock again, so a late one doesn't add up to an error.
        co_await Seconds(1);
    }
}

// --- Finishing it at once

void PanelActorHead::OnFreeButtonClick(ui::Event&)
{
    if (!_actor) return;
    // The object becomes the whole selection.
    if (const auto selector = Selector::Instance()) selector->SetMultiSelections({PickInfo::Of(*_actor)});
    if (Session::IsTeachBattle) {
        // The box can outlast the panel, so its answer goes through a reference that is checked
        // first.
        const Ref<PanelActorHead> self = this;
        UIManager::Instance()->ShowCrystalCostBox(Localization::Get("PROGRESS_FINISH_BUILD_QUICK"), 0, [self] {
            if (self) self->Finish();
        });
        return;
    }
    Ask<QuickProgressDiamondReq, QuickProgressDiamondRes>(
        this, {.id = _actor->Id(), .qucickFunction = {Actor::QuickFunctionOf(_actor->StateValue())}},
        [this](const auto& price) {
            // What has a price is offered elsewhere.
            const bool isFree = price.retCode == 0 && price.diamond == 0;
            // The answer comes later, when the panel may stand over another object or none; the id
            // ties it to the one that was asked about.
            if (isFree && _actor && price.id == _actor->Id()) Finish();
        });
}

void PanelActorHead::Finish()
{
    // Time may have passed since the tap, so the actor is checked again, and the function goes by
    // the state that it has now.
    if (!_actor) return;
    SocketWorker::Instance()->SendProtocol<QuickProgressReq>(
        {.id = _actor->Id(), .qucickFunction = {Actor::QuickFunctionOf(_actor->StateValue())}});
}
