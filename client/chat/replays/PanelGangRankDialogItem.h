/*
 * Declares the row that shows one alliance in the ranking dialog, with its record handed over
 * through SetData.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

class PanelGangRankDialogItem : public SkeinPanel {
public:
    Ref<ui::Loader> BadgeLoader;
    Ref<ui::Text> RankText, GangNameText, GLeaderNameText, GMemberText, GCityNumText, GScoreText;

    void SetData(const Shared<LogicGangRankInfo>& rankInfo);

protected:
    void UpdateView() override;

private:
    /* Shared with the caller, so it isn't a copy of the record. */
    Shared<LogicGangRankInfo> _rankInfo;
};
