#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

namespace qv {
struct OfficerInfoNew;
}

// The player has won an officer.
class PanelAcquireOfficerDialog : public SkeinPanel {
public:
    Ref<ui::Loader> GOfficerLoader;
    Ref<ui::Text> GNameText;
    Ref<ui::RichText> GDescText;
    void OnCloseClick(ui::Event& event);

    // What follows is called when the window has closed: the next officer, for example.
    void SetData(const OfficerInfoNew& officer, std::function<void()> onClose = {});

protected:
    void UpdateView() override;

private:
    const OfficerInfoNew* _officerInfo = nullptr;
    std::function<void()> _onClose;
};
