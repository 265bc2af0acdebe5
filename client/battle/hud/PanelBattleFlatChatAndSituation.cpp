/*
 * Shows the map position the camera looks at, and marks the chat and situation buttons when there
 * is something to see. OnCreate registers the listeners and Start sends the question about the
 * plot, so the listeners are in place before an answer can come. After that the panel is driven by
 * messages, by the chat's event and, for the position alone, by the frames.
 */
#include "client/battle/hud/PanelBattleFlatChatAndSituation.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/situation/PanelSituationBattlePlot.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/chat/ChatManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"

#include <fmt/format.h>

PANEL(PanelBattleFlatChatAndSituation, nodes(Position, Situation, Chat), clicks(OnSituationClick, OnChatClick),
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
    // Only plot battlefields have this state to ask for. No handler is given here: the reply
    // arrives through the listener set in OnCreate.
    if (BattleKinds::IsPlotBattlefield(CurrentBattle::Id()))
        AskQuietly<LogicBattlePlotReq, LogicBattlePlotRep>(this, {.sceneId = Session::EnterBattleData->id});
    ChatManager::Channels().ResetChannel(true, true);
    ChatManager::Channels().onHasNewChanged.Add(this, &PanelBattleFlatChatAndSituation::OnHasNewChanged);
    // Sets the mark once by hand, as the event tells only of later changes. The arguments do not
    // matter, because the handler asks the channels itself.
    OnHasNewChanged(0, false);
    SetStart();
}

void PanelBattleFlatChatAndSituation::LateUpdate()
{
    constexpr int32_t CHECK_RATE = 20; // frames
    // The counter is compared before it goes up, so the text is set in the very first frame and
    // then in frames 20, 40 and so on. At 60 frames a second that is three times a second.
    if (_counter++ % CHECK_RATE != 0) return;
    const Vector3 place = TerrainCamera::Instance()->TargetLogicPos();
    const auto [x, y] = UIManager::LogicPosToUIPos(Vector2(place.x, place.z));
    Position->SetText(fmt::format("X{} Y{}", x, y));
}

void PanelBattleFlatChatAndSituation::OnChatClick(ui::Event&)
{
    ChatManager::Instance()->OpenChat();
}

void PanelBattleFlatChatAndSituation::OnHasNewChanged(int64_t, bool)
{
    // The truth value is the page: 0 without news, 1 with.
    Chat->GetController("red")->SetSelectedIndex(ChatManager::Channels().ChannelHasNew());
}

void PanelBattleFlatChatAndSituation::OnSituationClick(ui::Event&)
{
    SitutationManager::Instance()->ShowPanel(PanelSituationMain::TabName::PanelSituation);
}

// --- What there is to see in the state of the battle

void PanelBattleFlatChatAndSituation::ShowVote(int32_t state)
{
    // The state's number is used directly as the page, so the pages of the vote controller must
    // follow the numbering in the protocol.
    SetPage("vote", state);
}

void PanelBattleFlatChatAndSituation::OnDeclareWinVoteRep(const DeclareWinVoteRep::Data& reply)
{
    // Any other code leaves the page as it is.
    if (reply.retCode == 0) ShowVote(CheckMyVoteBoxStateRep::VOTEBOX_STATE_BOX_HAS_VOTED);
}

void PanelBattleFlatChatAndSituation::OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data& notice)
{
    const Battlefield* battlefield = CurrentBattle::Row();
    const bool isOurs = battlefield && battlefield->voteType == 1 &&
                        notice.notifyType == NotifyCanDeclareWin::NOTIFY_FIRSTGANG &&
                        notice.gangId == GameUtils::GangId();
    // All four conditions must hold: a known battlefield, its vote type 1, a notice of the first
    // gang, and that gang being the player's. A notice that fails one of them sets the page back
    // to not started, whatever was shown before.
    ShowVote(isOurs ? CheckMyVoteBoxStateRep::VOTEBOX_STATE_HUANGGUAN
                    : CheckMyVoteBoxStateRep::VOTEBOX_STATE_NOT_START);
}

void PanelBattleFlatChatAndSituation::OnLogicBattlePlotRep(const LogicBattlePlotRep::Data& reply)
{
    Situation->GetController("red")->SetSelectedIndex(PanelSituationBattlePlot::HasReward(reply, 0));
}
