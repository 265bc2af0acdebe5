/*
 * Asks the lobby for the role afresh before offering the choice between joining and founding. If
 * the player turns out to have an alliance, the dialog gives way to the management panel.
 * Otherwise it becomes visible, as it does through the second callback, without which a failed
 * request would leave it hidden. Both buttons open PanelJoinGangMain, each on its own tab.
 */
#include "client/alliance/join/PanelJoinGangDialog.h"

#include "client/alliance/join/PanelJoinGangMain.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelJoinGangDialog, nodes(), clicks(OnJoinGangClick, OnCreatGangClick, OnCloseClick), controllers(IsFirstJoin));

void PanelJoinGangDialog::Start()
{
    SetStart();
    SetData();
    if (Session::EnterBattleData->gangId >= 1) return;
    SetPage("IsFirstJoin", Session::RoleData->firstJoinGang == 0);
    Panel->SetVisible(false);
    Ask<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(this, {}, &PanelJoinGangDialog::OnLobbySynRoleInfoRep,
                                                  [this] { Panel->SetVisible(true); });
}

// The reply isn't read here: GameUtils::HaveGang decides.
void PanelJoinGangDialog::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data&)
{
    if (!GameUtils::HaveGang()) return Panel->SetVisible(true);
    Close();
    GameUtils::OpenGangManagePanel();
}

void PanelJoinGangDialog::OnJoinGangClick(ui::Event&)
{
    Close();
    UIManager::Instance()->AddPopupPanel<PanelJoinGangMain>()->SetData(PanelJoinGangMain::EEnterType::e_join);
}

void PanelJoinGangDialog::OnCreatGangClick(ui::Event&)
{
    Close();
    UIManager::Instance()->AddPopupPanel<PanelJoinGangMain>()->SetData(PanelJoinGangMain::EEnterType::e_create);
}
