#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

// The developers' way to a lobby, for a client that knows no gateway: from a list, or by its address.
class PanelChooseServer : public SkeinPanel {
public:
    Ref<ui::TextInput> input; // host:port
    Ref<ui::List> list;       // name@host:port

    void OnEnterClick(ui::Event& event);
    void OnClearClick(ui::Event& event);

protected:
    void Start() override;

private:
    void Connect(const std::string& address);
};
