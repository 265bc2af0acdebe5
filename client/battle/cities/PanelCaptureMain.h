/*
 * Fills in what ArmyPicker leaves open when a ruined city is to be taken: which armies can go, how
 * their rows are made, and the text keys for the two refusals.
 */
#pragma once

#include "client/battle/troops/ArmyPicker.h"

// Which army takes a city that lies in ruins.
class PanelCaptureMain : public ArmyPicker {
public:
    void OnCaptrueClick(ui::Event& event);

    void SetData(const PickInfo& city) { SetTarget(city); }

protected:
    bool CanGo(const GroupArmy& army, const CombatWeaponInfo& weapon) const override;
    Ref<ArmyPickerItem> AddRow(const Army& army) override;
    Refusal NobodyCan() const override { return {"Panelcapture_MsgBox_Title", "Panelcapture_MsgBox_Msg", "MsgBox_OK"}; }
    Refusal AllAreAboard() const override
    {
        return {"Panelcapture_MsgBox3_Title", "Panelcapture_MsgBox3_Msg", "MsgBox_OK"};
    }
};
