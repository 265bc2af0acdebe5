#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

class PanelGangRankDialogItem : public SkeinPanel {
public:
    Ref<ui::Loader> BadgeLoader;
    Ref<ui::Text> RankText, GangNameText, GLeaderNameText, GMemberText, GCityNumText, GScoreText;

    void SetData(const Shared<LogicGangRankInfo>& rankInfo);

protected:
    void UpdateView() override;

private:
    Shared<LogicGangRankInfo> _rankInfo;
};
