#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// What a draw can bring.
class PanelDrawOfficerPreviewMain : public SkeinPanel {
public:
    enum e_previewType : int32_t { officer, goods };

    Ref<ui::List> GItemList;
    void OnProbabilityClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // A row of the previews.
    void SetData(int32_t previewId);

private:
    int32_t _previewId = 0;
};
