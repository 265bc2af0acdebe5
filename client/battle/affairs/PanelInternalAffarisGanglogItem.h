#pragma once

#include "client/battle/affairs/GangLog.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// A line of the alliance's log, and how long ago that was.
class PanelInternalAffarisGanglogItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GTimeText;

    void SetData(const GangLog::Line& line);

protected:
    void UpdateView() override;

private:
    GangLog::Line _info;
};
