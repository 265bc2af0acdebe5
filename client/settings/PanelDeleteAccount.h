#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/panels/TimeToRead.h"
#include "toolkit/widgets/Button.h"

// Leads in four steps to the end of the player's account. The lobby is asked at the first and at the last.
class PanelDeleteAccount : public SkeinPanel {
public:
    Ref<ui::Button> Toggle; // the player agrees

    void OnContinueClick(ui::Event& event);
    void OnToggleClick(ui::Event& event);
    void OnProtocolClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

private:
    enum Step { Question, Notice, SecondNotice, LastQuestion };
    void GoOn(int32_t answered);

    TimeToRead _toRead; // the button that went on deletes the account
};

// What the player agrees to.
class PanelDeleteAccountProtocol : public SkeinPanel {
public:
    void OnCloseClick(ui::Event& event);
};
