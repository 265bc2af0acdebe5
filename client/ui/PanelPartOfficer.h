#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Loader.h"

// An officer's portrait in the frame of its quality.
class PanelPartOfficer : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Loader> GFrameLoader;
    Ref<ui::Loader> GLetterIconLoader; // the letter of the quality

    void SetData(int32_t officerId, bool letterShow = true);

protected:
    void UpdateView() override;

private:
    int32_t _officerId = 0;
    bool _letterShow = true;
};
