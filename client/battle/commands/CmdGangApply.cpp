/*
 * Sends an application to the alliance of the selected object and tells the player how it went.
 * The outcome comes either as the answer to Ask or as a separate approval message, which
 * OnApproved handles. The _wait object stands for the open application, and EndWait closes it on
 * both ways. The order finishes right after applying, so all this happens later.
 */
#include "client/alliance/Joining.h"
#include "client/battle/commands/Order.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/ls/gang_member.h"

// Asks the alliance of the selected object to take the player in.
class CmdGangApply : public Order {
public:
    bool CanRun() override
    {
        if (Session::IsTeachBattle || !BattleKinds::IsInPersonalBattle()) return false;
        const PickInfo* pick = Selector::Instance()->ActiveSelection();
        if (!pick || !pick->IsObject() || ActorKind::IsMyId(pick->_id.owner)) return false;
        if (!ActorKind::IsPlayerId(pick->_id.owner) && !ActorKind::IsPlayerGangId(pick->_id.owner)) return false;
        // The object needs an alliance and the player must have none: ids 7 and 0 pass, 7 and 3
        // don't.
        return pick->_gangId > 0 && GameUtils::GangId() < 1;
    }
    void Run() override
    {
        if (const PickInfo* pick = Selector::Instance()->ActiveSelection()) Apply(*pick);
        Finish();
    }

protected:
    void OnCreate() override
    {
        // Registered on creation and not in Run, because approvals arrive after Run has finished
        // the order.
        SocketWorker::AddProtListener<BattlefiedlApproveGangRes>(this, &CmdGangApply::OnApproved);
    }

private:
    void Apply(const PickInfo& member)
    {
        const int64_t gang = member._gangId;
        const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(member._id);
        // Without an actor on the map the name stays empty and the application goes out all the
        // same.
        const std::string name = actor ? actor->GangName() : "";
        Monitor::context.gangContext = {gang, name};
        // Closes an earlier application that is still waiting before _wait is replaced.
        EndWait();
        _wait = Object::Make("application", &Owner());
        Ask<BattlefieldJoinGangApplyReq, BattlefieldJoinGangApplyRes>(
            _wait->Add<Component>().Get(), {.gangId = gang},
            [this, gang](const auto&) {
                EndWait();
                OnApplied(gang);
            },
            [this, gang] {
                // A failed request must close the wait too, or a later approval would still be
                // taken as its answer.
                EndWait();
                Report(gang, EJoinGangApplyResult::Fail);
            });
        Monitor::ApplyJoinGang(gang, name, "CmdGangApply");
    }
    // The result says whether a wait was open, so that OnApproved can ignore approvals that nobody
    // waits for.
    bool EndWait()
    {
        if (!_wait) return false;
        _wait->Destroy();
        return true;
    }
    // An alliance that takes everybody may say so alone.
    void OnApproved(const BattlefiedlApproveGangRes::Data& reply)
    {
        // The result is tested first: on a refusal EndWait isn't called, and the wait stays open
        // for the answer itself.
        if (reply.result != 0 || !EndWait()) return; // why not, the answer to the application says
        Report(reply.gangId, EJoinGangApplyResult::Success);
        Tell("CmdGangApplyOK");
    }
    // An alliance that takes everybody has done so before it answers.
    static void OnApplied(int64_t gang)
    {
        // The answer is not looked into; whether the player has an alliance by now tells
        // acceptance from waiting.
        const bool isIn = GameUtils::HaveGang();
        Report(gang, isIn ? EJoinGangApplyResult::Success : EJoinGangApplyResult::Wait);
        Tell(isIn ? "CmdGangApplyOK" : "CmdGangApplyWait");
    }
    static void Report(int64_t gang, EJoinGangApplyResult result)
    {
        Joining::Report(gang, static_cast<int32_t>(result));
    }

    Ref<Object> _wait; // for the answer
};
COMPONENT(CmdGangApply);
