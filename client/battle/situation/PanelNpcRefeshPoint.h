#pragma once

#include "client/ui/panels/SkeinPanel.h"

namespace qv {
struct NpcRefresh;
}

// On the situation map: here enemies appear again and again. A new point beats.
class PanelNpcRefeshPoint : public SkeinPanel {
public:
    void SetData(const NpcRefresh& point);

protected:
    void UpdateView() override;

private:
    const NpcRefresh* _npcRefreshConfig = nullptr;
};
