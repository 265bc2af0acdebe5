#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

namespace qv {
struct OfficerInfoNew;
}

// All that an officer does, at two levels.
class PanelOfficerEffect : public SkeinPanel {
public:
    Ref<ui::Text> GCurLevelText, GNextLevelText;
    Ref<ui::RichText> GSpecialText;
    Ref<ui::List> GEffectList;

    // `owned` is none when the role doesn't have him.
    void SetData(Shared<OfficerInfo> owned, const OfficerInfoNew& officer, int32_t level, int32_t next);

protected:
    void UpdateView() override;

private:
    Shared<OfficerInfo> _serverInfo;
    const OfficerInfoNew* officerInfoConfig = nullptr;
    int32_t _curLevel = 1, _nextLevel = 1;
};
