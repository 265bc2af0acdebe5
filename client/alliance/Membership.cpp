/*
 * Keeps the role's alliance in the session and sends the requests that change it. In the lobby, an
 * answer leads through OnApplied or HasEnded to Set, which writes both session records and then
 * synchronizes the main player. On the battlefield, SetInBattle writes to the main player itself,
 * and an application relies on news that came before its answer. Apply stores the alliance in
 * Monitor's context, so that Report can name it later.
 */
#include "client/alliance/Membership.h"

#include "client/core/Session.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/ls/gang_member.h"

static void CloseWindows(std::initializer_list<const char*> names)
{
    for (const char* name : names)
        UIManager::Instance()->RemovePopupPanel(UIManager::Instance()->FindPopup(name));
}

static void OnApplied(const LobbyApplyJoinGangRep::Data& reply)
{
    // Comes before the early return, so that a failed application is reported too.
    Membership::Report(reply.gangId, reply.joinResult);
    const auto result = static_cast<EJoinGangApplyResult>(reply.joinResult);
    // A failure leaves the membership and the open windows as they are.
    if (result == EJoinGangApplyResult::Fail) return Tell("GANG_APPLY_FAILED");
    const bool waits = result == EJoinGangApplyResult::Wait;
    // An answer that only puts it off may name the alliance too.
    if (!waits) {
        Membership::Set(reply.gangId);
        // Set with only an id leaves the old name and badge in place; the lobby tells the new ones
        // after this request.
        LobbyRequest<LobbySynRoleInfoReq>();
    }
    // Narrower than the test above: a result other than Success, Fail and Wait sets the membership
    // but does not refresh this state.
    if (result == EJoinGangApplyResult::Success) RoleProgress::RefreshFirstJoinGangState();
    CloseWindows({"PanelGangInfo", "PanelJoinGangMain", "PanelLobbyManageGang"});
    GameUtils::OpenGangManagePanel();
    if (waits) Tell("CmdGangApplyWait");
}

void Membership::Apply(int64_t gangId, const std::string& gangName, const std::string& position)
{
    Monitor::context.gangContext = {gangId, gangName};
    Ask<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>(UIManager::Instance().Get(), {.gangId = gangId}, OnApplied);
    Monitor::ApplyJoinGang(gangId, gangName, position);
}

void Membership::Leave(int64_t gangId)
{
    Ask<LobbyQuitGangReq, LobbyQuitGangRep>(UIManager::Instance().Get(), {.gangId = gangId}, [](const auto&) {
        CloseWindows({"PanelGangInfo"}); // it can be left there too
        HasEnded();
    });
}

void Membership::HasEnded()
{
    // The long form overwrites name and badge too, where the id alone would leave those of the
    // former alliance.
    Set(-1, "", "");
    if (const auto lobby = LobbyScreen::Current()) lobby->OnReturnLobbyClick();
    CloseWindows({"PanelLobbyManageGang"});
}

void Membership::Set(int64_t gangId)
{
    // Both records get the same id before the main player is synchronized. Without a PlayerManager
    // only the records change.
    Session::EnterBattleData->gangId = Session::RoleData->gangId = gangId;
    if (const auto player = PlayerManager::Instance()) player->SynMainPlayer();
}

void Membership::Set(int64_t gangId, const std::string& name, const std::string& badge)
{
    // Name and badge go first, because the call at the end synchronizes the main player and would
    // otherwise do so before they are written.
    Session::EnterBattleData->_gangName = Session::RoleData->_gangName = name;
    Session::EnterBattleData->_badgeId = Session::RoleData->_badgeId = badge;
    Set(gangId);
}

// The battle has told of a new alliance before it answers; otherwise the application waits.
static void OnAppliedInBattle(const BattlefieldJoinGangApplyRes::Data&)
{
    CloseWindows({"PanelGangInfo", "PanelJoinGangMain"});
    PlayerManager::Instance()->SynMainPlayer();
    GameUtils::OpenGangManagePanel();
    if (!GameUtils::HaveGang()) Tell("CmdGangApplyWait");
}

void Membership::ApplyInBattle(int64_t gangId, const std::string& gangName, const std::string& position)
{
    Ask<BattlefieldJoinGangApplyReq, BattlefieldJoinGangApplyRes>(UIManager::Instance().Get(), {.gangId = gangId},
                                                                  OnAppliedInBattle);
    Monitor::ApplyJoinGang(gangId, gangName, position);
}

void Membership::InviteInBattle(int64_t role, const std::string& position)
{
    const PlayerInfo& player = PlayerManager::MainPlayer();
    Ask<BattlefieldGanginviteReq, BattlefieldGanginviteRes>(
        UIManager::Instance().Get(), {.roleId = player._id, .targetRoleId = role, .gangId = player._ganId},
        [](const auto&) { Tell("CmdGangInviteOK"); });
    const auto& entry = *Session::EnterBattleData;
    Monitor::context.gangContext = {entry.gangId, entry._gangName};
    Monitor::InviteJoinGang(entry.gangId, entry._gangName, role, position);
}

void Membership::LeaveInBattle()
{
    Ask<BattlefieldQuitGangReq, BattlefieldQuitGangRes>(UIManager::Instance().Get(), {}, [](const auto&) {
        // The entry data is changed before SetInBattle, because that synchronizes the main player.
        Session::EnterBattleData->gangId = -1;
        SetInBattle(-1);
        CloseWindows({"PanelManageGang", "PanelGangInfo"});
    });
}

void Membership::SetInBattle(int64_t gangId)
{
    // Unlike Set, this needs an existing PlayerManager and leaves both session records alone.
    PlayerManager::MainPlayer()._ganId = gangId;
    PlayerManager::Instance()->SynMainPlayer();
}

void Membership::Report(int64_t gangId, int32_t result)
{
    const auto& known = Monitor::context.gangContext;
    // For example, -1 or one more than Fail becomes None instead of a value that the enumeration
    // does not name.
    const bool isNamed = result >= 0 && result <= static_cast<int32_t>(EJoinGangApplyResult::Fail);
    Monitor::ApplyJoinGangResult(gangId, known.GangId == gangId ? known.GangName : "",
                                 isNamed ? static_cast<EJoinGangApplyResult>(result) : EJoinGangApplyResult::None);
}
