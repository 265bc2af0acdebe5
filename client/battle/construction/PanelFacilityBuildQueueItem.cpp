/*
 * Draws one order of an engineers' queue and lets the player move it to the top, delete it or look
 * at its place. The queue window fills each row through SetData, and UpdateView shows what the row
 * was given. Moving and deleting both go through Offer, which asks first, reports the choice and
 * then calls EngineersQueue.
 */
#include "client/battle/construction/PanelFacilityBuildQueueItem.h"

#include "client/battle/construction/PanelFacilityBuildQueueMain.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/MonitorTexts.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/kinds.h"

PANEL(PanelFacilityBuildQueueItem, nodes(GFacilityNameText, GOrderText, GLevelText, GIconLoader, GHpBar),
      clicks(OnChangeToTopClick, OnDelClick, OnLookAtPosClick), controllers(cmd_state, isBuild, topPriorityBTN_gray));

using QueueTexts = TDFacilityBuildQueueString;

// Pages of the kind of work.
enum Work { Other, Build, Upgrade, Repair };

// The result is the page of cmd_state and also the index into the commands in Report, so the order
// of Work must stay in step with both.
static Work WorkOf(int32_t type)
{
    switch (type) {
    case FacilityWorkType::Create:
    case FacilityWorkType::ContinueCreate:
        return Build;
    case FacilityWorkType::Upgrade:
    case FacilityWorkType::ContinueUpgrad:
        return Upgrade;
    case FacilityWorkType::Repair:
        return Repair;
    default:
        return Other;
    }
}

void PanelFacilityBuildQueueItem::SetData(Ref<PanelFacilityBuildQueueMain> window, int32_t place,
                                          const Shared<FacilityBuildQueueInfo>& work)
{
    _csMain = window;
    _index = place;
    _buildQueueInfo = work;
    SkeinPanel::SetData();
}

// The server may leave it out for what stands on the map.
int32_t PanelFacilityBuildQueueItem::WeaponType() const
{
    // The type from the order counts only if the config has a row for it; otherwise the actor on
    // the map is asked. The result is 0 when there is neither.
    const int32_t told = _buildQueueInfo->targetInfo.weapType;
    if (Config<TCombatWeaponInfo>().Get(told)) return told;
    const Ref<Actor> facility = ActorManager::Instance()->TryGetActor(_buildQueueInfo->facilityId);
    return facility ? facility->WeaponType() : 0;
}

void PanelFacilityBuildQueueItem::UpdateView()
{
    const FacilityBuildQueueTargetInfo& target = _buildQueueInfo->targetInfo;
    const Work work = WorkOf(_buildQueueInfo->type);
    const auto* weapon = Config<TCombatWeaponInfo>().Get(WeaponType());
    ShowIcon(GIconLoader, weapon ? weapon->artPrefix() : "");
    GFacilityNameText->SetText(target.name());
    GOrderText->SetText(std::to_string(_index));
    GLevelText->Fill({target.level});
    GHpBar->SetMax(target.maxHp);
    GHpBar->SetValue(target.currHp);
    SetPage("cmd_state", work);
    // A repair with 40 HP left gives page 1; a build order, or a target with less than 1 HP, gives
    // page 0.
    SetPage("isBuild", target.currHp >= 1 && work != Build);
    SetPage("topPriorityBTN_gray", _index == 1);
}

static void Report(PanelFacilityBuildQueueMain& window, const FacilityBuildQueueInfo& work, int32_t facility,
                   const char* button)
{
    constexpr const char* commands[] = {"", QueueTexts::facilityCmdBuild, QueueTexts::facilityCmdUpgrade,
                                        QueueTexts::facilityCmdRepair};
    window.TDSetFacilityBuildQueue(button, commands[WorkOf(work.type)], facility, work.targetInfo.level);
}

void PanelFacilityBuildQueueItem::Offer(const char* question, Change change, const char* button)
{
    // The lambda holds copies and reads nothing from the row, which SetData may have filled again
    // by the time of the answer. The weapon type is worked out now as well, since the actor may be
    // gone from the map by then.
    Confirm(
        _csMain.Get(), {}, Localization::Get(question),
        [=, window = _csMain, work = _buildQueueInfo, facility = WeaponType()] {
            // Reported before the change, because the report includes the length of the queue.
            Report(*window, *work, facility, button);
            std::invoke(change, *EngineersQueue::Instance(), EngineersQueue::WindowTask, window->Army(), work->idx);
        },
        OkOrNo);
}

void PanelFacilityBuildQueueItem::OnChangeToTopClick(ui::Event&)
{
    Offer("BUILDQUUE_PROMTP_TOPQUEUE", &EngineersQueue::MoveToTop, QueueTexts::topPriority);
}

void PanelFacilityBuildQueueItem::OnDelClick(ui::Event&)
{
    Offer("BUILDQUUE_PROMTP_DELQUEUE", &EngineersQueue::Delete, QueueTexts::removeCommand);
}

void PanelFacilityBuildQueueItem::OnLookAtPosClick(ui::Event&)
{
    // Reported first, because LookAt closes the window.
    Report(*_csMain, *_buildQueueInfo, WeaponType(), QueueTexts::viewFacility);
    _csMain->LookAt(_buildQueueInfo->pos);
}
