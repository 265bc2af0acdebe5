#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/TextInput.h"

// The developers' login, by a name and a password in place of an account.
class PanelDebugLogin : public SkeinPanel {
public:
    Ref<ui::TextInput> userName, userPsw;

    void OnConfirmClick(ui::Event& event);

protected:
    void Start() override;
};
