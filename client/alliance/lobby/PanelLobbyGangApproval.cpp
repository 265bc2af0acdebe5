/*
 * Lists the applications to the player's alliance and sends the decisions on them. Enabling the
 * panel asks for the list, and the reply is stored and drawn. The rows call back into
 * SendApprovalProtocol, whose answer leads to a new request, so a decided row is not taken out by
 * hand: it goes when the next list lacks it.
 */
#include "client/alliance/lobby/PanelLobbyGangApproval.h"

#include "client/alliance/lobby/PanelLobbyGangApprovalItem.h"
#include "client/core/Session.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelLobbyGangApproval, nodes(ItemList), clicks(), controllers(Tips));

void PanelLobbyGangApproval::OnEnable()
{
    OnLobbyGangApprovalInfoReq();
}

void PanelLobbyGangApproval::OnLobbyGangApprovalInfoReq()
{
    AskToShow<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>(this, {},
                                                                  &PanelLobbyGangApproval::OnLobbyGangApprovalInfoRep);
}

void PanelLobbyGangApproval::OnLobbyGangApprovalInfoRep(const LobbyGangApprovalInfoRep::Data& reply)
{
    _gangApprovalData = Share(reply);
    // Here the reminder is only taken down, when nobody waits; a list with entries leaves it as it
    // was.
    if (!HasRed()) Reminders::Set(RemindType::NewGangMemberApply, false);
    SetData();
}

void PanelLobbyGangApproval::UpdateView()
{
    SetPage("Tips", HasRed());
    SkeinTools::SetGListData<PanelLobbyGangApprovalItem>(
        ItemList, _gangApprovalData->memberApplys, [this](auto& item, const auto& apply, int32_t) {
            // The row reports the id first, while SendApprovalProtocol takes the decision first.
            item.SetData(apply, [this](int64_t id, bool isAgree) { SendApprovalProtocol(isAgree, id); });
        });
}

void PanelLobbyGangApproval::SendApprovalProtocol(bool isAgree, int64_t id)
{
    const auto& own = *Session::RoleData;
    Monitor::ApproveGangApply(own.gangId, own.gangName(), id, isAgree, "PanelLobbyGangApprovalItem");
    const auto decided = [this, isAgree](const auto&) {
        // A refusal leaves the members as they were, so it raises nothing.
        if (isAgree) OnChanged.Raise();
        OnLobbyGangApprovalInfoReq();
    };
    // The second callback asks for the list as well, but without raising OnChanged.
    Ask<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>(this, {.isAccept = isAgree, .targetId = id}, decided,
                                                          [this] { OnLobbyGangApprovalInfoReq(); });
    Monitor::ExamineMember(isAgree);
}
