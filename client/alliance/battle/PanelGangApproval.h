#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/gang_member.h"
#include "toolkit/widgets/List.h"

#include <set>

// Who wants to come into the player's alliance on this battlefield.
class PanelGangApproval : public SkeinPanel {
public:
    Ref<ui::List> ItemList;

    // The alliance has a new member.
    Signal<> OnChanged;

protected:
    void Start() override;
    void OnEnable() override;
    void UpdateView() override;

private:
    void OnGangApprovalInfoRes(const GangApprovalInfoRes::Data& reply);
    void Decide(int64_t roleId, bool isAgree);
    void OnBattlefiedlApproveGangRes(const BattlefiedlApproveGangRes::Data& reply, bool isAgree);

    Shared<GangApprovalInfoRes::Data> _applications; // none before the battle has told
    std::set<int64_t> _answered; // they leave the list with the next answer that the battle confirms
};
