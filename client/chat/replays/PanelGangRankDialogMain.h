/*
 * Declares the popup that lists the alliances' ranks, filled through SetData and closed by its own
 * click handler.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange.h"
#include "toolkit/widgets/List.h"

// How the alliances were ranked in a recorded battle.
class PanelGangRankDialogMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const std::vector<Shared<LogicGangRankInfo>>& gangRankInfoList);

protected:
    void UpdateView() override;

private:
    // The vector is the dialog's own, but its records are shared.
    std::vector<Shared<LogicGangRankInfo>> _gangRankInfoList;
};
