#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_mark.h"
#include "toolkit/widgets/Text.h"

// Who has marked a place, and why. Whoever may can take the mark away again.
class PanelViewGangMarking : public SkeinPanel {
public:
    Ref<ui::Text> Pos, Name, Des;
    void OnDeleteClick(ui::Event& event);
    void OnShareClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    void SetData(const PointMark& mark);

protected:
    void UpdateView() override;

private:
    PointMark _pointMark;
};
