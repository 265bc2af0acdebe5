#pragma once

#include "client/ui/boxes/PanelTip.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

namespace qv {
struct TechSkinInfo;
}

// What a unit's skin does. Opened by UIManager::ShowSingleSkinTips.
class PanelSingleSkinTips : public PanelTip {
public:
    Ref<ui::Loader> GSkinIcon;
    Ref<ui::Text> GSkinName;
    Ref<ui::RichText> GDescText;

    // A skin of one unit, or for -1 the first one with that number. None, with an error in the log, when there is no
    // such skin.
    static const TechSkinInfo* FindSkin(int32_t skinId, int32_t techId);

    void SetData(int32_t skinId, Ref<ui::Container> target, int32_t techId);

protected:
    void UpdateView() override;

private:
    int32_t _skinId = 0;
    int32_t _techId = -1;
    Ref<ui::Container> _target;
};
