#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <optional>

namespace qv {
struct Goods;
}

// One kind of goods in the bag.
class PanelBagGoods : public SkeinPanel {
public:
    Ref<ui::Loader> CommonGoodLoader;
    Ref<ui::Text> LimitTimeText;

    // `over` is called when the time has come at which the goods are lost.
    void SetData(const OfficerBagBean& item, std::function<void(int32_t itemId)> selected, std::function<void()> over);
    void SetSelectedState(bool isSelected) { SetPage("Contr_Selected", isSelected); }

    // That time, in milliseconds since 1970. None for goods without one, and after it.
    static std::optional<int64_t> EndOf(const Goods& goods);

protected:
    void Start() override;
    void UpdateView() override;

private:
    OfficerBagBean GoodData;
    std::function<void(int32_t)> _selectedCallback;
    std::function<void()> _refreshPanelCallback;
};
