#pragma once

#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/view_protect.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// Something that raises a shield. The player has it, or buys it.
class PanelCityProtectItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GNameText, GDescText;
    void OnBuyAndUseClick(ui::Event& event);

    void SetData(const ProtectItemInfo& info, bool isInCD, std::function<void()> use);

private:
    std::function<void()> _buyCallback;
};
