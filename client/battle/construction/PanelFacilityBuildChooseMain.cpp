/*
 * Lets the player choose which engineers build, repair or upgrade a facility, on top of the
 * picking that EngineersPicker does. SetData stores the target and the kind of work, Start shows
 * the page for it, and SendProtocol asks for the engineers' queues. The reply sets the flag behind
 * HasAll and tries to draw. Filtering, sorting, rows and tips read the queues from the shared
 * EngineersQueue, and no copy is kept here. The click handlers act on the chosen army and then
 * close the window.
 */
#include "client/battle/construction/PanelFacilityBuildChooseMain.h"

#include "client/battle/construction/EngineersQueue.h"
#include "client/battle/construction/PanelBuildingUpgradeMain.h"
#include "client/battle/construction/PanelFacilityBuildChooseItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/battle/select/Selector.h"
#include "client/battle/troops/PanelSelectTroopList.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/session/reports/MonitorTexts.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/kinds.h"

#include <algorithm>

PANEL(PanelFacilityBuildChooseMain, nodes(GItemList, GTimeTipsText, GSortTipsText, GIsTopBtn),
      clicks(OnOperateClick, OnTopPriorityClick, OnCancelClick, OnCloseClick),
      controllers(State, Queue_state, topBTN_grayed));

using enum FacilityBuildChooseType;
using ChooseTexts = TDFacilityBuildChooseString;

// New and continued work stay apart, so a queued order matches this window only when it is of
// exactly the same kind.
static FacilityBuildChooseType FacilityWorkTypeToChooseType(int32_t work)
{
    switch (work) {
    case FacilityWorkType::Create:
        return e_construct;
    case FacilityWorkType::ContinueCreate:
        return e_continueConstruct;
    case FacilityWorkType::Repair:
        return e_repair;
    case FacilityWorkType::Upgrade:
        return e_upgrade;
    case FacilityWorkType::ContinueUpgrad:
        return e_continueUpgrade;
    default:
        return e_none;
    }
}

void PanelFacilityBuildChooseMain::SetData(const PickInfo& facility, FacilityBuildChooseType type)
{
    // Without a plan both fields keep their values; _idx starts at -1, which makes
    // GetIndexInBuildQueue look for the facility's id instead.
    if (facility._plan) {
        _planner = facility._plan->_armyId;
        _idx = facility._plan->_idx;
    }
    EngineersPicker::SetData(facility, type);
}

void PanelFacilityBuildChooseMain::Start()
{
    constexpr const char* pages[] = {"continueConstruct", "construct",       "continueConstruct",
                                     "upgrade",           "continueUpgrade", "repair"}; // by the work
    SetPage("State", pages[static_cast<int>(Type())]);
    Listen<LogicFacilityBuildQueueRep>(&PanelFacilityBuildChooseMain::OnLogicFacilityBuildQueueRep);
    EngineersPicker::Start();
}

void PanelFacilityBuildChooseMain::SendProtocol()
{
    EngineersPicker::SendProtocol();
    AskToShow<LogicFacilityBuildQueueReq, LogicFacilityBuildQueueRep>(
        this, {.taskId = EngineersQueue::ChooseTask, .needPathPreviewInfo = false});
}

void PanelFacilityBuildChooseMain::OnLogicFacilityBuildQueueRep(const LogicFacilityBuildQueueRep::Data& reply)
{
    // The queue window uses the same message type for its own task, so the task id tells the
    // replies apart. A failed reply leaves _hasQueues as it is.
    if (reply.taskId != EngineersQueue::ChooseTask || reply.retCode != 0) return;
    _hasQueues = true;
    TryDraw();
}

// --- The queues

PanelFacilityBuildChooseMain::Queue PanelFacilityBuildChooseMain::QueueOf(const GroupArmy& army)
{
    const FacilityBuildQueue* known = EngineersQueue::Instance()->Of(army.id);
    return known ? known->queueItem : Queue();
}

int32_t PanelFacilityBuildChooseMain::GetIndexInBuildQueue(const GroupArmy& army) const
{
    const Queue queue = QueueOf(army);
    // Finds the army's first order for this facility and this work. With entries of idx 4, 7 and 9
    // and an _idx of 7, the second one matches if its type fits too, so the result is 2.
    const auto found = std::ranges::find_if(queue, [this](const auto& entry) {
        const bool isHere = _idx >= 0 ? entry->idx == _idx : entry->facilityId == Target()._id;
        return isHere && FacilityWorkTypeToChooseType(entry->type) == Type();
    });
    return found == queue.end() ? 0 : static_cast<int32_t>(found - queue.begin()) + 1;
}

// --- The list

// A planned facility is built by those who have planned it.
bool PanelFacilityBuildChooseMain::CanGo(const GroupArmy& army, const CombatWeaponInfo& weapon) const
{
    // The queue must be known, because QueueOf would otherwise return an empty one and Sort would
    // rank the army as free.
    return EngineersPicker::CanGo(army, weapon) && EngineersQueue::Instance()->Of(army.id) &&
           (Type() != e_construct || army.id == _planner);
}

// Those who have the work already, those who are free, the others, and those who can't take more.
void PanelFacilityBuildChooseMain::Sort(std::vector<Army>& armies) const
{
    EngineersPicker::Sort(armies);
    // The sort is stable, so armies of equal rank keep the order that the base class gave them.
    // With a limit of 3 and no order for this work, queues of 0, 1 and 3 entries rank 1, 2 and 3.
    std::ranges::stable_sort(armies, {}, [this, limit = EngineersQueue::Limit()](const Army& army) {
        if (GetIndexInBuildQueue(*army) > 0) return 0;
        const auto count = static_cast<int32_t>(QueueOf(*army).size());
        return count == 0 ? 1 : count == limit ? 3 : 2;
    });
}

Ref<ArmyPickerItem> PanelFacilityBuildChooseMain::AddRow(const Army& army)
{
    const auto row = SkeinManager::GListAddItemFromPool<PanelFacilityBuildChooseItem>(GItemList);
    const Queue queue = QueueOf(*army);
    const int32_t place = GetIndexInBuildQueue(*army);
    // The place counts from 1, so the entry is at place - 1. Its type is read only when there is a
    // place; 0 is passed when there is no order.
    row->SetQueue(queue.size(), place, place > 0 ? queue[place - 1]->type : 0);
    return row;
}

void PanelFacilityBuildChooseMain::RefreshTips()
{
    const int32_t place = GetIndexInBuildQueue(*Chosen());
    SetPage("Queue_state", place > 0);
    // Grayed at 0, when there is no order to move, and at 1, when it is first already.
    SetPage("topBTN_grayed", place <= 1);
    GTimeTipsText->Fill({GetCommondTime()});
    GSortTipsText->Fill({place});
}

// --- The orders

void PanelFacilityBuildChooseMain::SelectArmy() const
{
    if (const auto pick = PanelSelectTroopList::PickOf(*Chosen())) Selector::Instance()->TurnTo(*pick);
}

void PanelFacilityBuildChooseMain::OnOperateClick(ui::Event&)
{
    if (!Chosen()) return;
    const bool isTop = GIsTopBtn->IsSelected();
    if (Type() != e_construct)
        Report(IsUpgrade()          ? ChooseTexts::facilityUpgrade
               : Type() == e_repair ? ChooseTexts::facilityRepaire
                                    : ChooseTexts::facilityBuild,
               isTop);
    // An upgrade is not sent from here: the next window gets the facility, the army and the choice
    // of going first. The other works are sent at once.
    if (Type() == e_upgrade) {
        UIManager::Instance()->AddPopupPanel<PanelBuildingUpgradeMain>()->Init(Target(), Chosen(), isTop);
    } else {
        SendCommond(isTop);
        SelectArmy();
    }
    Close();
}

void PanelFacilityBuildChooseMain::OnTopPriorityClick(ui::Event&)
{
    const int32_t place = Chosen() ? GetIndexInBuildQueue(*Chosen()) : 0;
    if (place == 0) return;
    EngineersQueue::Instance()->MoveToTop(EngineersQueue::ChooseTask, Chosen()->id, QueueOf(*Chosen())[place - 1]->idx);
    SelectArmy();
    Report(ChooseTexts::topPriority, false);
    Close();
}

void PanelFacilityBuildChooseMain::OnCancelClick(ui::Event&)
{
    const int32_t place = Chosen() ? GetIndexInBuildQueue(*Chosen()) : 0;
    if (place == 0) return;
    // Army and key are taken when the question is put, so the confirmed deletion names the order
    // that was tapped even if the queue has changed meanwhile.
    Confirm(
        this, {}, Localization::Get("BUILDQUUE_PROMTP_DELQUEUE"),
        [this, army = Chosen()->id, idx = QueueOf(*Chosen())[place - 1]->idx] {
            EngineersQueue::Instance()->Delete(EngineersQueue::ChooseTask, army, idx);
            SelectArmy();
            Report(ChooseTexts::cancel, false);
            Close();
        },
        OkOrNo);
}

void PanelFacilityBuildChooseMain::Report(const char* button, bool isTop) const
{
    const Ref<Actor> facility = ActorManager::Instance()->TryGetActor(Target()._id);
    // The level comes from the actor, so nothing is reported for a facility that has none on the
    // map.
    if (!facility) return;
    const char* command = IsUpgrade()          ? ChooseTexts::facilityCmdUpgrade
                          : Type() == e_repair ? ChooseTexts::facilityCmdRepair
                                               : ChooseTexts::facilityCmdBuild;
    const GroupArmy& army = *Chosen();
    Monitor::SetFacilityChoose(Target()._weaponType, facility->InstLevel(), command, button, isTop, army.weapType,
                               army.level, static_cast<int32_t>(QueueOf(army).size()),
                               UIManager::LogicPosToUIPos(DistanceTo(army)));
}
