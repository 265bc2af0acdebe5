#pragma once

#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/goods.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// An item or a reward wherever one is shown: its icon in the colour of its quality, its count and name, and the time
// for which it is owned. A tap tells more. Designs may leave any part out.
//     SkeinManager::CreateGLoaderObject<PanelPartGoods>(GoodsLoader)->SetData(goodsId, count);
class PanelPartGoods : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Loader> BgSprite, DiamondBgSprite; // frames
    Ref<ui::Text> NumLabel;
    Ref<ui::Text> LblName;
    Ref<ui::Text> GOwnerTimeText;

    // The background is a page of the design's "bg_type".
    void SetData(int32_t goodsId, int32_t num, bool needShowTip = true, int32_t bgType = 0, bool needShowQuality = true,
                 bool isShowBagCountDown = false);
    // Also officers, medals and policies, which tell nothing more.
    void SetData(const ShowInfo& showInfo, bool needShowTip = true);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnTipClick(ui::Event& event);
    void ShowFrame(const Ref<ui::Loader>& frame, const char* picture) const;
    void ShowCountDown() const;

    Goods _goods;
    int32_t _num = 0;
    int32_t _bgType = 0;
    bool needShowTip = false;
    bool needShowQuality = true;
    bool isShowBagCountDown = false; // by whoever shows the item
};
