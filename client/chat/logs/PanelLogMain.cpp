/*
 * Lists battle events of the role or its alliance, and opens, marks and deletes them. The data
 * comes by two paths that meet in _logData: personal events are copied from LogManager, while
 * alliance events are requested from the server and stored by the reply. UpdateView resets the
 * ticks and the detail before it draws, whereas ShowLogs redraws the rows alone. The kind to show
 * follows from _whose and the selected tab, which is why SetData sets _whose first.
 */
#include "client/chat/logs/PanelLogMain.h"

#include "client/chat/logs/PanelLogItem.h"
#include "client/chat/messages/PanelMessagesMain.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelLogMain,
      nodes(GPersonalTabCom, GGangTabCom, LogDetail, GPersonalBattleBtn, GPersonalTransportBtn, GPersonalSystemBtn,
            GItemList),
      clicks(OnBtSelectAllClick, OnBtDeleteSelectClick), controllers(tab, Detail_isShow, Tips));

void PanelLogMain::SetData(Whose whose)
{
    _whose = whose;
    SetPage("tab", IsPersonal() ? "personal" : "alliance");
    SkeinPanel::SetData();
}

void PanelLogMain::Start()
{
    _panelLogDetail = SkeinManager::AddComponentScript<PanelLogDetail>(LogDetail);
    // Both tab bars are wired at once, since SetData can switch the panel between them later.
    for (const auto& tabs : {GPersonalTabCom, GGangTabCom})
        tabs->GetController("tab")->onChange.Add(this, [this](ui::Event&) {
            UpdataList();
            GItemList->GetScroll()->ScrollToTop();
        });
    Listen<DelGangRoleLogRes>(&PanelLogMain::OnDelGangRoleLogRes);
    UpdataList();
    SetStart();
}

void PanelLogMain::OnEnable()
{
    TryUpdateView();
}

LogType PanelLogMain::GetServerLogType() const
{
    using enum LogType;
    // The order has to match the tabs of each bar, because the selected index picks the entry:
    // index 2 is RoleSystem for the role and GangBuild for the alliance. An index past the end
    // gives None.
    static const std::vector<LogType> personal{RoleAttack, RoleTransport, RoleSystem};
    static const std::vector<LogType> alliance{GangResource, GangTransport, GangBuild,
                                               GangArmy,     GangAttack,    GangSystem};
    const size_t tab = (IsPersonal() ? GPersonalTabCom : GGangTabCom)->GetController("tab")->GetSelectedIndex();
    const auto& types = IsPersonal() ? personal : alliance;
    return tab < types.size() ? types[tab] : None;
}

void PanelLogMain::UpdataList()
{
    // Alliance events aren't stored in LogManager, so they are asked for again on each change of
    // tab.
    if (!IsPersonal()) return SetProtocol();
    if (const auto manager = LogManager::Instance()) _logData = manager->GetLogList(GetServerLogType());
    TryUpdateView();
}

void PanelLogMain::SendProtocol()
{
    AskToShow<GangLogListReq, GangLogListRes>(
        this, {.gangId = GameUtils::GangId(), .type = static_cast<int32_t>(GetServerLogType())},
        &PanelLogMain::OnGangLogListRes);
}

void PanelLogMain::OnGangLogListRes(const GangLogListRes::Data& reply)
{
    _logData = reply.logs;
    UpdateAfterProtocol();
}

// Others of the alliance have deleted them.
void PanelLogMain::OnDelGangRoleLogRes(const DelGangRoleLogRes::Data& reply)
{
    if (IsPersonal()) return;
    // Ids that aren't in the shown list have no effect, so the message may concern another tab.
    std::erase_if(_logData, [&](const auto& log) { return std::ranges::find(reply.ids, log->id) != reply.ids.end(); });
    TryUpdateView();
}

void PanelLogMain::UpdateView()
{
    // Old ticks could refer to events that are no longer listed. They go before the rows are
    // drawn, as each row reads its tick from here.
    _ticks = {};
    // This runs the callback from DetailClickCallback, which brings back the list page.
    _panelLogDetail->OnCloseDetailClick();
    if (IsPersonal()) UpdateMyLogNum();
    SetPage("Tips", !_logData.empty());
    ShowLogs();
}

void PanelLogMain::ShowLogs()
{
    SetGListRows<PanelLogItem>(
        GItemList, _logData.size(), [this, logs = _logData, type = GetServerLogType()](auto& item, int32_t index) {
            item.SetData(logs[index], type, _ticks, [this](const Shared<qv::Log>& log) { DetailClickCallback(log); });
        });
}

static void SetUnReadNum(const Ref<ui::Button>& button, int32_t unread)
{
    button->GetController("RedPoint_IsShow")->SetSelectedPage(unread > 0 ? "number" : "none");
    // 99 is still shown as a number, 100 becomes "99+".
    button->GetChild("red_number")->SetText(unread > 99 ? "99+" : std::to_string(unread));
}

void PanelLogMain::UpdateMyLogNum()
{
    const auto manager = LogManager::Instance();
    if (!manager) return;
    // The counts come from the manager because _logData holds just the selected tab, while all
    // three buttons need a figure.
    SetUnReadNum(GPersonalBattleBtn, manager->GetUnReadNum(LogType::RoleAttack));
    SetUnReadNum(GPersonalTransportBtn, manager->GetUnReadNum(LogType::RoleTransport));
    SetUnReadNum(GPersonalSystemBtn, manager->GetUnReadNum(LogType::RoleSystem));
    if (const auto centre = PanelMessagesMain::Instance()) centre->SetPersonalLogPoint();
}

void PanelLogMain::DetailClickCallback(const Shared<qv::Log>& log)
{
    SetPage("Detail_isShow", "detail");
    _panelLogDetail->SetData(LogText(*log), [this] { SetPage("Detail_isShow", "list"); });
    // For a personal event the manager holds the same object, so its unread count has already
    // dropped when UpdateMyLogNum reads it.
    log->isRead = true;
    SocketWorker::Instance()->SendProtocol<ReadRoleLog>({.roleId = PlayerManager::MainPlayer()._id, .id = log->id});
    if (IsPersonal()) UpdateMyLogNum();
    // A full UpdateView would close the detail that has just been opened and drop the ticks.
    ShowLogs();
}

// --- Deleting one's own

void PanelLogMain::OnBtSelectAllClick(ui::Event&)
{
    std::set<int32_t> all;
    for (const auto& log : _logData)
        all.insert(log->id);
    _ticks.Toggle(std::move(all));
    ShowLogs();
}

void PanelLogMain::OnBtDeleteSelectClick(ui::Event&)
{
    if (!IsPersonal()) return;
    DelRoleLogReq::Data request;
    // The ids are gathered from the shown list, so a tick without a listed event is never sent.
    for (const auto& log : _logData)
        if (_ticks.Has(log->id)) request.ids.push_back(log->id);
    if (request.ids.empty()) return;
    // The kind is captured when the request is sent, since the player may change tabs before the
    // reply comes.
    Ask<DelRoleLogReq, DelRoleLogRes>(
        this, request, [this, type = GetServerLogType()](const auto& reply) { OnDelRoleLogRes(reply, type); });
}

void PanelLogMain::OnDelRoleLogRes(const DelRoleLogRes::Data& reply, LogType type)
{
    if (const auto manager = LogManager::Instance()) manager->DeleteLogList(reply.ids, type);
    // The list is read again for the tab that is selected now, which may not be the one that lost
    // events.
    UpdataList();
}
