#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Text.h"

// One message after the other; a tap shows the next.
class PanelGuideMessage : public SkeinPanel {
public:
    Ref<ui::Text> Message;
    void OnPanelClick(ui::Event& event);

    // A text key. The messages in the text are separated by ";".
    void SetData(const std::string& key, std::function<void()> closed);

protected:
    void UpdateView() override;
    void OnDestroy() override;

private:
    std::vector<std::string> _messages;
    size_t _index = 0;
    std::function<void()> _callback;
};
