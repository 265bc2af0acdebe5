#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// How likely a draw brings what.
class PanelProbabilityMain : public SkeinPanel {
public:
    enum e_probaType : int32_t { total, detail };
    struct ProbaInfo {
        std::string title, value;
    };

    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    // A row of the previews.
    void SetData(int32_t previewId);
};
