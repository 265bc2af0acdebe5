#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role.h"
#include "toolkit/widgets/List.h"

// All battles of a role in figures, and how often it was marked how.
class PanelDataStatistics : public SkeinPanel {
public:
    Ref<ui::List> ShowDataList;
    Ref<ui::List> EvaluationList; // the best mark is the last, but stands first
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const DataInfoBean& data);
};
