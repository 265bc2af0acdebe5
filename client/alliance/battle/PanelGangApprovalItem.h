#pragma once

#include "client/alliance/ApplicationRow.h"
#include "protocol/messages/ls/gang_member.h"

// An application on a battlefield, and how far away it comes from.
class PanelGangApprovalItem : public ApplicationRow<MemberApply> {
public:
    Ref<ui::Text> BattleLevel, Distance;

protected:
    void UpdateView() override;
};
