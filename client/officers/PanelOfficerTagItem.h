#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Loader.h"
#include "toolkit/RichText.h"

// What an officer is good at, in one word. A long press tells more.
class PanelOfficerTagItem : public SkeinPanel {
public:
    Ref<ui::Loader> GTagIconLoader;
    Ref<ui::RichText> GTagNameText;

    void SetData(int32_t tagId);
};
