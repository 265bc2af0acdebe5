/*
 * Shows the whole queue of one army of engineers and lets the player clear it. The window keeps
 * only the army's id; the queue itself is held by EngineersQueue, which takes the reply to
 * SendProtocol and from which Shown reads. The OnChange of EngineersQueue is bound to
 * UpdateAfterProtocol, and UpdateView then fills the counts and the rows from a single copy of the
 * queue.
 */
#include "client/battle/construction/PanelFacilityBuildQueueMain.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/construction/EngineersQueue.h"
#include "client/battle/construction/PanelFacilityBuildQueueItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/session/reports/MonitorTexts.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelFacilityBuildQueueMain, nodes(GItemList, GCurQueueCountText, GMaxQueueCountText),
      clicks(OnCloseClick, OnClearQueueClick), controllers(queue_show, queueNum_color));

void PanelFacilityBuildQueueMain::SetData(MapObjId engineers)
{
    _army = engineers;
    SkeinPanel::SetData();
}

void PanelFacilityBuildQueueMain::Start()
{
    EngineersQueue::Instance()->OnChange.Add(this, &PanelFacilityBuildQueueMain::UpdateAfterProtocol);
    SetProtocol();
    SetStart();
}

void PanelFacilityBuildQueueMain::SendProtocol()
{
    // The army is captured by value, so the reply is stored under the army that was asked about.
    AskToShow<LogicFacilityBuildQueueReq, LogicFacilityBuildQueueRep>(
        this, {.taskId = EngineersQueue::WindowTask, .armyId = {_army}},
        [army = _army](const auto& reply) { EngineersQueue::Instance()->Take(army, reply); });
}

PanelFacilityBuildQueueMain::Queue PanelFacilityBuildQueueMain::Shown() const
{
    const FacilityBuildQueue* known = EngineersQueue::Instance()->Of(_army);
    return known ? known->queueItem : Queue();
}

void PanelFacilityBuildQueueMain::UpdateView()
{
    const Queue queue = Shown();
    const auto count = static_cast<int32_t>(queue.size());
    const int32_t limit = EngineersQueue::Limit();
    GCurQueueCountText->SetText(std::to_string(count));
    GMaxQueueCountText->SetText(std::to_string(limit));
    SetPage("queue_show", count > 0);
    // A full queue is marked only when there is a limit: 5 of 5 gives page 1, 4 of 5 gives page 0,
    // and so does a limit of 0.
    SetPage("queueNum_color", limit > 0 && count >= limit);
    SkeinTools::SetGListData<PanelFacilityBuildQueueItem>(
        GItemList, queue, [this](auto& item, auto& work, int32_t index) { item.SetData(this, index + 1, work); });
}

void PanelFacilityBuildQueueMain::OnClearQueueClick(ui::Event&)
{
    Confirm(
        this, {}, Localization::Get("BUILDQUUE_PROMTP_CLEARQUEUE"),
        [this] {
            // Reported before clearing, so that the count sent is that of the queue being cleared.
            TDSetFacilityBuildQueue(TDFacilityBuildQueueString::clearQueue);
            EngineersQueue::Instance()->Clear(_army);
        },
        OkOrNo);
}

void PanelFacilityBuildQueueMain::LookAt(const Vector2D& place)
{
    // The y of the flat position becomes the third coordinate, and the second stays 0.
    TerrainCamera::Instance()->LookAtLogicPos({place.x, 0, place.y});
    Close();
}

void PanelFacilityBuildQueueMain::TDSetFacilityBuildQueue(const char* button, const std::string& command,
                                                          int32_t facility, int32_t level)
{
    // Type and level come from the actor, so without one on the map nothing is reported.
    if (const Ref<Actor> army = ActorManager::Instance()->TryGetActor(_army))
        Monitor::SetFacilityBuildQueue(army->WeaponType(), army->InstLevel(), static_cast<int32_t>(Shown().size()),
                                       button, command, facility, level);
}
