#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

// A role's head in its frame. SkeinTools::LoadCharacterIcon puts it into a slot of a window.
class PanelCharacterIcon : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Loader> HeadFrame;

    // The frame is an item; 0 for none.
    void SetData(const std::string& icon, int32_t headFrame);

protected:
    void UpdateView() override;

private:
    std::string _icon;
    int32_t _headFrame = 0;
};
