/*
 * Shows the state of the battle and runs the vote on victory or on more time. The vote's details
 * reach OnVoteDetail as a message the panel listens for, whoever asked; they are kept in _data
 * with the time of arrival in _told, and the view is redrawn from both. Score and alliance rank
 * come from two requests of their own, sent whenever the panel is enabled. Countdowns that run out
 * ask for the details again, so the next reply moves the panel on to its next state.
 */
#include "client/battle/situation/PanelSituation.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/detail/PanelBuffItem.h"
#include "client/battle/situation/PanelSituationDialog.h"
#include "client/battle/situation/PanelSituationLeaveBattle.h"
#include "client/battle/situation/PanelSituationMapMain.h"
#include "client/battle/situation/PanelSpecialProduct.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/battle/view/BattleBuffManager.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/TimeText.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/GreyToRead.h"
#include "client/ui/people/PanelGangFlag.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"

#include <algorithm>

PANEL(PanelSituation,
      nodes(BattleTime, PersonRank, PersonScore, GangRank, BuffList, ProductIcon, ProductNum, InputX, InputY,
            MapMainCom, FirstGangName, StartVoteTime, GangFlag, VotingGangName, GVoterYesCount, GVoterNoCount,
            GVoterYesPercent, GVoterNoPercent, GMyVoterText, GVoteTimeText, Tip, GVoterPercentCent, VoteYesBtn,
            VoteNoBtn),
      clicks(OnJumpClick, OnSituationHelpClick, OnVoteWinButtonClick, OnVoteYesClick, OnVoteNoClick,
             OnLevelBattleClick),
      controllers(Voting, Victory, voterState, Buff_State, Produce_show));

// voteType of DeclareWinInfoRep.
enum VoteOn : int32_t { Victory = 1, MoreTime = 2 };

static constexpr const char* Unknown = "--";

// Serves the running countdowns as well as the extension's length. Anything below one second reads
// as zero seconds, so a time that has passed never shows as negative.
static std::string TimeLeft(int64_t seconds)
{
    return seconds < 1 ? TimeText({{0, 'S'}}) : Utility::SecondsToTimeLeftString(static_cast<double>(seconds));
}

static bool IsVoting(const DeclareWinInfoRep::Data& data)
{
    // A vote on more time counts as running whatever its voteState says; one on victory has to
    // have started.
    return data.voteType == MoreTime || data.voteState != DeclareWinInfoRep::VOTE_STATE_NOT_START;
}

// --- What the servers tell

// A time may run out below the battle's result, where nobody waits for it.
void PanelSituation::SendVoteDetail()
{
    // Static and sent in the name of PanelSituationMain, so a countdown can call it without
    // holding on to this panel. No handler is given: the answer arrives through Listen.
    AskQuietly<DeclareWinInfoReq, DeclareWinInfoRep>(PanelSituationMain::Instance().Get());
}

void PanelSituation::OnCreate()
{
    Listen<DeclareWinInfoRep>(&PanelSituation::OnVoteDetail);
}

void PanelSituation::Start()
{
    SetPage("Produce_show", GameUtils::IsShowProduceGoods());
    SkeinManager::AddComponentScript<PanelSituationMapMain>(MapMainCom);
    SetStart();
}

void PanelSituation::OnEnable()
{
    AskToShow<LogicAllMemberRankReq, LogicAllMemberRankRep>(this, {}, &PanelSituation::OnLogicAllMemberRankRep);
    AskToShow<LogicGangRankReq, LogicGangRankRep>(this, {}, &PanelSituation::OnLogicGangRankRep);
}

void PanelSituation::OnVoteDetail(const Shared<DeclareWinInfoRep::Data>& reply)
{
    // They come under the finger that declares victory, also when somebody else was faster.
    if (_data && !IsVoting(*_data) && IsVoting(*reply)) GreyToRead(*this, {VoteYesBtn, VoteNoBtn});
    // Must follow the check above, which compares the former state with the new one to notice that
    // a vote has just begun.
    _data = reply;
    // Has to be set before the view is redrawn, because CountDown adds the reply's remaining times
    // to it.
    _told = ServerClock::Now();
    SetData();
}

void PanelSituation::OnLogicAllMemberRankRep(const LogicAllMemberRankRep::Data& reply)
{
    const auto own = std::ranges::find(reply.allMemberList, PlayerManager::MainPlayer()._id,
                                       [](const auto& member) { return member->roleId; });
    // A player missing from the list gets "--" and not a score of 0.
    PersonScore->SetText(own == reply.allMemberList.end() ? Unknown : std::to_string((*own)->totalScore));
}

void PanelSituation::OnLogicGangRankRep(const LogicGangRankRep::Data& reply)
{
    const auto own =
        std::ranges::find(reply.gangRankInfoList, GameUtils::GangId(), [](const auto& gang) { return gang->gangId; });
    GangRank->SetText(own == reply.gangRankInfoList.end() ? Unknown : std::to_string((*own)->rank));
}

// --- What shows

void PanelSituation::UpdateView()
{
    PanelSpecialProduct::ShowHeld(ProductIcon, ProductNum, false);
    ShowBuffs();
    // The empty function means that nothing is asked when the battle's time is up.
    CountDown(BattleTime, _data->battleTime, {});
    PersonRank->SetText(_data->selfRank >= 1 ? std::to_string(_data->selfRank) : Unknown);
    // Both are stopped and emptied first, since the branches below start them just under certain
    // conditions. Otherwise a countdown of the former state would run on and overwrite the text.
    for (const Ref<ui::Text>& time : {StartVoteTime, GVoteTimeText}) {
        Countdown::Stop(time);
        time->SetText("");
    }
    const bool isVoting = IsVoting(*_data);
    SetPage("Voting", isVoting);
    if (isVoting)
        ShowVote();
    else
        ShowLeader();
}

void PanelSituation::ShowBuffs()
{
    SetPage("Buff_State", !BattleBuffManager::Instance()->BuffInfoList().empty());
    PanelBuffItem::ShowInForce(BuffList);
}

void PanelSituation::ShowFlag()
{
    SkeinManager::CreateGLoaderObject<PanelGangFlag>(GangFlag)->SetData(_data->firstGangFlag);
}

void PanelSituation::ShowLeader()
{
    const bool hasLeader = _data->firstGangId >= 1;
    // Without hasLeader, a firstGangId of 0 would match a GangId of 0 and pass for the player's
    // own lead.
    const bool isOurs = hasLeader && _data->firstGangId == GameUtils::GangId();
    FirstGangName->SetText(hasLeader ? _data->firstGangName() : Unknown);
    // The page for declaring victory needs both: the player's alliance leads, and the waiting time
    // is over.
    SetPage("Victory", isOurs && _data->canDeclareTimeRemain <= 0);
    // At the end of the wait the details are asked for again; the reply then opens the page set
    // above.
    if (_data->canDeclareTimeRemain > 0) CountDown(StartVoteTime, _data->canDeclareTimeRemain, SendVoteDetail);
    ShowFlag();
}

void PanelSituation::ShowVote()
{
    // Milliseconds become whole seconds, so 90,500 counts as 90.
    const std::string moreTime = TimeLeft(_data->voteExtendTime / 1000);
    if (_data->voteType == Victory) {
        ShowFlag();
        VotingGangName->SetText(_data->firstGangName());
    } else {
        VotingGangName->SetText(Localization::Get("panelsituation_voteExtendTime") + " +" + moreTime);
    }
    const double yes = ShareOf(_data->yesVoterCnt);
    GVoterYesCount->SetText(std::to_string(_data->yesVoterCnt));
    GVoterNoCount->SetText(std::to_string(_data->noVoterCnt));
    GVoterYesPercent->Fill({yes});
    GVoterNoPercent->Fill({ShareOf(_data->noVoterCnt)});
    // The bar takes the exact quotient while the texts use the share cut to one decimal: 1 of 3
    // gives 33.33... here and 33.3 there. Without voters it stays at 0 instead of dividing by
    // zero.
    GVoterPercentCent->SetValue(_data->totalVoterCnt > 0 ? 100.0 * _data->yesVoterCnt / _data->totalVoterCnt : 0);
    GMyVoterText->Fill({_data->myVoterCnt, ShareOf(_data->myVoterCnt)});
    // The value picks a page, so one outside None to No is pulled back to the nearest.
    SetPage("voterState", std::clamp<int32_t>(_data->selfVoteState, None, No));

    // The share is measured against totalVoterCnt, so with 100 voters and a need of 60 it takes 60
    // yes votes, however few voted no.
    const bool isDecided = yes >= _data->winNeedPercent;
    if (_data->voteType == Victory)
        Tip->SetText(Localization::Get("panelSituation_labeltishi"));
    else if (isDecided)
        Tip->SetText(ui::Format(Localization::Get("panelSituation_toupiaoyijieshu"), {moreTime}));
    else
        Tip->SetText(Localization::Get("panelSituation_toupiaoshangweikaishi"));
    // After a decision both times stay blank, as UpdateView has emptied them.
    if (isDecided) return;
    if (_data->nextRefreshTime > 0) CountDown(GVoteTimeText, _data->nextRefreshTime, SendVoteDetail);
    if (_data->canDeclareTimeRemain > 0) CountDown(StartVoteTime, _data->canDeclareTimeRemain, SendVoteDetail);
}

void PanelSituation::CountDown(const Ref<ui::Text>& text, int64_t timeLeft, std::function<void()> over) const
{
    // Counts to a fixed end and not from the moment of drawing. If the reply came at 1000 with 600
    // left, the end is 1600, even when the view is redrawn at 1300.
    Countdown::Show(text, _told + timeLeft, std::move(over), TimeLeft);
}

// With one decimal, cut off.
double PanelSituation::ShareOf(int32_t voters) const
{
    const int64_t all = _data->totalVoterCnt;
    // For 2 of 3 voters, 2000 / 3 is cut to 666 and gives 66.6. The product is taken in 64 bits,
    // since 32 would overflow from 2,147,484 voters on.
    return all > 0 ? static_cast<double>(voters * int64_t{1000} / all) / 10 : 0;
}

// --- What the player does

void PanelSituation::OnVoteWinButtonClick(ui::Event&)
{
    // The answer to the declaration isn't used itself; the details are fetched anew to show the
    // vote.
    Ask<DeclareWinReq, DeclareWinRep>(this, {}, [this](const auto&) { SendVoteDetail(); });
}

void PanelSituation::OnVoteYesClick(ui::Event&)
{
    Vote(Yes);
}

void PanelSituation::OnVoteNoClick(ui::Event&)
{
    Vote(No);
}

void PanelSituation::Vote(Choice choice)
{
    // The enum's values go to the server as they are and also number the pages of "voterState", so
    // their order must not change.
    Ask<DeclareWinVoteReq, DeclareWinVoteRep>(this, {.voteType = choice, .voteGangId = _data->firstGangId},
                                              [this, choice](const auto&) {
                                                  // Marked after the server has answered, and written
                                                  // into _data so that redrawing from the same reply
                                                  // keeps the choice. The counts of votes stay as they
                                                  // are until the next details arrive.
                                                  _data->selfVoteState = choice;
                                                  SetPage("voterState", choice);
                                              });
}

void PanelSituation::OnJumpClick(ui::Event&)
{
    const auto x = config::ReadInt(InputX->GetText()), y = config::ReadInt(InputY->GetText());
    // Tests whether a number could be read, not its value: 0 is a valid coordinate.
    if (!x || !y) return Tell("POSITION_INPUT_ERR_EMPTY");
    TerrainCamera::Instance()->LookAtLogicPos({UIManager::UIPosToLogicPos(*x), 0, UIManager::UIPosToLogicPos(*y)});
    Monitor::DirectOnMiniMap();
    // Gives the view free for the place the camera has just gone to.
    SitutationManager::Instance()->HidePanel();
}

void PanelSituation::OnSituationHelpClick(ui::Event&)
{
    const Battlefield* battlefield = CurrentBattle::Row();
    // Without the battlefield's row there is no memberType to explain, so no dialog opens.
    if (battlefield) UIManager::Instance()->AddPopupPanel<PanelSituationDialog>()->SetData(battlefield->memberType);
}

void PanelSituation::OnLevelBattleClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelSituationLeaveBattle>();
}
