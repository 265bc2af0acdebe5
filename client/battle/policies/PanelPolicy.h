#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/policy.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

class PanelPolicesBarItem;
class PanelSelectToReleasePolicy;
namespace qv {
struct Policy;
}

// The policies that the player can release on this battlefield, and the points that they cost. While a policy waits for
// its target, the view of that one stands in their place.
class PanelPolicy : public SkeinPanel {
public:
    Ref<ui::Text> LbPoints;
    Ref<ui::List> ItemList;
    Ref<ui::Container> ReleaseCom;
    void OnResetPPClick(ui::Event& event);
    void OnLearnPolicyClick(ui::Event& event);

    // The player looks for a target: taps on the map belong to the policy.
    bool IsSelectPosition() const;
    void ForceCancelClick();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    void RequestPolicies();
    void OnRecvPolicyInfo(const CheckPolicyItemRep::Data& reply);
    void OnNotifyCurrPolicyPoint(const NotifyCurrPolicyPoint::Data& notice);
    void ReceivePolicyMapRep(const Shared<UpdatePolicyMapRep::Data>& reply);
    void OnShowConfirmDialog(const Policy& policy);
    void OnReleased(int32_t policy);

    Map<int32_t, Ref<PanelPolicesBarItem>> _policyMap;
    Ref<PanelSelectToReleasePolicy> _csReleasePolicy;
};
