#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct JumpLogic;
struct PromptWindow;
}

// Tells after the login of something new. A tap on the picture leads there.
class PanelAdvertisementGuide : public SkeinPanel {
public:
    Ref<ui::Loader> Loader;
    Ref<ui::Text> TitleText, TitleText1, Des;
    void OnLogicClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    // One that is shown once a day closes at once when it has been seen today.
    void SetData(const PromptWindow& data, std::function<void()> onClose = {});

protected:
    void UpdateView() override;

private:
    static bool CanShow();

    const PromptWindow* _data = nullptr;
    const JumpLogic* _jumpLogic = nullptr;
    std::function<void()> _onClose;
};
