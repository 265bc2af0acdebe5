#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The gift packs that are on offer for the role, one a page.
class PanelConditionGiftMain : public SkeinPanel {
public:
    Ref<ui::List> GPageList, GPagePointList;
    Ref<ui::Text> GPageText;
    void OnCloseClick(ui::Event&) { Close(); }

    // The offer to begin with; without one it is the first that ends.
    void SetData(int32_t jumpShowGift);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnPageChange();

    std::vector<int32_t> _gifts; // a page each
    int32_t _current = 0;
    int32_t _read = 0; // which was reported last
};
