/*
 * A row that shows goods and reports taps by position; the owner decides whether it is selected
 * and tells it through RefreshSelectedState.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/Lists.h"
#include "toolkit/widgets/Loader.h"

// Goods to choose from.
class PanelCustomGiftPopGoodsItem : public SkeinPanel {
public:
    Ref<ui::Loader> GItemLoader;

    void SetData(int32_t pos, const config::GoodsCount& goods, std::function<void(int32_t pos)> tapped);
    // An index into CustomChoices::Of, not the row's place in the list.
    int32_t Pos() const { return _pos; }
    void RefreshSelectedState(bool isSelected) { SetPage("state", isSelected); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    int32_t _pos = 0;
    config::GoodsCount _goods;
    std::function<void(int32_t)> _tapped;
};
