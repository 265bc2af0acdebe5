#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A policy card: the player uses one that he has, or buys one.
class PanelPolicyCardUseItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> lblName, lblDesc;
    void OnUseBtnClick(ui::Event& event);
    void OnPurchaseBtnClick(ui::Event& event);

    void SetData(int32_t goodId, int32_t ownNum);

protected:
    void UpdateView() override;

private:
    int32_t _goodId = 0;
    int32_t _ownNum = 0;
};
