#pragma once

#include "client/ui/goods/GoodsOperateBase.h"

// One of the goods that an item can be exchanged for, and how often the player takes it.
class PanelBagSelectedExchangeItem : public GoodsOperateBase {
public:
    void InitPanel(int32_t goodsId, int32_t count, std::function<void()> changed);
    int32_t GoodsId() const { return _itemId; }
    int32_t Number() const { return OperateNum(); }
    void SetMaximum(int32_t number) { _maxNumber = number; }

protected:
    void OnNumberChanged() override { _changed(); }

private:
    int32_t _itemId = 0;
    std::function<void()> _changed;
};
