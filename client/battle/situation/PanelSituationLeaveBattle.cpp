#include "client/battle/situation/PanelSituationLeaveBattle.h"

#include "client/battle/situation/Leaving.h"
#include "client/battle/situation/PanelSelectArea.h"
#include "client/battle/situation/PanelSituationLeaveBattleTip.h"
#include "client/session/scenes/Game.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelSituationLeaveBattle, clicks(OnLeaveBattleClick, OnSelectAreaClick, OnReturnLobbyClick, OnCloseClick));

void PanelSituationLeaveBattle::OnLeaveBattleClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelSituationLeaveBattleTip>()->SetData([window = Ref(this)](bool leaves) {
        if (window) window->OnIntoBattleConfirm(leaves);
    });
}

void PanelSituationLeaveBattle::OnIntoBattleConfirm(bool leaves)
{
    // The windows may be closed when the answer comes. The choice of an area tells it by itself.
    const auto told = [](const QuitBattlefieldRes::Data& answer) {
        if (!UIManager::Instance()->FindPopup<PanelSelectArea>()) ShowQuitAnswer(answer);
    };
    if (leaves) Ask<QuitBattlefieldReq, QuitBattlefieldRes>(UIManager::Instance().Get(), {}, EvenRefused(told));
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
