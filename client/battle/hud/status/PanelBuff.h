#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// What helps or hinders the player on this battlefield: one row, or three when the player has unfolded it.
class PanelBuff : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    void OnArrowClick(ui::Event& event);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void FitHeight();

    float _rowHeight = 0;
};
