#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A policy card: the player uses one that he has, or buys one.
class PanelPolicyCardUseItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> lblName, lblDesc;
    void OnUseBtnClick(ui::Event&) { _take(false); }
    void OnPurchaseBtnClick(ui::Event& event);

    // `take` uses the card or, with true, buys it.
    void SetData(int32_t goodId, int32_t ownNum, std::function<void(bool purchase)> take);

protected:
    void UpdateView() override;

private:
    int32_t _goodId = 0;
    int32_t _ownNum = 0;
    std::function<void(bool)> _take;
};
