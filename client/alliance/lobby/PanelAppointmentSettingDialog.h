#pragma once

#include "client/alliance/JoinRule.h"
#include "client/ui/panels/SkeinPanel.h"

#include <functional>

// How the player's alliance takes new members.
class PanelAppointmentSettingDialog : public SkeinPanel {
public:
    Ref<ui::ComboBox> JoinGangTypeBox, ConditionBox;
    void OnSaveClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // The call comes once the lobby has taken the new rule.
    using Saved = std::function<void(const JoinRule& rule)>;
    void SetData(const JoinRule& rule, Saved saveCallback);

protected:
    void UpdateView() override;

private:
    JoinRule _current;
    Saved _saveCallback;
};
