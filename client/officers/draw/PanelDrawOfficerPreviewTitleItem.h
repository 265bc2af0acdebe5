#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The officers, or all else, that a draw can bring: the best first.
class PanelDrawOfficerPreviewTitleItem : public SkeinPanel {
public:
    Ref<ui::Text> GTitlLabel;
    Ref<ui::List> GOfficerItemList, GItemList;

    // A value of e_previewType.
    void SetData(int32_t previewType, std::vector<int32_t> goodsIdList);
};
