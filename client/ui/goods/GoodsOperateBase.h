#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/TextInput.h"

namespace qv {
struct Goods;
}

// Base of the windows in which the player says how many of an item to use, sell or buy.
class GoodsOperateBase : public SkeinPanel {
public:
    Ref<ui::Loader> GoodIconLoader;
    Ref<ui::TextInput> InputText;
    void OnSubtractionClick(ui::Event&) { SetNumber(OperateNum() - 1.0); }
    void OnAddClick(ui::Event&) { SetNumber(OperateNum() + 1.0); }
    void OnMaxClick(ui::Event&) { SetNumber(_maxNumber); }

    // What a number field holds: 0 when that is no number.
    static int32_t ReadNumber(const Ref<ui::TextInput>& input);

protected:
    // `itemNum` is shown with the icon.
    void InitPanel(int32_t itemId, int32_t itemNum, int32_t minNumber, int32_t maxNumber, bool isUseMaxNumber);
    int32_t OperateNum() const;
    // After each change, by the player's typing too.
    virtual void OnNumberChanged() {}

    const Goods* _goodsConfig = nullptr;
    int32_t _minNumber = 0;
    int32_t _maxNumber = 0;

private:
    void SetNumber(double wanted);
};
