#pragma once

#include "client/officers/draw/PanelProbabilityMain.h"
#include "toolkit/widgets/Text.h"

// Some probabilities under a title.
class PanelProbabilityTitleItem : public SkeinPanel {
public:
    Ref<ui::Text> GTitlLabel;
    Ref<ui::List> GItemList;

    // A value of e_probaType.
    void SetData(int32_t probaType, const std::vector<PanelProbabilityMain::ProbaInfo>& probaInfoList);
};
