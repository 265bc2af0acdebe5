#include "client/alliance/lobby/PanelLobbyGangLog.h"

#include "client/alliance/lobby/PanelLobbyGangLogItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelLobbyGangLog, nodes(ItemList, TabCom, LogDetail), clicks(OnBtSelectAllClick, OnBtDeleteSelectClick),
      controllers(Detail_isShow, Delete_IsAvailable, SelectAll_State, SelectAll_IsAvaliable, Tips));

void PanelLobbyGangLog::SetData(bool isLeader)
{
    // News of the alliance leave alone what the chief has ticked.
    if (std::exchange(_isLeader, isLeader) != isLeader) TryUpdateView();
}

// Something may have been done since the player was here.
void PanelLobbyGangLog::OnEnable()
{
    SkeinPanel::OnEnable();
    if (IsStart()) Request();
}

void PanelLobbyGangLog::Start()
{
    TabCom->GetController("Tab_Change")->onChange.Add(this, [this](ui::Event&) { OnTabChange(); });
    _panelLogDetail = SkeinManager::AddComponentScript<PanelLogDetail>(LogDetail);
    SkeinPanel::SetData();
    SetStart();
    Request();
}

void PanelLobbyGangLog::OnTabChange()
{
    SetPage("Detail_isShow", "list");
    _items.clear(); // nothing is ticked
    TryUpdateView();
    ItemList->GetScroll()->ScrollToTop();
    Request();
}

void PanelLobbyGangLog::Request()
{
    const int32_t type = ShowsAll() ? 1 : ShownType();
    AskToShow<LobbyGangLogListReq, LobbyGangLogListRep>(
        this, {.gangId = Session::RoleData->gangId, .type = type},
        [this, type](const LobbyGangLogListRep::Data& reply) { Take(type, reply.logs); });
}

void PanelLobbyGangLog::Take(int32_t type, const Logs& logs)
{
    const auto idOf = [](const auto& log) { return log->id; };
    const Logs* known = _allData.Get(type);
    if (!known || !std::ranges::equal(*known, logs, {}, idOf, idOf)) {
        _allData[type] = logs;
        if (ShowsAll() || type == ShownType()) TryUpdateView();
    }
    // The first one leads to the others, also when it is asked for anew.
    if (const int32_t next = type + 1; ShowsAll() && next < AllTypes())
        Ask<LobbyGangLogListReq, LobbyGangLogListRep>(
            this, {.gangId = Session::RoleData->gangId, .type = next},
            [this, next](const LobbyGangLogListRep::Data& reply) { Take(next, reply.logs); }, {}, NetChannelType::Lobby,
            Asking::Quietly);
}

PanelLobbyGangLog::Logs PanelLobbyGangLog::ShownLogs() const
{
    Logs shown;
    for (const auto& [type, logs] : _allData)
        if (ShowsAll() || type == ShownType()) shown.insert(shown.end(), logs.begin(), logs.end());
    return shown;
}

void PanelLobbyGangLog::UpdateView()
{
    _isSelectAll = false;
    SetPage("SelectAll_State", _isSelectAll);
    SetPage("SelectAll_IsAvaliable", _isLeader);
    const Logs ticked = Ticked(), logs = ShownLogs();
    const int32_t first = _items.empty() ? 0 : _items.front()->LogInfo()->id;
    _items.clear();
    SkeinTools::SetGListData<PanelLobbyGangLogItem>(
        ItemList, logs, [&](auto& item, const Shared<LobbyLog>& log, int32_t index) {
            item.SetData(
                index, log, _isLeader, [this] { OnItemToggleClick(); },
                [this](const Shared<LobbyLog>& tapped) { OnItemClick(tapped); });
            item.Toggle->SetSelected(std::ranges::count(ticked, log->id, [](const auto& each) { return each->id; }) >
                                     0);
            _items.push_back(Ref(&item));
        });
    const auto known = std::ranges::find(logs, first, [](const auto& log) { return log->id; });
    if (known != logs.end()) KeepPlace(ItemList, known - logs.begin());
    const bool isKnown = ShowsAll() ? std::ssize(_allData) == AllTypes() - 1 : bool(_allData.Get(ShownType()));
    SetPage("Tips", !isKnown || !_items.empty());
    OnItemToggleClick();
}

void PanelLobbyGangLog::OnItemClick(const Shared<LobbyLog>& log)
{
    SetPage("Detail_isShow", "detail");
    _panelLogDetail->SetData(LogText(*log), [this] { SetPage("Detail_isShow", "list"); });
}

// --- The chief deletes

PanelLobbyGangLog::Logs PanelLobbyGangLog::Ticked() const
{
    Logs ticked;
    for (const auto& item : _items)
        if (item->Toggle->IsSelected()) ticked.push_back(item->LogInfo());
    return ticked;
}

void PanelLobbyGangLog::OnItemToggleClick()
{
    SetPage("Delete_IsAvailable", _isLeader && !Ticked().empty());
}

void PanelLobbyGangLog::OnBtSelectAllClick(ui::Event&)
{
    _isSelectAll = !_isSelectAll;
    for (const auto& item : _items)
        item->Toggle->SetSelected(_isSelectAll);
    SetPage("SelectAll_State", _isSelectAll);
    OnItemToggleClick();
}

void PanelLobbyGangLog::OnBtDeleteSelectClick(ui::Event&)
{
    const Logs ticked = Ticked();
    if (ticked.empty()) return;
    Confirm(this, "WARNING", Localization::Rich("GANG_LOG_DELETE"), [this, ticked] { Delete(ticked); });
}

void PanelLobbyGangLog::Delete(const Logs& ticked)
{
    LobbyGangDelLogReq::Data request{.gangId = Session::RoleData->gangId};
    for (const auto& log : ticked)
        request.ids.push_back(log->id);
    Ask<LobbyGangDelLogReq, LobbyGangDelLogRep>(this, request,
                                                [this](const LobbyGangDelLogRep::Data& reply) { Remove(reply.ids); });
}

void PanelLobbyGangLog::Remove(const std::vector<int32_t>& deleted)
{
    for (auto& [type, logs] : _allData)
        std::erase_if(logs, [&](const auto& log) { return std::ranges::find(deleted, log->id) != deleted.end(); });
    TryUpdateView();
}
