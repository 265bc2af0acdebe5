#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

struct RowInfo;

// A line of an object's details.
class PanelRowContent : public SkeinPanel {
public:
    Ref<ui::Text> TitleText, NormalValueText, ExtraValueText;

    void SetData(const RowInfo& row);
};
