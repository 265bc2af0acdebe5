/*
 * Shows one alliance of a battlefield with its leader, announcement and members, and sends off
 * what the player decides about it. SetData stores the alliance id and the shared reply, and
 * UpdateView draws from these two. Each row gets this panel as its owner and calls back into
 * ChangeDuty or Kick. No request patches the data shown: OnChanged is raised instead, and a
 * listener has to fetch a new list and call SetData again.
 */
#include "client/alliance/battle/PanelGangDetail.h"

#include "client/alliance/Joining.h"
#include "client/alliance/PanelGangAnnouncementDialog.h"
#include "client/alliance/battle/PanelGangDetailItem.h"
#include "client/chat/ForbidenPhaseManager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelCharacterIcon.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/gang_member.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelGangDetail, nodes(ItemList, Head, LeaderName, MemberNum, Rank, NoticeNum, Notice),
      clicks(OnLeaveGangClick, OnChangeGangAnnouncementClick, OnJoinGangClick),
      controllers(IsOwner, IsNoLeague, IsLeader, IsFirstJoin));

void PanelGangDetail::Start()
{
    // ShowFirstJoin reads only the session, not _members, so this event may come before SetData.
    RoleProgress::OnLobbyLogionReqEvent.Add(this, &PanelGangDetail::ShowFirstJoin);
    _head = SkeinManager::AddComponentScript<PanelCharacterIcon>(Head);
    SetStart();
}

void PanelGangDetail::SetData(int64_t gangId, const Shared<LogicGangMembersRep::Data>& data)
{
    _shownGang = gangId;
    _members = data;
    SkeinPanel::SetData();
}

void PanelGangDetail::UpdateView()
{
    const int64_t own = GameUtils::GangId();
    // Ids below 1 mean that the player has no alliance. With own 0 and 7 shown, IsOwner is off and
    // IsNoLeague on; with own 7 it is the other way round.
    SetPage("IsOwner", _shownGang == own);
    SetPage("IsNoLeague", own < 1);
    // The leader is told by name, from the reply itself, not by role id.
    SetPage("IsLeader", _members->_gangLeaderName == Session::RoleData->_roleName);
    ShowFirstJoin();
    _head->SetData(_members->gangLeaderIcon(), _members->headFrame);
    LeaderName->SetText(_members->gangLeaderName());
    MemberNum->SetText(ui::Format("{0}/{1}", {_members->gangMembers, _members->gangMembersTop}));
    Rank->SetText(std::to_string(_members->ranking));
    Notice->SetText(_members->announcement());
    NoticeNum->Fill({ForbidenPhaseManager::LenStr(_members->announcement())});
    // This reorders the shared reply in place. Members of equal rank keep the order they came in,
    // and a row's index is its place after sorting.
    std::ranges::stable_sort(_members->gangMemberList, {}, [](const auto& member) { return member->rank; });
    SkeinTools::SetGListData<PanelGangDetailItem>(
        ItemList, _members->gangMemberList,
        [this](PanelGangDetailItem& item, const auto& member, int32_t index) { item.SetData(index, member, this); });
}

void PanelGangDetail::ShowFirstJoin()
{
    SetPage("IsFirstJoin", Session::RoleData->firstJoinGang == 0);
}

void PanelGangDetail::OnJoinGangClick(ui::Event&)
{
    Joining::ApplyInBattle(this, _shownGang, _members->gangName(), "PanelGangDetail");
}

// --- Members

void PanelGangDetail::ChangeDuty(int64_t memberId, int32_t duty)
{
    // The duty has to fit in a byte. The alliance named is the player's own, not _shownGang.
    SocketWorker::Instance()->SendProtocol<ChangeGangMemberDuty>(
        {.id = GameUtils::GangId(), .targetId = memberId, .duty = {static_cast<uint8_t>(duty)}});
    // The battle answers refusals alone. Its next list tells what has come of it.
    OnChanged.Raise();
}

void PanelGangDetail::Kick(int64_t memberId)
{
    // Unlike a change of duty this has a reply, so OnChanged waits for it.
    Ask<BattlefieldKickOffGangReq, BattlefieldKickOffGangRes>(this, {.targetRoleId = memberId},
                                                              [this](const auto&) { OnChanged.Raise(); });
}

// --- Leaving

void PanelGangDetail::OnLeaveGangClick(ui::Event&)
{
    Confirm(
        this, "GANG_LEAVE", Localization::Rich("GANG_LEAVE_MESSAGE", {_members->gangName()}), [this] { Quit(); },
        OkOrNo);
}

void PanelGangDetail::Quit()
{
    // The alliance reported is the one from the player's battle data, and the report goes out
    // before the request to leave.
    const auto& own = *Session::EnterBattleData;
    Monitor::context.gangContext = {own.gangId, own.gangName()};
    Monitor::QuitGang(own.gangId, own.gangName(), "PanelGangDetail");
    Joining::LeaveInBattle(this);
}

// --- The announcement

// The lobby keeps it, and the battle has to hear of it too.
void PanelGangDetail::OnChangeGangAnnouncementClick(ui::Event&)
{
    // The dialog can call back after this panel has gone, so the callback holds a Ref and tests it
    // first.
    UIManager::Instance()->AddPopupPanel<PanelGangAnnouncementDialog>()->SetData(
        _members->announcement(), [self = Ref(this)](const std::string& text) {
            if (self) self->SetAffiche(text);
        });
}

void PanelGangDetail::SetAffiche(const std::string& text)
{
    Ask<SetGangAfficheReq, RequestRes>(this, {.id = GameUtils::GangId(), ._content = text},
                                       [this](const auto&) { OnChanged.Raise(); });
}
