/*
 * Declares a row that keeps no data of its own: SetData writes its three values straight into the
 * widgets.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/Text.h"

// Goods that the nuclear city collects.
class PanelNuclearBuildResItem : public SkeinPanel {
public:
    Ref<ui::Text> GGoodsName;
    Ref<ui::RichText> GProcessValue;
    Ref<ui::Loader> GGoodsIcon;

    void SetData(int32_t goodsId, int64_t collected, int64_t needed);
};
