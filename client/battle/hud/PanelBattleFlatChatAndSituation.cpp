#include "client/battle/hud/PanelBattleFlatChatAndSituation.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/chat/PanelChatLines.h"
#include "client/core/ResourceLoader.h"
#include "client/session/GameLobbyManager.h"
#include "client/session/PlayerManager.h"
#include "client/ui/NotOpenYet.h"
#include "client/ui/SkeinManager.h"
#include "client/ui/UIManager.h"
#include "config/tables/battlefield.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelBattleFlatChatAndSituation, nodes(Position, Situation, Chat, ChatLines), clicks(OnLaterClick, OnChatClick),
      controllers(vote));

void PanelBattleFlatChatAndSituation::OnCreate()
{
    using This = PanelBattleFlatChatAndSituation;
    Listen<CheckMyVoteBoxStateRep>(&This::OnCheckMyVoteBoxStateRep);
    Listen<DeclareWinVoteRep>(&This::OnDeclareWinVoteRep);
    Listen<NotifyCanDeclareWin>(&This::OnNotifyCanDeclareWin);
    Listen<LogicBattlePlotRep>(&This::OnLogicBattlePlotRep);
}

void PanelBattleFlatChatAndSituation::Start()
{
    const auto& battle = *Session::EnterBattleData;
    if (GameLobbyManager::IsPlotBattlefield(battle.battleId))
        SocketWorker::Instance()->SendProtocol<LogicBattlePlotReq>({.sceneId = battle.id});
    ChatManager::Instance()->ResetChannel(true, true);
    ChatManager::Instance()->onHasNewChanged.Add(this, &PanelBattleFlatChatAndSituation::OnHasNewChanged);
    OnHasNewChanged(0, false);
    SkeinManager::AddComponentScript<PanelChatLines>(ChatLines);
    SetStart();
}

void PanelBattleFlatChatAndSituation::LateUpdate()
{
    constexpr int32_t CHECK_RATE = 20; // frames
    if (_counter++ % CHECK_RATE != 0) return;
    const Vector3 place = TerrainCamera::Instance()->TargetLogicPos();
    Position->SetText(fmt::format("X{} Y{}", UIManager::LogicPosToUIPos(place.x), UIManager::LogicPosToUIPos(place.z)));
}

void PanelBattleFlatChatAndSituation::OnChatClick(ui::Event&)
{
    ChatManager::Instance()->OpenChat();
}

void PanelBattleFlatChatAndSituation::OnHasNewChanged(int64_t, bool)
{
    Chat->GetController("red")->SetSelectedIndex(ChatManager::Instance()->ChannelHasNew());
}

void PanelBattleFlatChatAndSituation::OnLaterClick(ui::Event&)
{
    ShowNotOpenYet();
}

// --- What there is to see in the state of the battle

void PanelBattleFlatChatAndSituation::ShowVote(int32_t state)
{
    Panel->GetController("vote")->SetSelectedIndex(state);
}

void PanelBattleFlatChatAndSituation::OnDeclareWinVoteRep(const DeclareWinVoteRep::Data& reply)
{
    if (reply.retCode == 0) ShowVote(CheckMyVoteBoxStateRep::VOTEBOX_STATE_BOX_HAS_VOTED);
}

void PanelBattleFlatChatAndSituation::OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data& notice)
{
    const Battlefield* battlefield = ResourceLoader::GetConfig<TBattlefield>().Get(Session::EnterBattleData->battleId);
    const bool isOurs = battlefield && battlefield->voteType == 1 &&
                        notice.notifyType == NotifyCanDeclareWin::NOTIFY_FIRSTGANG &&
                        notice.gangId == PlayerManager::MainPlayer()._ganId;
    ShowVote(isOurs ? CheckMyVoteBoxStateRep::VOTEBOX_STATE_HUANGGUAN
                    : CheckMyVoteBoxStateRep::VOTEBOX_STATE_NOT_START);
}

void PanelBattleFlatChatAndSituation::OnLogicBattlePlotRep(const LogicBattlePlotRep::Data& reply)
{
    const bool hasReward =
        std::ranges::any_of(reply.battlePlotReward, [](const auto& stage) { return stage.second->state == 1; });
    Situation->GetController("red")->SetSelectedIndex(hasReward);
}
