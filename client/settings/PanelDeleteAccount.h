#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"

// Leads in four steps to the end of the player's account. The lobby is asked at the first and at the last.
class PanelDeleteAccount : public SkeinPanel {
public:
    Ref<ui::Button> Toggle; // the player agrees
    Ref<ui::Button> ContinueBtn;

    void OnContinueClick(ui::Event& event);
    void OnToggleClick(ui::Event& event);
    void OnProtocolClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

private:
    enum Step { Question, Notice, SecondNotice, LastQuestion };
    void GoOn(int32_t answered);
};

// What the player agrees to.
class PanelDeleteAccountProtocol : public SkeinPanel {
public:
    void OnCloseClick(ui::Event& event);
};
