#pragma once

#include "client/battle/situation/PanelSituationMain.h"
#include "protocol/messages/client/situation.h"

#include <string>

namespace qv {
struct SubAreaCut;
}

// What the windows about the whole battle share, and the way to them.
class SitutationManager : public Component {
public:
    static Ref<SitutationManager> Instance() { return _instance; }

    // Opens the situation on a page. The rankings have pages of their own.
    void ShowPanel(PanelSituationMain::TabName tab, int32_t tab2Index = 0);
    void HidePanel();

    // Empty for a battlefield without a row.
    std::string BattleName() const;
    // Each territory's pixels on the situation map.
    static const Map<int32_t, SubAreaCut>& SubAreaCuts();

    // The situation map as it was last painted.
    SituationDatas SituationData;

    // When the situation was last told; "0" for never.
    std::string LastSitutationTime = "0";
    void ResetLastTime() { LastSitutationTime = "0"; }

protected:
    void OnCreate() override;

private:
    static Ref<SitutationManager> _instance;
    Ref<PanelSituationMain> _panelSituationMain;
};
