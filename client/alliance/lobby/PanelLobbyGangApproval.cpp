#include "client/alliance/lobby/PanelLobbyGangApproval.h"

#include "client/alliance/lobby/PanelLobbyGangApprovalItem.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelLobbyGangApproval, nodes(ItemList), clicks(), controllers(Tips));

void PanelLobbyGangApproval::Start()
{
    SetStart();
    OnLobbyGangApprovalInfoReq();
}

void PanelLobbyGangApproval::OnLobbyGangApprovalInfoReq()
{
    Ask<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>(this, {},
                                                            &PanelLobbyGangApproval::OnLobbyGangApprovalInfoRep);
}

void PanelLobbyGangApproval::OnLobbyGangApprovalInfoRep(const LobbyGangApprovalInfoRep::Data& reply)
{
    _gangApprovalData = Share(reply);
    SetData();
    if (HasRed()) return;
    if (uint8_t* reminder = GameLobbyManager::RemindMap.Get(static_cast<int32_t>(RemindType::NewGangMemberApply)))
        *reminder = false;
    if (const auto lobby = GameLobbyManager::Instance()) lobby->OnRemindMapChange.Raise(GameLobbyManager::RemindMap);
}

void PanelLobbyGangApproval::UpdateView()
{
    SetPage("Tips", HasRed());
    SkeinTools::SetGListData<PanelLobbyGangApprovalItem>(
        ItemList, _gangApprovalData->memberApplys, [this](auto& item, const auto& apply, int32_t) {
            item.SetData(apply, [this](int64_t id, bool isAgree) { SendApprovalProtocol(isAgree, id); });
        });
}

void PanelLobbyGangApproval::SendApprovalProtocol(bool isAgree, int64_t id)
{
    const auto& own = *Session::RoleData;
    Monitor::ApproveGangApply(own.gangId, own.gangName(), id, isAgree, "PanelLobbyGangApprovalItem");
    const auto decided = [this, isAgree](const auto&) {
        if (isAgree) OnChanged.Raise();
        OnLobbyGangApprovalInfoReq();
    };
    Ask<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>(this, {.isAccept = isAgree, .targetId = id}, decided,
                                                          [this] { OnLobbyGangApprovalInfoReq(); });
    Monitor::ExamineMember(isAgree);
}
