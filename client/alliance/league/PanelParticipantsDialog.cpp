/*
 * Asks the lobby who takes part in one battle, keeps the reply and lists the members in the order
 * in which they came. SetData with the ids only sends the request; the base class's SetData waits
 * for the reply, because UpdateView reads _data without a check.
 */
#include "client/alliance/league/PanelParticipantsDialog.h"

#include "client/alliance/league/PanelParticipantsDialogItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelParticipantsDialog, nodes(ItemList), clicks(OnCloseClick), controllers(Tips));

void PanelParticipantsDialog::SetData(int64_t roomId, int32_t instanceID)
{
    AskToShow<LobbyGangBattleMemberReq, LobbyGangBattleMemberRep>(
        this, {.targetRoomId = roomId, .instanceId = instanceID}, [this](const LobbyGangBattleMemberRep::Data& reply) {
            _data = Share(reply);
            SkeinPanel::SetData();
        });
}

void PanelParticipantsDialog::UpdateView()
{
    SetPage("Tips", !_data->gangBattleMembers.empty());
    SkeinTools::SetGListData<PanelParticipantsDialogItem>(
        ItemList, _data->gangBattleMembers,
        [](PanelParticipantsDialogItem& item, const auto& member, int32_t index) { item.SetData(index + 1, member); });
}
