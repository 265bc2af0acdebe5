/*
 * Shows what a rise in level during a battle has changed, old values beside new. AutoShowPanel
 * decides whether to show it and queues the opening until the interface is free; SetData then
 * stores the change and UpdateView draws it. The tick box is saved on closing and read the next
 * time a level rises.
 */
#include "client/battle/hud/PanelBattleLevelUpMain.h"

#include "client/core/Session.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Preferences.h"

PANEL(PanelBattleLevelUpMain,
      nodes(GTitleLevel, GOldMaxArmyText, GCurMaxArmyText, GOldMaxLeaderPowerText, GCurMaxLeaderPowerText,
            GOldLevelText, GCurLevelText, GSaveBtn),
      clicks(OnCloseClick), controllers(troops_state, leadership_state, adminArea_state));

static constexpr const char* NotAgain = "p_showBattleUp";

void PanelBattleLevelUpMain::AutoShowPanel(const PlayerManager::LevelUp& change)
{
    if (Preferences::GetInt(NotAgain) == 1 || !GameUtils::IsShowLevelUpInBattle()) return;
    // The change is captured by value because the function may run long after the caller has
    // returned.
    UIManager::Instance()->WhenFree("battle level", [change] {
        // The battle may have ended during the wait.
        if (!Session::Battle) return;
        const auto panel = UIManager::Instance()->AddPopupPanel<PanelBattleLevelUpMain>();
        if (!panel) return;
        panel->SetData(change);
        PopGuidePanelManager::Instance()->AddBattlePopPanel(BattlePopPanelOrder::PanelBattleLevelUpMain,
                                                            &panel->Owner());
    });
}

void PanelBattleLevelUpMain::SetData(const PlayerManager::LevelUp& change)
{
    _change = change;
    SkeinPanel::SetData();
}

void PanelBattleLevelUpMain::UpdateView()
{
    const struct {
        Ref<ui::Text> before, now;
        const char* controller;
        int32_t old, current;
    } rows[] = {{GOldMaxArmyText, GCurMaxArmyText, "troops_state", _change.oldMaxArmyNum, _change.maxArmyNum},
                {GOldMaxLeaderPowerText, GCurMaxLeaderPowerText, "leadership_state", _change.oldMaxLeaderPower,
                 _change.maxLeaderPower},
                {GOldLevelText, GCurLevelText, "adminArea_state", _change.oldLevel, _change.level}};
    for (const auto& row : rows) {
        row.before->SetText(std::to_string(row.old));
        row.now->SetText(std::to_string(row.current));
        // Page 1 marks a value that changed. A level going from 4 to 5 turns adminArea_state to 1,
        // while an army limit of 10 before and after leaves troops_state at 0.
        SetPage(row.controller, row.old != row.current);
    }
    GTitleLevel->SetText(std::to_string(_change.level));
}

void PanelBattleLevelUpMain::OnCloseClick(ui::Event&)
{
    // A ticked box is stored as 1, the value AutoShowPanel tests for; an unticked one writes 0,
    // and the panel may come again.
    Preferences::SetInt(NotAgain, GSaveBtn->IsSelected());
    Close();
}
