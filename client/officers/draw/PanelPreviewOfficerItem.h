#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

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
