#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/TextInput.h"

// The developers' way to a lobby, for a client that knows no gateway.
class PanelChooseServer : public SkeinPanel {
public:
    Ref<ui::TextInput> input; // host:port

    void OnEnterClick(ui::Event& event);
    void OnClearClick(ui::Event& event);

protected:
    void Start() override;
};
