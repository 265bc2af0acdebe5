/*
 * Keeps the numbers and marks of the battle screen up to date. ListenForStatus ties each source to
 * a refresh of fitting size: news about the player or the role redraws the whole view, while
 * battle time, ping, red points, camera layer and the mark on the city have narrower handlers.
 * UpdateView takes nothing from the events themselves but reads the present values from the
 * managers.
 */
#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/Zoom.h"
#include "client/battle/hud/PanelCharacterHead.h"
#include "client/core/Session.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/player/Reminders.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/scenes/GameManager.h"
#include "protocol/messages/ls/login_log.h"

#include <fmt/format.h>

// In milliseconds. The comparison is strict, so 500 still counts as quick and 501 as slow.
static constexpr int32_t SlowPing = 500;

void PanelCharacterHead::ListenForStatus()
{
    PlayerManager::Instance()->OnSynMainPlayer.Add(this, &PanelCharacterHead::TryUpdateView);
    GameManager::Instance()->OnSynLogicRankData.Add(this, &PanelCharacterHead::OnSynLogicRankData);
    RoleProgress::OnLobbyLogionReqEvent.Add(this, &PanelCharacterHead::TryUpdateView);
    RoleProgress::OnTechTreeFreeTimeChanged.Add(this, &PanelCharacterHead::TryUpdateView);
    // A reminder changes none of the numbers, so only the red points are refreshed and not the
    // whole view.
    Reminders::OnRemindMapChange.Add(this, [this](const auto&) { GetRedPoints().Update(); });
    TerrainCamera::Instance()->OnLayerChange.Add(this, &PanelCharacterHead::OnLayerChange);
    CommonInfoManager::Instance()->OnAffarisBuildPadChange.Add(this, &PanelCharacterHead::FreshAffarisBuildPad);
    SocketWorker::Instance()->onShowPingTitle.Add(this, &PanelCharacterHead::ShowPing);
    // The role's log is among the messages.
    SocketWorker::Listeners(UpdateRoleLog::PROTOCOL_TYPE).Add(this, [this](const qvio::Body&) {
        Panel->GetTransition("NewLog")->Play();
    });
    // Shows the value known by now, so the text need not wait for the next event.
    ShowPing(SocketWorker::Instance()->Ping());
}

void PanelCharacterHead::UpdateView()
{
    const PlayerInfo& player = PlayerManager::MainPlayer();
    LbTroops->SetText(fmt::format("{}/{}", player._curArmyNum, player._maxArmyNum));
    LbLeadPoint->SetText(fmt::format("{}/{}", player._curLeaderPower, player._maxLeaderPower));
    LbGangLeaderPoint->SetText(fmt::format("{}/{}", player._curGangLeaderPoint, GameUtils::GetGangTotalLeaderPoint()));
    UpdateGangInfo();
    FreshAffarisBuildPad();
    GetRedPoints().Update();
}

void PanelCharacterHead::OnSynLogicRankData()
{
    BattleTime->SetText(UtilityTools::TimeParseToDHOrHM(GameManager::Instance()->RankData().leftTime));
}

void PanelCharacterHead::UpdateGangInfo()
{
    // Drawing the view also writes to the session here: without a gang, the ID in the battle data
    // becomes -1 for everyone who reads it afterwards.
    if (!GameUtils::HaveGang()) Session::EnterBattleData->gangId = -1;
    JoinGang->SetIcon(GameUtils::BadgeIcon(GameUtils::HaveGang() ? Session::EnterBattleData->_badgeId : ""));
}

// The server has marked cities for the player.
void PanelCharacterHead::FreshAffarisBuildPad()
{
    // The truth value serves as the index of the page: 0 if the list is empty, 1 if it holds at
    // least one city.
    City->GetController("red")->SetSelectedIndex(!CommonInfoManager::Instance()->GetInternalAffarisBuildPads().empty());
}

RedPoints PanelCharacterHead::GetRedPoints() const
{
    // The buttons are passed by position, so their order has to match what RedPoints expects.
    return {MessageBtn, TechBtn, GOfficerBtn, JoinGang, GMoreFuncBtn};
}

// From far away the map is for plans, and what concerns single troops gives way. From the farthest there is room again.
void PanelCharacterHead::OnLayerChange(int32_t, int32_t to)
{
    SetPage("UI_Hide", to == Zoom::Far);
}

void PanelCharacterHead::ShowPing(int32_t milliseconds)
{
    PingText->SetText(fmt::format("{}ms", milliseconds));
    SetPage("color", milliseconds > SlowPing);
}
