#pragma once

#include "client/battle/emotes/PanelExpressionIconItem.h"
#include "toolkit/widgets/Text.h"

// An emote that is a few words.
class PanelExpressionDialogItem : public PanelExpressionIconItem {
public:
    Ref<ui::Text> GContentText;

protected:
    void UpdateView() override;
};
