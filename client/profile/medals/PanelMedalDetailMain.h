#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// A medal that somebody has shown in the chat.
class PanelMedalDetailMain : public SkeinPanel, public OpensWith<int32_t> {
public:
    Ref<ui::Loader> MedalIcon;
    Ref<ui::Text> MedalName, EffectLabel;
    Ref<ui::RichText> MedalDes, ConditionLabel;
    void OnCloseClick(ui::Event&) { Close(); }

    // The id of a medal.
    void SetData(int32_t medalId) override;
};
