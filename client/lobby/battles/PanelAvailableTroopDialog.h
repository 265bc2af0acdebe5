#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// The units that can be built on a battlefield.
class PanelAvailableTroopDialog : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const std::vector<int32_t>& troopList);
};
