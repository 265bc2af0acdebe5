#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// What the signs on the page of facilities mean.
class PanelFacilityInfoDialog : public SkeinPanel {
public:
    Ref<ui::Text> GPointDescText, GTypePointDescText, GIconDescText, GInvalidDescText;
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void UpdateView() override;
};
