#pragma once

#include "client/names.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "toolkit/widgets/Text.h"

// Short notices that float over everything and fade away.
class PanelErrMsgZone : public Component, public ISkeinPanel {
public:
    Ref<ui::Text> Message;

    // The one on the screen, else a new one.
    static Ref<PanelErrMsgZone> Instance();
    // Shown with the next frame. The same text counts once in a frame.
    void AddMessage(const std::string& text);

    void Update() override;

private:
    std::vector<std::string> _items;
};
