/*
 * Draws an alliance's lobby record and runs the actions on it, from joining to leaving. The record
 * is shared with whoever passed it in: the callbacks of the dialogs write changes straight into
 * it, and those for the notice and the badge redraw just their own part. A cancelled disbanding is
 * announced through OnChanged instead, which tells the listener that the record is out of date.
 */
#include "client/alliance/lobby/PanelLobbyGangDetail.h"

#include "client/alliance/Joining.h"
#include "client/alliance/PanelGangAnnouncementDialog.h"
#include "client/alliance/join/PanelChangeBadgeDialog.h"
#include "client/alliance/lobby/PanelAppointmentSettingDialog.h"
#include "client/chat/ForbidenPhaseManager.h"
#include "client/chat/mails/MailManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelGangFlag.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/gang.h"
#include "protocol/messages/lobby/common.h"

PANEL(PanelLobbyGangDetail,
      nodes(GangName, GangIdText, GangLevel, GGangExpText, ParticipationNum, FirstNum, SecondNum, ThirdNum, Rank,
            MemberNum, FoundedTime, NoticeNum, GangScoreNext, LeaderName, Notice, GangLevelProgressBar,
            GangScoreProgressBar, GangScoreIcons, GangFlag),
      clicks(OnJoinGangClick, OnSendMailClick, OnOpenGangAnnouncementClick, OnChangeBadgeClick, OnSetGangApplyClick,
             OnLeaveGangClick, OnRankClick),
      controllers(isOwner, IsNoLeague, IsFirstJoin, Disband));

void PanelLobbyGangDetail::Start()
{
    RoleProgress::OnLobbyLogionReqEvent.Add(this, &PanelLobbyGangDetail::OnLobbyLogionReqRefresh);
    SetStart();
}

void PanelLobbyGangDetail::SetData(const Shared<LobbySelfGangInfoRep::Data>& data)
{
    _data = data;
    // The lead is found by comparing names, on the stored fields and not through the accessors
    // used for display. ShowState and OnLeaveGangClick depend on the result, so it is set before
    // the redraw.
    _isGangLead = _data->_leaderName == Session::RoleData->_roleName;
    SkeinPanel::SetData();
}

void PanelLobbyGangDetail::UpdateView()
{
    ShowState();
    ShowBadge();
    ShowLevels();
    ShowNotice();
    GangName->SetText(_data->name());
    GangIdText->Fill({_data->seqId});
    LeaderName->SetText(_data->leaderName());
    Rank->SetText(std::to_string(_data->ranking));
    ParticipationNum->SetText(std::to_string(_data->enterBattleCount));
    FirstNum->SetText(ui::Format("x{0}", {_data->championNum}));
    SecondNum->SetText(ui::Format("x{0}", {_data->senondPlaceNum}));
    ThirdNum->SetText(ui::Format("x{0}", {_data->thirdPlaceNum}));
    MemberNum->SetText(ui::Format("{0}/{1}", {_data->memberCnt, _data->memberLimit}));
    // The founding time is moved from UTC to the server's time before the date is taken from it,
    // since the day can differ around midnight.
    FoundedTime->SetText(ui::Format("{0:yyyy-MM-dd}", {ui::Moment{UtilityTools::UtcToServerTime(_data->buildTime)}}));
}

void PanelLobbyGangDetail::ShowState()
{
    SetPage("isOwner", _data->id == Session::RoleData->gangId);
    // Membership is looked up in two places: the line above compares with the id in RoleData, this
    // one reads the id in EnterBattleData, where anything below 1 counts as none.
    SetPage("IsNoLeague", Session::EnterBattleData->gangId < 1);
    // A negative countdown means that no disbanding runs, while 0 still counts as pending. Only
    // the leader gets this page.
    SetPage("Disband", _isGangLead && _data->disbandCountDown >= 0 ? "pending" : "none");
    OnLobbyLogionReqRefresh();
}

void PanelLobbyGangDetail::OnLobbyLogionReqRefresh()
{
    // Reads the session and not _data, so the event may arrive before a record has been set.
    // ShowState calls this too, which keeps the page right after each redraw.
    SetPage("IsFirstJoin", Session::RoleData->firstJoinGang == 0);
}

// The score counts from the alliance's beginning, and so does what its next level takes.
void PanelLobbyGangDetail::ShowLevels()
{
    GangLevel->SetText(std::to_string(_data->level));
    GGangExpText->SetText(ui::Format("{0}/{1}", {_data->gangLevelCurExp, _data->gangLevelMaxExp}));
    GangLevelProgressBar->SetMax(_data->gangLevelMaxExp);
    GangLevelProgressBar->SetValue(_data->gangLevelCurExp);

    const int32_t scoreLevel = _data->gangFlagBean.scoreLevel;
    // Sums the rows up to and including the current level, so the row of a level holds what it
    // takes to get beyond it. With rows 0, 1 and 2 worth 100, 200 and 300 and a level of 1, the
    // target is 300, and a score of 250 fills 250 of those 300. The order of the rows does not
    // matter.
    int64_t target = 0;
    for (const LobbyGangBattlescoreLevel& row : Config<TLobbyGangBattlescoreLevel>()._data)
        if (row.level <= scoreLevel) target += row.battlescore;
    GangScoreNext->Fill({_data->accountGangScore, target});
    GangScoreProgressBar->SetMax(static_cast<double>(target));
    GangScoreProgressBar->SetValue(_data->accountGangScore);
    PanelGangFlag::UpdateScoreLevelView(GangScoreIcons, scoreLevel);
}

void PanelLobbyGangDetail::ShowBadge()
{
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(GangFlag))
        flag->SetData(_data->gangFlagBean);
}

void PanelLobbyGangDetail::ShowNotice()
{
    const std::string notice = _data->notice();
    Notice->SetText(notice);
    NoticeNum->Fill({ForbidenPhaseManager::LenStr(notice)});
}

// --- Joining, and what members do

void PanelLobbyGangDetail::OnJoinGangClick(ui::Event&)
{
    Joining::Apply(this, _data->id, _data->name(), "PanelLobbyGangDetail");
}

void PanelLobbyGangDetail::OnSendMailClick(ui::Event&)
{
    MailManager::Instance()->SendGangMail();
}

void PanelLobbyGangDetail::OnRankClick(ui::Event&)
{
    constexpr int32_t ServerChooses = 0;
    UIManager::Instance()->OpenPanel("PanelTournamentRankMain", ServerChooses);
}

// Each dialog writes into the record that it was opened for. The page may show a newer one by then.

void PanelLobbyGangDetail::OnOpenGangAnnouncementClick(ui::Event&)
{
    // The copied pointer keeps the record alive for the write, while self is tested because the
    // page can be gone when the dialog answers. ShowNotice draws from the page's present _data, so
    // an older record's text does not cover a newer one.
    UIManager::Instance()->AddPopupPanel<PanelGangAnnouncementDialog>()->SetData(
        _data->notice(), [self = Ref(this), data = _data](const std::string& notice) {
            data->_notice = notice;
            if (self) self->ShowNotice();
        });
}

void PanelLobbyGangDetail::OnChangeBadgeClick(ui::Event&)
{
    // Only the icon inside the flag's data is replaced; its score level and the rest stay as they
    // were.
    UIManager::Instance()->AddPopupPanel<PanelChangeBadgeDialog>()->SetData(
        _data->id, _data->level, _data->gangFlagBean._gangIcon,
        [self = Ref(this), data = _data](const std::string& badge) {
            data->gangFlagBean._gangIcon = badge;
            if (self) self->ShowBadge();
        });
}

void PanelLobbyGangDetail::OnSetGangApplyClick(ui::Event&)
{
    // No redraw follows, as the page shows nothing of this rule. It is written into the record so
    // that the dialog starts from it when opened again.
    UIManager::Instance()->AddPopupPanel<PanelAppointmentSettingDialog>()->SetData(
        {_data->applyStrategy, _data->applyStrategyLevel}, [data = _data](const JoinRule& rule) {
            data->applyStrategy = rule.strategy;
            data->applyStrategyLevel = rule.level;
        });
}

// --- Leaving

static void Leave(SkeinPanel* page, int64_t gangId, bool ends)
{
    Joining::Leave(page, gangId);
    const auto& own = *Session::EnterBattleData;
    // The context is set before the event is sent, as DissolveGang is not handed the alliance.
    Monitor::context.gangContext = {own.gangId, own.gangName()};
    if (ends)
        Monitor::DissolveGang();
    else
        Monitor::QuitGang(own.gangId, own.gangName(), "PanelLobbyGangDetail");
}

// Who leads an alliance can leave it only as the last one, and so ends it. That takes its time and can be taken back.
void PanelLobbyGangDetail::OnLeaveGangClick(ui::Event&)
{
    const bool isLast = _data->memberCnt == 1;
    // While a disbanding is pending, the leader's click takes it back without a question. The page
    // shows this once OnChanged has led to a new record.
    if (_isGangLead && isLast && _data->disbandCountDown >= 0)
        return Ask<CancelDisbandGangReq, LobbyRequestRes>(this, {.gangId = _data->id},
                                                          [this](const auto&) { OnChanged.Raise(); });
    // There are three cases: a plain member is asked about leaving, a leader with nobody else
    // about ending the alliance, and a leader with others is merely told. A leader with a
    // memberCnt of 5 gets GANG_LEAVE_MESSAGE3, and nothing is sent.
    const char* question = !_isGangLead ? "GANG_LEAVE_MESSAGE" : isLast ? "GANG_LEAVE_MESSAGE2" : "GANG_LEAVE_MESSAGE3";
    const ui::Marked text = Localization::Rich(question, {_data->name()});
    if (_isGangLead && !isLast) return Tell("GANG_LEAVE", text);
    // The id and the lead are copied when the question opens, so the answer goes to the alliance
    // it was asked about, even if _data has been replaced meanwhile.
    Confirm(
        this, "GANG_LEAVE", text, [this, id = _data->id, ends = _isGangLead] { Leave(this, id, ends); }, OkOrNo);
}
