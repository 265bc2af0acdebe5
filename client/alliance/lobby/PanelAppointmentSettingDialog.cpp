/*
 * Lets the player edit the rule by which an alliance takes applicants. The two boxes hold the
 * edit: JoinRule fills them, shows the current rule in them and reads them back on saving.
 */
#include "client/alliance/lobby/PanelAppointmentSettingDialog.h"

#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang_join.h"

PANEL(PanelAppointmentSettingDialog, nodes(JoinGangTypeBox, ConditionBox), clicks(OnSaveClick, OnCloseClick));

void PanelAppointmentSettingDialog::SetData(const JoinRule& rule, Saved saveCallback)
{
    _current = rule;
    _saveCallback = std::move(saveCallback);
    SkeinPanel::SetData();
}

void PanelAppointmentSettingDialog::UpdateView()
{
    // The choices have to be there before the current rule can be shown among them.
    JoinRule::Fill(*JoinGangTypeBox, *ConditionBox);
    _current.ShowIn(*JoinGangTypeBox, *ConditionBox);
}

void PanelAppointmentSettingDialog::OnSaveClick(ui::Event&)
{
    const JoinRule rule = JoinRule::ReadFrom(*JoinGangTypeBox, *ConditionBox);
    Ask<LobbyGangSetApplyStrategy, LobbyRequestRes>(this, {.strategy = rule.strategy, .strategyLevel = rule.level},
                                                    [this, rule](const auto&) {
                                                        // The rule was captured by value, so the caller
                                                        // hears of it as it was sent, even if the boxes have
                                                        // changed since.
                                                        if (_saveCallback) _saveCallback(rule);
                                                        Close();
                                                    });
}
