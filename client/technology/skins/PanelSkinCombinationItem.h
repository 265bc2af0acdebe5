#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

// A skin of a set. A tap tells more of it.
class PanelSkinCombinationItem : public SkeinPanel {
public:
    Ref<ui::Loader> GSkinIcon;

    void SetData(int32_t skinId);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClick(ui::Event& event);

    int32_t _skinId = 0;
};
