#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// What an officer is good at, in one word. A long press tells more.
class PanelOfficerTagItem : public SkeinPanel {
public:
    Ref<ui::Loader> GTagIconLoader;
    Ref<ui::RichText> GTagNameText;

    void SetData(int32_t tagId);
};
