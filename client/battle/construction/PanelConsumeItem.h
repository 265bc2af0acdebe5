#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// Goods that something costs, or the time that it takes.
class PanelConsumeItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> ConsumeText;

    // 0 stands for time.
    void InitData(int32_t goodsId, const std::string& consume, bool isEnough);
    static void Add(const Ref<ui::List>& costs, int32_t goodsId, const std::string& consume, bool isEnough);
};
