#pragma once

#include "client/alliance/join/GangRow.h"
#include "protocol/messages/ls/gang.h"
#include "toolkit/widgets/Image.h"

// An alliance of the battlefield, with the way to it from the player's capital.
class PanelJoinGangPageBattlefieldItem : public GangRow {
public:
    Ref<ui::Text> GDistanceText;
    Ref<ui::Image> GArrowImage;

    void SetData(int32_t index, const Shared<LogicGangRecommendBean>& gang);

protected:
    void UpdateView() override;

private:
    void ShowWay();

    int32_t _index = 0;
    Shared<LogicGangRecommendBean> _lobbyGangRankInfo;
};
