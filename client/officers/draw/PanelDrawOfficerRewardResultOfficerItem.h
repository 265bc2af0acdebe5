#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "toolkit/widgets/Loader.h"

// An officer who was drawn. One whom the player has already turns into goods.
class PanelDrawOfficerRewardResultOfficerItem : public SkeinPanel {
public:
    Ref<ui::Loader> Officer, Goods;

    void SetData(Shared<DrawRewardBean> bean);

protected:
    void UpdateView() override;

private:
    Shared<DrawRewardBean> _data;
    Timer _effect;
};
