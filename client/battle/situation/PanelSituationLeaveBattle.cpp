#include "client/battle/situation/PanelSituationLeaveBattle.h"

#include "client/battle/situation/Leaving.h"
#include "client/battle/situation/PanelSelectArea.h"
#include "client/battle/situation/PanelSituationLeaveBattleTip.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/scenes/Game.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelSituationLeaveBattle, nodes(GAreaBtn),
      clicks(OnLeaveBattleClick, OnSelectAreaClick, OnReturnLobbyClick, OnCloseClick));

void PanelSituationLeaveBattle::OnCreate()
{
    Listen<AreaJoinRep>(&PanelSituationLeaveBattle::OnAreaJoinRep);
}

void PanelSituationLeaveBattle::Start()
{
    AskQuietly<AreaCheckReq, AreaCheckRep>(this, {}, &PanelSituationLeaveBattle::OnAreaCheckRep);
    SetStart();
}

void PanelSituationLeaveBattle::OnAreaCheckRep(const AreaCheckRep::Data& reply)
{
    const auto isFull = [](const auto& area) { return area.second->currNum >= area.second->maxNum; };
    const bool isAnyFree = reply.areaMap.empty() || !std::ranges::all_of(reply.areaMap, isFull);
    GAreaBtn->SetEnabled(isAnyFree);
    GAreaBtn->GetChild("description")->SetText(Localization::Get(isAnyFree ? "LEAVE_AREA_TEXT" : "LEAVE_AREA_FULL"));
}

// Whoever has begun elsewhere looks at that, no longer at what he has left.
void PanelSituationLeaveBattle::OnAreaJoinRep(const AreaJoinRep::Data&)
{
    SitutationManager::Instance()->HidePanel();
    Close();
}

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
