#pragma once

#include "client/ui/boxes/PanelTip.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// A unit looks like one skin and fights with the effect of another: both, and what the effect does.
class PanelActorDetailSkinTips : public PanelTip {
public:
    Ref<ui::Loader> GSkinIcon1, GSkinIcon2; // its look, its effect
    Ref<ui::Text> GSkinName1, GSkinName2;
    Ref<ui::RichText> GDescText;

    void SetData(int32_t showSkinId, int32_t effectSkinId, Ref<ui::Container> target);

protected:
    void UpdateView() override;

private:
    int32_t _showSkinId = 0;
    int32_t _effectSkinId = 0;
    Ref<ui::Container> _target;
};
