/*
 * Declares a list item that knows its goods and number but leaves the choice among items to its
 * owner.
 */
#pragma once

#include "client/ui/goods/PanelPartGoods.h"

#include <functional>

// A kind of goods that unlocks a skin.
class PanelSelectSkinFromPackageItem : public SkeinPanel {
public:
    Ref<ui::Text> GGoodsName, GCurValueText, GNeedValueText;
    Ref<ui::Loader> GItemLoader;

    void SetData(int32_t goodsId, int32_t curNum, bool isSelected, std::function<void(int32_t goodsId)> selected);
    void OnRefreshSelectedState(bool isSelected);
    // The owner compares this with the chosen id to decide which item is marked.
    int32_t GoodsId() const { return _goodsId; }

protected:
    void Start() override;
    void UpdateView() override;

private:
    // Calls without a test, so SetData must have been given a callback.
    void OnClick(ui::Event&) { _selectedCallback(_goodsId); }

    int32_t _goodsId = 0;
    int32_t _curNum = 0;
    std::function<void(int32_t)> _selectedCallback;
};
