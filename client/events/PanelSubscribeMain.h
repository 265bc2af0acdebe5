#pragma once

#include "client/ui/panels/SkeinPanel.h"

// Where players meet outside the game, as a page of the events.
class PanelSubscribeMain : public SkeinPanel {
public:
    void OnDiscordClick(ui::Event& event);
    void OnFaceBookClick(ui::Event& event);
    void OnForumClick(ui::Event& event);
};
