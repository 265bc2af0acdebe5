#pragma once

#include "client/ui/panels/SkeinPanel.h"

// On the situation map: here enemies appear again and again. A new point beats.
class PanelNpcRefeshPoint : public SkeinPanel {
public:
    void SetData(bool isNew);

protected:
    void UpdateView() override;

private:
    bool _isNew = false;
};
