#include "client/battle/construction/PanelFacilityBuildQueueMain.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/construction/EngineersQueue.h"
#include "client/battle/construction/PanelFacilityBuildQueueItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/session/reports/MonitorTexts.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"

PANEL(PanelFacilityBuildQueueMain, nodes(GItemList, GCurQueueCountText, GMaxQueueCountText),
      clicks(OnCloseClick, OnClearQueueClick), controllers(queue_show, queueNum_color));

void PanelFacilityBuildQueueMain::SetData(MapObjId engineers)
{
    _army = engineers;
    SkeinPanel::SetData();
}

void PanelFacilityBuildQueueMain::Start()
{
    Listen<LogicFacilityBuildQueueRep>(&PanelFacilityBuildQueueMain::OnLogicFacilityBuildQueueRep);
    SetProtocol();
    SetStart();
}

void PanelFacilityBuildQueueMain::SendProtocol()
{
    SkeinPanel::SendProtocol();
    SocketWorker::Instance()->SendProtocol<LogicFacilityBuildQueueReq>(
        {.taskId = EngineersQueue::WindowTask, .armyId = {_army}, .needPathPreviewInfo = false});
}

// It also answers the changes. A late one may tell of the engineers that the player looked at before.
void PanelFacilityBuildQueueMain::OnLogicFacilityBuildQueueRep(const LogicFacilityBuildQueueRep::Data& reply)
{
    if (reply.taskId != EngineersQueue::WindowTask) return;
    if (reply.retCode == 0) {
        const Shared<FacilityBuildQueue>* queue = reply.buildQueue.Get(_army);
        if (!queue && !reply.buildQueue.empty()) return;
        _queue = queue ? (*queue)->queueItem : decltype(_queue)();
    }
    ErrCodeManager::ShowServerError(reply.retCode);
    UpdateAfterProtocol();
}

void PanelFacilityBuildQueueMain::UpdateView()
{
    const auto count = static_cast<int32_t>(_queue.size());
    const int32_t limit = EngineersQueue::Limit();
    GCurQueueCountText->SetText(std::to_string(count));
    GMaxQueueCountText->SetText(std::to_string(limit));
    SetPage("queue_show", count > 0);
    SetPage("queueNum_color", limit > 0 && count >= limit);
    SkeinTools::SetGListData<PanelFacilityBuildQueueItem>(
        GItemList, _queue, [this](auto& item, auto& work, int32_t index) { item.SetData(this, index + 1, work); });
}

// --- Changes

void PanelFacilityBuildQueueMain::MoveToTop(int32_t idx)
{
    UIManager::Instance()->BeginWaiting();
    SocketWorker::Instance()->SendProtocol<LogicFacilityBuildQueueChangeIndexReq>(
        {.taskId = EngineersQueue::WindowTask, .armyId = _army, .idx = idx, .needPathPreviewInfo = false});
}

void PanelFacilityBuildQueueMain::Delete(int32_t idx)
{
    UIManager::Instance()->BeginWaiting();
    SocketWorker::Instance()->SendProtocol<LogicFacilityBuildQueueDeleteReq>(
        {.taskId = EngineersQueue::WindowTask, .armyId = _army, .idx = idx, .needPathPreviewInfo = false});
}

void PanelFacilityBuildQueueMain::OnClearQueueClick(ui::Event&)
{
    UIManager::Instance()->ShowMessageBox({}, Localization::Get("BUILDQUUE_PROMTP_CLEARQUEUE"),
                                          Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
                                          [self = Ref(this)](int32_t button) {
                                              if (button != 0 || !self) return;
                                              Ask<LogicFacilityBuildQueueClearReq, LogicFacilityBuildQueueClearRep>(
                                                  self.Get(), {.armyId = self->_army}, [self](const auto&) {
                                                      self->_queue.clear();
                                                      self->TryUpdateView();
                                                  });
                                              self->TDSetFacilityBuildQueue(TDFacilityBuildQueueString::clearQueue);
                                          });
}

void PanelFacilityBuildQueueMain::LookAt(const Vector2D& place)
{
    TerrainCamera::Instance()->LookAtLogicPos({place.x, 0, place.y});
    Close();
}

void PanelFacilityBuildQueueMain::TDSetFacilityBuildQueue(const char* button, const std::string& command,
                                                          int32_t facility, int32_t level)
{
    if (const Ref<Actor> army = ActorManager::Instance()->TryGetActor(_army))
        Monitor::SetFacilityBuildQueue(army->WeaponType(), army->InstLevel(), static_cast<int32_t>(_queue.size()),
                                       button, command, facility, level);
}
