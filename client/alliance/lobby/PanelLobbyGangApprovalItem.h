/*
 * Declares the lobby's row for an application, which adds two level labels to the common
 * ApplicationRow.
 */
#pragma once

#include "client/alliance/ApplicationRow.h"
#include "protocol/messages/lobby/gang_join.h"
#include "toolkit/widgets/Label.h"

// An application in the lobby.
class PanelLobbyGangApprovalItem : public ApplicationRow<LobbyMemberApply> {
public:
    Ref<ui::Label> Level, BattleScoreLevel;

protected:
    void UpdateView() override;
};
