/*
 * Passes the player's answer to the callback from SetData; only a no also closes the window.
 */
#include "client/battle/situation/PanelSituationLeaveBattleTip.h"

PANEL(PanelSituationLeaveBattleTip, clicks(OnYesClick, OnNoClick));

void PanelSituationLeaveBattleTip::OnYesClick(ui::Event&)
{
    if (_callback) _callback(true);
}

void PanelSituationLeaveBattleTip::OnNoClick(ui::Event&)
{
    if (_callback) _callback(false);
    Close();
}
