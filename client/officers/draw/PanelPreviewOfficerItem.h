#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

namespace qv {
struct OfficerInfoNew;
}

// An officer whom a draw can bring. A tap tells more.
class PanelPreviewOfficerItem : public SkeinPanel {
public:
    Ref<ui::Loader> GItemLoader;
    Ref<ui::Text> GNameText;
    void OnDetailClick(ui::Event& event);

    void SetData(const OfficerInfoNew& officer);

private:
    const OfficerInfoNew* _officer = nullptr;
};
