#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/ls/battlearrange.h"

class PanelGangApproval;
class PanelGangDetail;
class PanelGangDiplomacy;

// The player's alliance on this battlefield: its members, its relations to others, and who wants to come in.
class PanelManageGang : public PanelTabs, public OpensWith<int64_t> {
public:
    Ref<ui::Container> TitleRes;
    void OnCloseClick(ui::Event&) { Close(); }
    void OnShowDescClick(ui::Event& event);

    void SetData(int64_t gangId) override;

protected:
    void Start() override;
    void OnTabChanged() override;

private:
    enum Tab { Detail, Diplomacy, Approval };

    void Refresh();
    void OnLogicGangMembersRep(const LogicGangMembersRep::Data& reply);

    int64_t _gangId = 0;
    Shared<LogicGangMembersRep::Data> _members; // none before the battle has told
    Ref<PanelGangDetail> _panelGangDetail;
};
