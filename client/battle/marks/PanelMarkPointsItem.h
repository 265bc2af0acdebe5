/*
 * A row that takes its mark from SetData and keeps it, since both the tap and the change button
 * need it later.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_mark.h"
#include "toolkit/widgets/Text.h"

// A marked place. A tap moves the camera there.
class PanelMarkPointsItem : public SkeinPanel {
public:
    Ref<ui::Text> NameText;
    void OnChangeClick(ui::Event& event);

    void SetData(const Shared<PointMark>& mark);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnItemClick(ui::Event& event);
    Shared<PointMark> _mark;
};
