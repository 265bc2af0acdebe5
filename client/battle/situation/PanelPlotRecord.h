#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// The alliance that has gone through the battlefield's story in the shortest time, and who belonged to it. A page of
// the situation, or a window of its own.
class PanelPlotRecord : public SkeinPanel {
public:
    Ref<ui::Text> Info1, Info2, Info3, Info4; // when, how long, who, and their leader
    Ref<ui::List> RootList;
    Ref<ui::Loader> GangFlag;
    void OnCloseClick(ui::Event& event);

protected:
    void Start() override;

private:
    void OnLobbyBattlePlotRecordRep(const LobbyBattlePlotRecordRep::Data& reply);
};
