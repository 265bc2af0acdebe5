#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"

// The ladder: who has led it, and who leads it now.
class PanelTiantiMain : public PanelTabs, public OpensWith<int32_t> {
public:
    enum ETiantiTabType { e_hallOfFameTab, e_MMRTopTab, e_MMRTab, e_MMRRank };

    Ref<ui::Container> TitleResourceCom;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int32_t tab) override;

protected:
    void Start() override;

private:
    int32_t _showTab = e_hallOfFameTab;
};
