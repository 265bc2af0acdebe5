#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

namespace qv {
struct OfficerInfoNew;
}

// An officer's portrait in the frame of its quality.
class PanelPartOfficer : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Loader> GFrameLoader;
    Ref<ui::Loader> GLetterIconLoader; // the letter of the quality

    void SetData(int32_t officerId, bool letterShow = true);
    // For items that have these nodes themselves. Any may be missing.
    static void Show(const OfficerInfoNew& officer, const Ref<ui::Node>& icon, const Ref<ui::Node>& frame,
                     const Ref<ui::Node>& letter = {});

protected:
    void UpdateView() override;

private:
    int32_t _officerId = 0;
    bool _letterShow = true;
};
