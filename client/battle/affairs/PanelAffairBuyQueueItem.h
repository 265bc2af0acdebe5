/*
 * A row for one kind of goods, whose owner decides through a callback what a click does.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// Goods of which the player has some, or can buy one.
class PanelAffairBuyQueueItem : public SkeinPanel {
public:
    Ref<ui::Text> Name, Des;
    Ref<ui::Loader> goods;
    // Both buttons run the same callback. SetData must have given one, since calling an empty
    // std::function throws.
    void OnBuyClick(ui::Event&) { _callback(); }
    void OnUseClick(ui::Event&) { _callback(); }

    void SetData(int32_t goodId, int32_t num, std::function<void()> callback);

protected:
    void UpdateView() override;

private:
    int32_t _goodId = 0, _num = 0;
    std::function<void()> _callback;
};
