#include "client/battle/hud/PanelBattleFunctionBtn.h"

#include "client/session/GameLobbyManager.h"
#include "client/ui/NotOpenYet.h"

PANEL(PanelBattleFunctionBtn, nodes(GTechTreeBtn), clicks(OnLaterClick));

void PanelBattleFunctionBtn::Start()
{
    GameLobbyManager::OnTechTreeFreeTimeChanged.Add(this, &PanelBattleFunctionBtn::OnTechTreeFreeTimeChanged);
    OnTechTreeFreeTimeChanged();
    SetStart();
}

void PanelBattleFunctionBtn::OnTechTreeFreeTimeChanged()
{
    GTechTreeBtn->GetController("red")->SetSelectedIndex(GameLobbyManager::TechTreeFreeTime() > 0);
}

void PanelBattleFunctionBtn::OnLaterClick(ui::Event&)
{
    _closeCallback();
    ShowNotOpenYet();
}
