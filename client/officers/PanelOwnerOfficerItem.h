#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct OfficerInfoNew;
}

// One officer among all that there are. A tap tells more.
class PanelOwnerOfficerItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader, GFrameLoader, GLetterIconLoader;
    Ref<ui::Text> GNameText, GLevelText;
    Ref<ui::ProgressBar> GExpProgress;
    void OnItemClick(ui::Event& event);

    // `owned` is none when the shown role doesn't have him.
    void SetData(const OfficerInfoNew& officer, Shared<OfficerInfo> owned, bool isOther);

protected:
    void UpdateView() override;

private:
    const OfficerInfoNew* _officer = nullptr;
    Shared<OfficerInfo> _owned;
    bool _isOther = false;
};
