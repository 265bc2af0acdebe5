#pragma once

#include "client/ui/panels/SkeinPanel.h"

// Marks a territory that was fought for, the larger the more was lost.
class PanelAreaBattleSign : public SkeinPanel {
public:
    void SetData(int64_t dead, Vector2 place);

protected:
    void UpdateView() override;

private:
    int64_t _dead = 0;
    Vector2 _place{};
};
