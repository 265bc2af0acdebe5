#include "client/alliance/battle/PanelGangApproval.h"

#include "client/alliance/Joining.h"
#include "client/alliance/battle/PanelGangApprovalItem.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelGangApproval, nodes(ItemList), clicks(), controllers(Tips));

int32_t PanelGangApproval::decisions = 0;

void PanelGangApproval::OnEnable()
{
    const auto& own = *Session::EnterBattleData;
    Monitor::context.gangContext = {own.gangId, own.gangName()};
    Request();
}

void PanelGangApproval::Request()
{
    const auto show = [this](const GangApprovalInfoRes::Data& reply) {
        _applications = Share(reply);
        SetData();
    };
    AskToShow<GangApprovalInfoReq, GangApprovalInfoRes>(this, {.id = GameUtils::GangId()}, show);
}

void PanelGangApproval::UpdateView()
{
    SetPage("Tips", !_applications->memberApplys.empty());
    SkeinTools::SetGListData<PanelGangApprovalItem>(
        ItemList, _applications->memberApplys, [this](PanelGangApprovalItem& item, const auto& apply, int32_t) {
            item.SetData(apply, [this](int64_t roleId, bool isAgree) { Decide(roleId, isAgree); });
        });
}

void PanelGangApproval::Decide(int64_t roleId, bool isAgree)
{
    const auto& own = *Session::RoleData;
    Monitor::ApproveGangApply(own.gangId, own.gangName(), roleId, isAgree, "PanelGangApprovalItem");
    decisions++;
    // The window may be closed when the answer comes.
    Ask<BattlefieldApproveGangReq, BattlefiedlApproveGangRes>(
        UIManager::Instance().Get(), {.targetId = roleId, .operationCode = isAgree, .gangId = GameUtils::GangId()},
        [self = Ref(this), roleId, isAgree](const BattlefiedlApproveGangRes::Data& reply) {
            decisions--;
            if (self) self->OnBattlefiedlApproveGangRes(reply, roleId, isAgree);
        },
        // After a refusal somebody else may have decided.
        [self = Ref(this)](int32_t refusal) {
            decisions--;
            if (self && refusal != 0) self->Request();
        });
    Monitor::ExamineMember(isAgree);
}

void PanelGangApproval::OnBattlefiedlApproveGangRes(const BattlefiedlApproveGangRes::Data& reply, int64_t roleId,
                                                    bool isAgree)
{
    Joining::Report(reply.gangId, static_cast<int32_t>(EJoinGangApplyResult::Success));
    std::erase_if(_applications->memberApplys, [roleId](const auto& each) { return each->id == roleId; });
    TryUpdateView();
    if (isAgree) OnChanged.Raise();
}
