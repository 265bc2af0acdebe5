#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/gang_member.h"
#include "toolkit/widgets/List.h"

// Who wants to come into the player's alliance on this battlefield.
class PanelGangApproval : public SkeinPanel {
public:
    Ref<ui::List> ItemList;

    // The alliance has a new member.
    Signal<> OnChanged;

protected:
    void OnEnable() override;
    void UpdateView() override;

private:
    void Decide(int64_t roleId, bool isAgree);
    void OnBattlefiedlApproveGangRes(const BattlefiedlApproveGangRes::Data& reply, int64_t roleId, bool isAgree);

    Shared<GangApprovalInfoRes::Data> _applications; // none before the battle has told
};
