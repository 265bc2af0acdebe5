#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "toolkit/widgets/List.h"

// Which members of the alliance take part in one of its battles.
class PanelParticipantsDialog : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int64_t roomId, int32_t instanceID);

protected:
    void UpdateView() override;

private:
    Shared<LobbyGangBattleMemberRep::Data> _data;
};
