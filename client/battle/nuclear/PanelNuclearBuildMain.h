#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/ProgressBar.h"

// How far the nuclear city's bomb is, what it still lacks, and who has given most.
class PanelNuclearBuildMain : public SkeinPanel {
public:
    Ref<ui::ProgressBar> GNuclearSlider;
    Ref<ui::Node> GArrowSlider; // over it
    Ref<ui::List> GResourceItemList, GRankingItemList;
    void OnCloseClick(ui::Event&) { Close(); }
    void OnOpenDescClick(ui::Event& event);

protected:
    void Start() override;

private:
    void OnLogicNuclearInfoRes(const LogicNuclearInfoRes::Data& reply);
};
