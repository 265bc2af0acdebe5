#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// One message after the other; a tap shows the next.
class PanelGuideMessage : public SkeinPanel {
public:
    Ref<ui::Text> Message;
    void OnPanelClick(ui::Event& event);

    // A text key. The messages in the text are separated by ";". They belong to a step of the tutorial.
    void SetData(const std::string& key, int32_t step, std::function<void()> closed);

protected:
    void UpdateView() override;
    void OnDestroy() override;

private:
    std::vector<std::string> _messages;
    size_t _index = 0;
    int32_t _guideStep = 0;
    std::function<void()> _callback;
};
