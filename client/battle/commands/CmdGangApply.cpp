#include "client/alliance/Membership.h"
#include "client/battle/commands/WaitingOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "protocol/messages/ls/gang_member.h"

// Asks the alliance of the selected object to take the player in.
class CmdGangApply : public WaitingOrder {
public:
    bool CanRun() override
    {
        if (Session::IsTeachBattle || !BattleKinds::IsInPersonalBattle()) return false;
        const PickInfo* pick = Selector::Instance()->ActiveSelection();
        if (!pick || !pick->IsObject() || ActorKind::IsMyId(pick->_id.owner)) return false;
        if (!ActorKind::IsPlayerId(pick->_id.owner) && !ActorKind::IsPlayerGangId(pick->_id.owner)) return false;
        if (pick->_gangId < 1 || PlayerManager::MainPlayer()._ganId > 0) return false;
        _gangId = pick->_gangId;
        if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick->_id))
            Monitor::context.gangContext = {actor->GangId(), actor->GangName()};
        return true;
    }
    void Run() override
    {
        BeginWaiting();
        Send<BattlefieldJoinGangApplyReq>({.gangId = _gangId});
        const auto& gang = Monitor::context.gangContext;
        Monitor::ApplyJoinGang(gang.GangId, gang.GangName, "CmdGangApply");
    }

protected:
    void OnCreate() override
    {
        WaitingOrder::OnCreate();
        SocketWorker::AddProtListener<BattlefieldJoinGangApplyRes>(this, &CmdGangApply::OnApplied);
        SocketWorker::AddProtListener<BattlefiedlApproveGangRes>(this, &CmdGangApply::OnApproved);
    }
    int32_t Request() const override { return BattlefieldJoinGangApplyReq::PROTOCOL_TYPE; }
    void HasFailed() override { Report(EJoinGangApplyResult::Fail); }

private:
    void OnApplied(const BattlefieldJoinGangApplyRes::Data& reply)
    {
        if (!IsWaiting()) return;
        if (reply.result == 0) Report(EJoinGangApplyResult::Wait);
        EndWaiting(reply.result, "CmdGangApplyWait");
    }
    void OnApproved(const BattlefiedlApproveGangRes::Data& reply)
    {
        if (!IsWaiting()) return;
        if (reply.result == 0) Report(EJoinGangApplyResult::Success);
        EndWaiting(reply.result, "CmdGangApplyOK");
    }
    void Report(EJoinGangApplyResult result) const { Membership::Report(_gangId, static_cast<int32_t>(result)); }

    int64_t _gangId = 0;
};
COMPONENT(CmdGangApply);
