/*
 * Fills a loader with one reward and pages it between open and claimed.
 */
#pragma once

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

// What a survey brings.
class PanelQuestionnaireRewardsItem : public SkeinPanel {
public:
    Ref<ui::Loader> GGoodsLoader;

    void SetData(int32_t goodsId, int32_t num)
    {
        SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLoader)->SetData(goodsId, num, false);
        // A cell used again must lose its claimed page.
        SetPage("Claimed", "open");
    }
    void ShowClaimed() { SetPage("Claimed", "claimed"); }
};
