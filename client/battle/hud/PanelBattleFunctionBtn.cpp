#include "client/battle/hud/PanelBattleFunctionBtn.h"

#include "client/session/GameLobbyManager.h"
#include "client/ui/NotOpenYet.h"
#include "client/ui/UIManager.h"

PANEL(PanelBattleFunctionBtn, nodes(GTechTreeBtn),
      clicks(OnSettingClick, OnLaterClick, OnSavePointClick, OnFriendClick));

void PanelBattleFunctionBtn::SetData(std::function<void()> close, std::function<void()> showPlaces,
                                     std::function<void()> showFriends)
{
    _closeCallback = std::move(close);
    _savePointCallback = std::move(showPlaces);
    _friendCallback = std::move(showFriends);
}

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

void PanelBattleFunctionBtn::OnSettingClick(ui::Event&)
{
    _closeCallback();
    UIManager::Instance()->OpenPanel("PanelSettingMain");
}

void PanelBattleFunctionBtn::OnLaterClick(ui::Event&)
{
    _closeCallback();
    ShowNotOpenYet();
}
