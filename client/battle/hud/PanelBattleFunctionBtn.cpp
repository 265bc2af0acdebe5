/*
 * Opens the panels behind the fold-out's buttons and keeps the mark on the technology button up to
 * date. Settings, technology, policies and the bag also call the close callback; places and
 * friends are left wholly to their own callbacks. SetData must have supplied these before a click,
 * since calling an empty std::function throws.
 */
#include "client/battle/hud/PanelBattleFunctionBtn.h"

#include "client/battle/techs/PanelTechTreeSelectMain.h"
#include "client/session/player/RoleProgress.h"
#include "client/technology/policies/PanelPolicyMain.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelBattleFunctionBtn, nodes(GTechTreeBtn),
      clicks(OnSettingClick, OnTechTreeMainClick, OnTacticMainClick, OnBagClick, OnSavePointClick, OnFriendClick));

void PanelBattleFunctionBtn::SetData(std::function<void()> close, std::function<void()> showPlaces,
                                     std::function<void()> showFriends)
{
    _closeCallback = std::move(close);
    _savePointCallback = std::move(showPlaces);
    _friendCallback = std::move(showFriends);
}

void PanelBattleFunctionBtn::Start()
{
    RoleProgress::OnTechTreeFreeTimeChanged.Add(this, &PanelBattleFunctionBtn::OnTechTreeFreeTimeChanged);
    // The event reports only changes, so the first state is fetched here.
    OnTechTreeFreeTimeChanged();
    SetStart();
}

void PanelBattleFunctionBtn::OnTechTreeFreeTimeChanged()
{
    // No free time gives page 0, any positive amount page 1.
    GTechTreeBtn->GetController("red")->SetSelectedIndex(RoleProgress::TechTreeFreeTime() > 0);
}

void PanelBattleFunctionBtn::OnSettingClick(ui::Event&)
{
    _closeCallback();
    UIManager::Instance()->OpenPanel("PanelSettingMain");
}

void PanelBattleFunctionBtn::OnTechTreeMainClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelTechTreeSelectMain>();
    _closeCallback();
}

void PanelBattleFunctionBtn::OnTacticMainClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelPolicyMain>()->SetData(false);
    _closeCallback();
}

void PanelBattleFunctionBtn::OnBagClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelBagMain");
    _closeCallback();
}
