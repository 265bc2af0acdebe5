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
    // Shown with the next frame. A text that stands there already only stays longer.
    void AddMessage(const std::string& text) { _items.push_back(text); }

    void Update() override;

private:
    struct Told {
        std::string text;
        double time; // as Clock::Now
    };
    std::vector<std::string> _items;
    std::vector<Told> _told;
};
