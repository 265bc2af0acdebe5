/*
 * Shows the alliance's log by kind, with a last tab for all kinds together, and lets the leader
 * delete entries. Replies are kept in _allData under their type; ShownLogs picks out what the
 * current tab shows, and UpdateView rebuilds the rows from that. A deletion takes the entries out
 * of the kept data and redraws without asking for the log again.
 */
#include "client/alliance/lobby/PanelLobbyGangLog.h"

#include "client/alliance/lobby/PanelLobbyGangLogItem.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelLobbyGangLog, nodes(ItemList, TabCom, LogDetail), clicks(OnBtSelectAllClick, OnBtDeleteSelectClick),
      controllers(Detail_isShow, Delete_IsAvailable, SelectAll_State, SelectAll_IsAvaliable, Tips));

void PanelLobbyGangLog::SetData(bool isLeader)
{
    _isLeader = isLeader;
    SkeinPanel::SetData();
}

void PanelLobbyGangLog::Start()
{
    TabCom->GetController("Tab_Change")->onChange.Add(this, [this](ui::Event&) { SetProtocol(); });
    _panelLogDetail = SkeinManager::AddComponentScript<PanelLogDetail>(LogDetail);
    SetProtocol();
    SetStart();
}

void PanelLobbyGangLog::SendProtocol()
{
    // The last tab starts with type 1, and Request goes on from there; the others ask for their
    // own type alone.
    Request(ShowsAll() ? 1 : ShownType());
}

// The last tab needs all kinds, one after the other.
void PanelLobbyGangLog::Request(int32_t type)
{
    AskToShow<LobbyGangLogListReq, LobbyGangLogListRep>(this, {.gangId = Session::RoleData->gangId, .type = type},
                                                        [this, type](const LobbyGangLogListRep::Data& reply) {
                                                            _allData[type] = reply.logs;
                                                            // The number of the last tab is one above the last
                                                            // type it needs. With 4, the types 1, 2 and 3 are
                                                            // fetched in turn, and the list is redrawn only
                                                            // after 3. The tab is checked anew on each reply, so
                                                            // leaving it ends the chain.
                                                            if (ShowsAll() && type + 1 < ShownType())
                                                                return Request(type + 1);
                                                            ItemList->GetScroll()->ScrollToTop();
                                                            UpdateAfterProtocol();
                                                        });
}

bool PanelLobbyGangLog::Shows(int32_t type) const
{
    return ShowsAll() || type == ShownType();
}

PanelLobbyGangLog::Logs PanelLobbyGangLog::ShownLogs() const
{
    Logs shown;
    // The kinds are strung together as _allData lists them, with no sorting across them.
    for (const auto& [type, logs] : _allData)
        if (Shows(type)) shown.insert(shown.end(), logs.begin(), logs.end());
    return shown;
}

void PanelLobbyGangLog::UpdateView()
{
    // A redraw brings new rows, so the selection, the delete button and the detail view all go
    // back to their start.
    _isSelectAll = false;
    SetPage("SelectAll_State", _isSelectAll);
    SetPage("SelectAll_IsAvaliable", _isLeader);
    SetPage("Delete_IsAvailable", 0);
    SetPage("Detail_isShow", "list");
    // The references go before the rows return to the pool, as the list may hand out the same rows
    // again below.
    _items.clear();
    ItemList->ReturnItems();
    for (const auto& log : ShownLogs()) {
        const auto item = SkeinManager::GListAddItemFromPool<PanelLobbyGangLogItem>(ItemList);
        // The size before the push is the row's index, counted from 0.
        item->SetData(
            static_cast<int32_t>(_items.size()), log, _isLeader, [this] { OnItemToggleClick(); },
            [this](const Shared<LobbyLog>& tapped) { OnItemClick(tapped); });
        _items.push_back(item);
    }
    SetPage("Tips", !_items.empty());
}

void PanelLobbyGangLog::OnItemClick(const Shared<LobbyLog>& log)
{
    SetPage("Detail_isShow", "detail");
    _panelLogDetail->SetData(LogText(*log), [this] { SetPage("Detail_isShow", "list"); });
}

// --- The chief deletes

void PanelLobbyGangLog::OnItemToggleClick()
{
    // Looks at all rows and not just the one tapped, so that clearing the last tick turns the
    // button off again.
    SetPage("Delete_IsAvailable",
            _isLeader && std::ranges::any_of(_items, [](const auto& item) { return item->Toggle->IsSelected(); }));
}

void PanelLobbyGangLog::OnBtSelectAllClick(ui::Event&)
{
    _isSelectAll = !_isSelectAll;
    for (const auto& item : _items)
        item->Toggle->SetSelected(_isSelectAll);
    SetPage("SelectAll_State", _isSelectAll);
    // Brings the delete button up to date once, after all the toggles are set.
    OnItemToggleClick();
}

void PanelLobbyGangLog::OnBtDeleteSelectClick(ui::Event&)
{
    LobbyGangDelLogReq::Data request{.gangId = Session::RoleData->gangId};
    for (const auto& item : _items)
        if (item->Toggle->IsSelected()) request.ids.push_back(item->GetId());
    // With nothing ticked no request goes out. What is removed follows the ids in the reply, not
    // those that were asked for.
    if (!request.ids.empty())
        Ask<LobbyGangDelLogReq, LobbyGangDelLogRep>(
            this, request, [this](const LobbyGangDelLogRep::Data& reply) { Remove(reply.ids); });
}

void PanelLobbyGangLog::Remove(const std::vector<int32_t>& deleted)
{
    // Only the kinds on the current tab are searched. With 4 and 7 deleted, the entries with these
    // ids go, and an id that is not found changes nothing.
    for (auto& [type, logs] : _allData)
        if (Shows(type))
            std::erase_if(logs, [&](const auto& log) { return std::ranges::find(deleted, log->id) != deleted.end(); });
    TryUpdateView();
}
