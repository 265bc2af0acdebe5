#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"

// Who is the best: players, alliances and newcomers.
class PanelRankingMain : public PanelTabs, public OpensWith<int32_t> {
public:
    enum ERankingTabType { e_personalTab, e_gangTab, e_cadetTab };

    Ref<ui::Container> TitleResourceCom;
    void OnDescClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // Without it the players.
    void SetData(int32_t tab) override;

protected:
    void Start() override;

private:
    int32_t _showTab = e_personalTab;
};
