#pragma once

#include "client/officers/OwnedOfficers.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

// A place for an officer who fights: with him, empty, or still to be unlocked.
class PanelFightOfficerItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader, GFrameLoader;
    Ref<ui::Text> GLevelText;
    Ref<ui::ProgressBar> GExpProgress;
    void OnItemClick(ui::Event& event);
    void OnDelClick(ui::Event& event);

    // Without an officer the place is empty.
    void SetData(Shared<OfficerInfo> officerInfo, bool isLock, bool isPlan, std::function<void()> unlockedCallback,
                 std::function<void(int32_t officer)> delSelectedCallback);

protected:
    void UpdateView() override;

private:
    Shared<OfficerInfo> _officerInfo;
    bool _isLock = false, _isPlan = false;
    std::function<void()> _unlockedCallback;
    std::function<void(int32_t)> _delSelectedCallback;
};
