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

    void SetData(const OfficerBagBean& item, std::function<void(int32_t itemId)> selected);
    void SetSelectedState(bool isSelected) { SetPage("Contr_Selected", isSelected); }

    // When goods are lost, in milliseconds since 1970. None for those that stay, and after that time.
    static std::optional<int64_t> EndOf(const Goods& goods);

protected:
    void Start() override;
    void UpdateView() override;

private:
    OfficerBagBean GoodData;
    std::function<void(int32_t)> _selectedCallback;
};
