#pragma once

#include "client/officers/OwnedOfficers.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

// One of the player's officers, with a button that chooses him. A tap beside it tells more.
class PanelFightSelectedOfficerItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader, GFrameLoader;
    Ref<ui::Text> GNameText, GLevelText;
    Ref<ui::ProgressBar> GExpProgress;
    void OnSelectedClick(ui::Event& event);
    void OnDetailClick(ui::Event& event);

    // `isFull`: there is no room for another one.
    void SetData(Shared<OfficerInfo> officerInfo, bool isSelected, bool isFull,
                 std::function<void(int32_t officer)> selectedOfficerCallback);

protected:
    void UpdateView() override;

private:
    Shared<OfficerInfo> _officerInfo;
    bool _isSelected = false, _isFull = false;
    std::function<void(int32_t)> _selectedOfficerCallback;
};
