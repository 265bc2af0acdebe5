/*
 * Lists the members of an alliance and sends the lobby what the player decides about them. Each
 * row gets a reference to this page and calls ChangeDuty or Kick on it. The page doesn't alter its
 * own record after that: it raises OnChanged when the lobby answers, and whoever listens has to
 * fetch the record and call SetData again.
 */
#include "client/alliance/lobby/PanelLobbyGangMember.h"

#include "client/alliance/lobby/PanelLobbyGangMemberItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "toolkit/design/Format.h"

PANEL(PanelLobbyGangMember, nodes(ItemList, Number), clicks(OnJoinGangClick), controllers(JoinLeagueBTN_show));

void PanelLobbyGangMember::SetData(const Shared<LobbySelfGangInfoRep::Data>& data, bool isShowJoin,
                                   std::function<void()> onJoinCallback)
{
    _myGangData = data;
    _isShowJoin = isShowJoin;
    _onJoinCallback = std::move(onJoinCallback);
    SkeinPanel::SetData();
}

void PanelLobbyGangMember::UpdateView()
{
    SetPage("JoinLeagueBTN_show", _isShowJoin);
    Number->SetText(ui::Format("{0}/{1}", {_myGangData->memberCnt, _myGangData->memberLimit}));
    SkeinTools::SetGListData<PanelLobbyGangMemberItem>(
        ItemList, _myGangData->memberList, [this](PanelLobbyGangMemberItem& item, const auto& member, int32_t index) {
            // The index counts from 0. The alliance's id goes along so that a row can tell whether
            // the player belongs to it.
            item.SetData(index, _myGangData->id, member, this);
        });
}

void PanelLobbyGangMember::OnJoinGangClick(ui::Event&)
{
    // The callback may be empty, as it is when the page shows the player's own alliance.
    if (_onJoinCallback) _onJoinCallback();
}

void PanelLobbyGangMember::ChangeDuty(int64_t gangId, int64_t memberId, int32_t duty)
{
    // The list keeps showing the old duty until the answer has come and new data is set.
    Ask<LobbyChangeMemberDutyReq, LobbyChangeMemberDutyRep>(
        this, {.gangId = gangId, .targetId = memberId, .duty = {static_cast<uint8_t>(duty)}},
        [this](const auto&) { OnChanged.Raise(); });
}

void PanelLobbyGangMember::Kick(int64_t gangId, int64_t memberId)
{
    Ask<LobbyKickGangMemberReq, LobbyKickGangMemberRep>(this, {.gangId = gangId, .targetId = memberId},
                                                        [this](const auto&) { OnChanged.Raise(); });
}
