/*
 * Lists the policies that can be released, and gives way to the target view while one of them
 * needs a target. Enabling the panel requests the policies, and the reply rebuilds the list; news
 * about points only redraws the points and the items' colours. A chosen item goes to the release
 * panel, which reports back through two events: OnEnd brings the list page back, and OnReleased
 * restarts the cooldown of the item.
 */
#include "client/battle/policies/PanelPolicy.h"

#include "client/battle/policies/PanelPolicesBarItem.h"
#include "client/battle/policies/PanelPolicyCardUse.h"
#include "client/battle/policies/PanelSelectToReleasePolicy.h"
#include "client/core/ConfigSets.h"
#include "client/session/player/PlayerManager.h"
#include "client/technology/policies/PanelPolicyMain.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/policy.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelPolicy, nodes(LbPoints, ItemList, ReleaseCom), clicks(OnResetPPClick, OnLearnPolicyClick),
      controllers(state));

// Used as page indexes of the `state` controller, so the order must match its pages.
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
    RequestPolicies();
}

void PanelPolicy::RequestPolicies()
{
    AskQuietly<UpdatePolicyMapReq, UpdatePolicyMapRep>(this);
}

void PanelPolicy::Start()
{
    _csReleasePolicy = SkeinManager::AddComponentScript<PanelSelectToReleasePolicy>(ReleaseCom);
    // Raised on commit as well as on cancel, so the list returns before the server has answered.
    _csReleasePolicy->OnEnd.Add(this, [this] { SetPage("state", List); });
    _csReleasePolicy->OnReleased.Add(this, &PanelPolicy::OnReleased);
    SetStart();
    SetData();
}

// --- Points

void PanelPolicy::OnRecvPolicyInfo(const CheckPolicyItemRep::Data& reply)
{
    PlayerManager::MainPlayer()._maxPolicyPoint = reply.maxPolicyNum;
    // The current points take the same path as a notice, which also redraws the view; the maximum
    // has to be stored before that.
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
    std::vector<std::pair<const Policy*, Shared<LCPolicyBean>>> shown;
    // Walking the table first drops entries whose policy it doesn't know, and gives the sort below
    // a fixed order to start from.
    for (const Policy& policy : Config<TPolicy>()._data)
        for (const auto& [key, bean] : reply->policyMap)
            if (bean->policyId == policy.id && (policy.flag == 0 || bean->timeType == PanelPolicesBarItem::Limited))
                shown.emplace_back(&policy, bean);
    // Policies with the same idX keep the order of the table.
    std::ranges::stable_sort(shown, {}, [](const auto& each) { return each.first->idX; });

    // The map has to be emptied along with the list: returned items are reused, and an old entry
    // could then point at another policy's item.
    _policyMap.clear();
    ItemList->ReturnItems();
    for (const auto& [policy, bean] : shown) {
        const auto item = SkeinManager::GListAddItemFromPool<PanelPolicesBarItem>(ItemList);
        // Captures the pointer to the table's row, not the loop's variable, because the click
        // comes long after the loop.
        item->SetData(*policy, *bean, [this, chosen = policy] { OnShowConfirmDialog(*chosen); });
        _policyMap[policy->id] = item;
    }
    constexpr int MostShown = 8; // one scrolls to the others: they would cover the map
    ItemList->ResizeToFit(MostShown);
    TryUpdateView();
}

void PanelPolicy::OnShowConfirmDialog(const Policy& policy)
{
    // False means that no target is awaited: the policy needs none and its check is already under
    // way, or its range is unknown. The list then stays.
    if (_csReleasePolicy->Begin(policy)) SetPage("state", Release);
}

void PanelPolicy::OnReleased(int32_t policy)
{
    // The release is confirmed only after an answer from the server; by then a rebuilt list may no
    // longer hold the policy.
    if (const auto* item = _policyMap.Get(policy)) (*item)->ResetTime();
}

bool PanelPolicy::IsSelectPosition() const
{
    return Panel->GetController("state")->GetSelectedIndex() == Release;
}

void PanelPolicy::ForceCancelClick()
{
    // Cancel raises OnEnd, and that is what brings the list back.
    if (IsSelectPosition()) _csReleasePolicy->Cancel();
}

void PanelPolicy::OnResetPPClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelPolicyCardUse>();
}

void PanelPolicy::OnLearnPolicyClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelPolicyMain>()->SetData(true);
}
