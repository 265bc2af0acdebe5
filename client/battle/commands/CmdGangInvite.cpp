#include "client/battle/commands/WaitingOrder.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/select/Selector.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "protocol/messages/ls/gang_member.h"

// Asks the owner of the selected object into the player's alliance.
class CmdGangInvite : public WaitingOrder {
public:
    bool CanRun() override
    {
        if (Session::IsTeachBattle || !BattleKinds::IsInPersonalBattle()) return false;
        const PickInfo* pick = Selector::Instance()->ActiveSelection();
        if (!pick || !pick->IsObject() || ActorKind::IsMyId(pick->_id.owner) || !ActorKind::IsPlayerId(pick->_id.owner))
            return false;
        if (pick->_gangId > 0 || PlayerManager::MainPlayer()._ganId < 1) return false;
        _roleId = pick->_id.owner;
        return true;
    }
    void Run() override
    {
        BeginWaiting();
        const PlayerInfo& player = PlayerManager::MainPlayer();
        Send<BattlefieldGanginviteReq>({.roleId = player._id, .targetRoleId = _roleId, .gangId = player._ganId});
        const auto& own = *Session::EnterBattleData;
        Monitor::context.gangContext = {own.gangId, own.gangName()};
        Monitor::InviteJoinGang(own.gangId, own.gangName(), _roleId, "CmdGangInvite");
    }

protected:
    void OnCreate() override
    {
        WaitingOrder::OnCreate();
        SocketWorker::AddProtListener<BattlefieldGanginviteRes>(this, &CmdGangInvite::OnInvited);
    }
    int32_t Request() const override { return BattlefieldGanginviteReq::PROTOCOL_TYPE; }

private:
    void OnInvited(const BattlefieldGanginviteRes::Data& reply)
    {
        if (IsWaiting()) EndWaiting(reply.result, "CmdGangInviteOK");
    }

    int64_t _roleId = 0;
};
COMPONENT(CmdGangInvite);
