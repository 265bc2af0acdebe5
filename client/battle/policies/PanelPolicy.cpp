#include "client/battle/policies/PanelPolicy.h"

#include "client/battle/policies/PanelPolicesBarItem.h"
#include "client/battle/policies/PanelSelectToReleasePolicy.h"
#include "client/core/ResourceLoader.h"
#include "client/session/PlayerManager.h"
#include "client/ui/NotOpenYet.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/policy.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelPolicy, nodes(LbPoints, ItemList, ReleaseCom), clicks(OnResetPPClick, OnLearnPolicyClick),
      controllers(state));

enum StatePage { List, Release };

void PanelPolicy::OnCreate()
{
    Listen<CheckPolicyItemRep>(&PanelPolicy::OnRecvPolicyInfo);
    Listen<NotifyCurrPolicyPoint>(&PanelPolicy::OnNotifyCurrPolicyPoint);
    Listen<UpdatePolicyMapRep>(&PanelPolicy::ReceivePolicyMapRep);
    PlayerManager::Instance()->OnSynMainPlayer.Add(this, &PanelPolicy::TryUpdateView);
}

void PanelPolicy::OnEnable()
{
    SocketWorker::Instance()->SendProtocol<UpdatePolicyMapReq>({});
}

void PanelPolicy::Start()
{
    _csReleasePolicy = SkeinManager::AddComponentScript<PanelSelectToReleasePolicy>(ReleaseCom);
    _csReleasePolicy->OnEnd.Add(this, [this] { Panel->GetController("state")->SetSelectedIndex(List); });
    _csReleasePolicy->OnReleased.Add(this, &PanelPolicy::OnReleased);
    SetStart();
    SetData();
}

// --- Points

void PanelPolicy::OnRecvPolicyInfo(const CheckPolicyItemRep::Data& reply)
{
    PlayerManager::MainPlayer()._maxPolicyPoint = reply.maxPolicyNum;
    OnNotifyCurrPolicyPoint({.currPolicyPoint = reply.policyNum});
}

void PanelPolicy::OnNotifyCurrPolicyPoint(const NotifyCurrPolicyPoint::Data& notice)
{
    PlayerManager::MainPlayer()._curPolicyPoint = notice.currPolicyPoint;
    TryUpdateView();
}

void PanelPolicy::UpdateView()
{
    const PlayerInfo& player = PlayerManager::MainPlayer();
    LbPoints->SetText(fmt::format("{}/{}", player._curPolicyPoint, player._maxPolicyPoint));
    for (const auto& [id, item] : _policyMap)
        item->SetPolicyPointColor(player._curPolicyPoint);
}

// --- Policies

void PanelPolicy::ReceivePolicyMapRep(const Shared<UpdatePolicyMapRep::Data>& reply)
{
    // Those without a time limit may be switched off by the table.
    std::vector<const Policy*> shown;
    for (const Policy& policy : ResourceLoader::GetConfig<TPolicy>()._data) {
        const Shared<LCPolicyBean>* bean = reply->policyMap.Get(policy.id);
        if (bean && (policy.flag == 0 || (*bean)->timeType == PanelPolicesBarItem::Limited)) shown.push_back(&policy);
    }
    std::ranges::stable_sort(shown, {}, &Policy::idX);

    _policyMap.clear();
    ItemList->ReturnItems();
    for (const Policy* policy : shown) {
        const auto item = SkeinManager::GListAddItemFromPool<PanelPolicesBarItem>(ItemList);
        item->SetData(*policy, **reply->policyMap.Get(policy->id), [this, policy] { OnShowConfirmDialog(*policy); });
        _policyMap[policy->id] = item;
    }
    TryUpdateView();
}

void PanelPolicy::OnShowConfirmDialog(const Policy& policy)
{
    if (_csReleasePolicy->Begin(policy)) Panel->GetController("state")->SetSelectedIndex(Release);
}

void PanelPolicy::OnReleased(int32_t policy)
{
    if (const auto* item = _policyMap.Get(policy)) (*item)->ResetTime();
}

bool PanelPolicy::IsSelectPosition() const
{
    return Panel->GetController("state")->GetSelectedIndex() == Release;
}

void PanelPolicy::ForceCancelClick()
{
    if (IsSelectPosition()) _csReleasePolicy->Cancel();
}

void PanelPolicy::OnResetPPClick(ui::Event&)
{
    ShowNotOpenYet();
}

void PanelPolicy::OnLearnPolicyClick(ui::Event&)
{
    ShowNotOpenYet();
}
