/*
 * Lists the applications to the player's alliance and sends his decisions to the battle. Enabling
 * the panel asks for the list; the answer is stored, and UpdateView builds the rows from it, with
 * Decide behind their callback. Decided roles are collected in _answered until an answer comes,
 * which takes them off the list.
 */
#include "client/alliance/battle/PanelGangApproval.h"

#include "client/alliance/Joining.h"
#include "client/alliance/battle/PanelGangApprovalItem.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelGangApproval, nodes(ItemList), clicks(), controllers(Tips));

void PanelGangApproval::Start()
{
    const auto& own = *Session::EnterBattleData;
    // Joining::Report takes the alliance's name from this context when an answer comes.
    Monitor::context.gangContext = {own.gangId, own.gangName()};
    SetStart();
}

void PanelGangApproval::OnEnable()
{
    AskToShow<GangApprovalInfoReq, GangApprovalInfoRes>(this, {.id = GameUtils::GangId()},
                                                        &PanelGangApproval::OnGangApprovalInfoRes);
}

void PanelGangApproval::OnGangApprovalInfoRes(const GangApprovalInfoRes::Data& reply)
{
    _applications = Share(reply);
    SetData();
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
    // Noted before the request, so that the answer already finds the role here.
    _answered.insert(roleId);
    Ask<BattlefieldApproveGangReq, BattlefiedlApproveGangRes>(
        this, {.targetId = roleId, .operationCode = isAgree, .gangId = GameUtils::GangId()},
        [this, isAgree](const auto& reply) { OnBattlefiedlApproveGangRes(reply, isAgree); });
    Monitor::ExamineMember(isAgree);
}

void PanelGangApproval::OnBattlefiedlApproveGangRes(const BattlefiedlApproveGangRes::Data& reply, bool isAgree)
{
    Joining::Report(reply.gangId, static_cast<int32_t>(EJoinGangApplyResult::Success));
    // One answer removes all roles decided so far: after 7 and 9 are decided, the first answer
    // takes out both, and the second finds neither left.
    std::erase_if(_applications->memberApplys, [this](const auto& each) { return _answered.contains(each->id); });
    _answered.clear();
    TryUpdateView();
    // A refusal adds no member, so only an approval is announced.
    if (isAgree) OnChanged.Raise();
}
