/*
 * Sends the player's requests to enter or leave an alliance or to invite somebody, and changes the
 * membership once the answer comes. The lobby's answers go through Membership::Set, while leaving
 * in battle uses Membership::SetInBattle. Monitor's context remembers an alliance with its name,
 * and Report looks the name up there. Windows close and messages appear in the callbacks, whereas
 * the monitor calls for applying and inviting follow the request without waiting for its answer.
 */
#include "client/alliance/Joining.h"

#include "client/core/Session.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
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
    Joining::Report(reply.gangId, reply.joinResult);
    Membership::Set(reply.gangId);
    LobbyRequest<LobbySynRoleInfoReq>(); // tells its name and badge
    CloseWindows({"PanelGangInfo", "PanelJoinGangMain", "PanelLobbyManageGang"});
    GameUtils::OpenGangManagePanel();
    if (reply.joinResult == static_cast<int32_t>(EJoinGangApplyResult::Wait)) Tell("CmdGangApplyWait");
}

void Joining::Apply(SkeinPanel* page, int64_t gangId, const std::string& gangName, const std::string& position)
{
    // Stored before the request, because Report compares the answer's id with it to find the name.
    Monitor::context.gangContext = {gangId, gangName};
    Ask<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>(page, {.gangId = gangId}, OnApplied);
    Monitor::ApplyJoinGang(gangId, gangName, position);
}

void Joining::Leave(SkeinPanel* page, int64_t gangId)
{
    Ask<LobbyQuitGangReq, LobbyQuitGangRep>(page, {.gangId = gangId}, [](const auto&) {
        CloseWindows({"PanelGangInfo"}); // it can be left there too
        // Runs only after the lobby has answered, so until then the membership stays as it was.
        HasEnded();
    });
}

void Joining::HasEnded()
{
    Membership::Set(-1);
    // The membership is already cleared when the lobby screen, if there is one, is told to return.
    if (const auto lobby = LobbyScreen::Current()) lobby->OnReturnLobbyClick();
    CloseWindows({"PanelLobbyManageGang"});
}

// The battle has told of a new alliance before it answers; otherwise the application waits.
static void OnAppliedInBattle(const BattlefieldJoinGangApplyRes::Data&)
{
    CloseWindows({"PanelGangInfo", "PanelJoinGangMain"});
    GameUtils::OpenGangManagePanel();
    if (!GameUtils::HaveGang()) Tell("CmdGangApplyWait");
}

void Joining::ApplyInBattle(SkeinPanel* page, int64_t gangId, const std::string& gangName, const std::string& position)
{
    Ask<BattlefieldJoinGangApplyReq, BattlefieldJoinGangApplyRes>(page, {.gangId = gangId}, OnAppliedInBattle);
    Monitor::ApplyJoinGang(gangId, gangName, position);
}

void Joining::InviteInBattle(int64_t role, const std::string& position)
{
    const PlayerInfo& player = PlayerManager::MainPlayer();
    // The request takes its ids from the main player, the report below from the data with which
    // the battle was entered.
    Ask<BattlefieldGanginviteReq, BattlefieldGanginviteRes>(
        UIManager::Instance().Get(), {.roleId = player._id, .targetRoleId = role, .gangId = player._ganId},
        [](const auto&) { Tell("CmdGangInviteOK"); });
    const auto& entry = *Session::EnterBattleData;
    Monitor::context.gangContext = {entry.gangId, entry._gangName};
    Monitor::InviteJoinGang(entry.gangId, entry._gangName, role, position);
}

void Joining::LeaveInBattle(SkeinPanel* page)
{
    Ask<BattlefieldQuitGangReq, BattlefieldQuitGangRes>(page, {}, [](const auto&) {
        Membership::SetInBattle(-1);
        CloseWindows({"PanelManageGang", "PanelGangInfo"});
    });
}

void Joining::Report(int64_t gangId, int32_t result)
{
    const auto& known = Monitor::context.gangContext;
    // Only 0 up to Fail are cast to the enumeration; -1 or a number past Fail is reported as None.
    const bool isNamed = result >= 0 && result <= static_cast<int32_t>(EJoinGangApplyResult::Fail);
    // The remembered name goes along only if it belongs to this very alliance.
    Monitor::ApplyJoinGangResult(gangId, known.GangId == gangId ? known.GangName : "",
                                 isNamed ? static_cast<EJoinGangApplyResult>(result) : EJoinGangApplyResult::None);
}
