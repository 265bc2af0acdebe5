/*
 * Sends each click to its way out, and only leaving for good first passes through a second window,
 * whose yes sends QuitBattlefieldReq.
 */
#include "client/battle/situation/PanelSituationLeaveBattle.h"

#include "client/battle/situation/Leaving.h"
#include "client/battle/situation/PanelSelectArea.h"
#include "client/battle/situation/PanelSituationLeaveBattleTip.h"
#include "client/session/scenes/Game.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelSituationLeaveBattle, clicks(OnLeaveBattleClick, OnSelectAreaClick, OnReturnLobbyClick, OnCloseClick));

void PanelSituationLeaveBattle::OnLeaveBattleClick(ui::Event&)
{
    // The question outlives this click and perhaps this window, so the callback holds a Ref and
    // checks it before it uses the window.
    UIManager::Instance()->AddPopupPanel<PanelSituationLeaveBattleTip>()->SetData([window = Ref(this)](bool leaves) {
        if (window) window->OnIntoBattleConfirm(leaves);
    });
}

void PanelSituationLeaveBattle::OnIntoBattleConfirm(bool leaves)
{
    // A no sends nothing.
    if (leaves) Ask<QuitBattlefieldReq, QuitBattlefieldRes>(this, {}, EvenRefused(&ShowQuitAnswer));
}

void PanelSituationLeaveBattle::OnSelectAreaClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelSelectArea>();
}

void PanelSituationLeaveBattle::OnReturnLobbyClick(ui::Event&)
{
    Game::ReturnLobby();
}

void PanelSituationLeaveBattle::OnCloseClick(ui::Event&)
{
    Close();
}
