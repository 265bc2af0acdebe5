#pragma once

#include "client/ui/OpensWith.h"
#include "client/ui/SkeinPanel.h"
#include "toolkit/Loader.h"
#include "toolkit/RichText.h"

// A medal that somebody has shown in the chat.
class PanelMedalDetailMain : public SkeinPanel, public OpensWith<int32_t> {
public:
    Ref<ui::Loader> MedalIcon;
    Ref<ui::Text> MedalName, MedalDes, EffectLabel;
    Ref<ui::RichText> ConditionLabel;
    void OnCloseClick(ui::Event&) { Close(); }

    // The id of a medal.
    void SetData(int32_t medalId) override;
};
