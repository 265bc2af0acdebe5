#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// Goods that an exchange takes, with how many the player has of them.
class PanelExchangeMultipleGoodItem : public SkeinPanel {
public:
    Ref<ui::Loader> GGoodsLoader;
    Ref<ui::Text> GProcessNumText;

    void SetData(int32_t id, int32_t curNum, int32_t needNum);

protected:
    void UpdateView() override;

private:
    int32_t _id = 0, _curNum = 0, _needNum = 0;
};
