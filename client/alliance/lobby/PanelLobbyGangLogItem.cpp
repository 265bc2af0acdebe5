/*
 * Shows one entry of the alliance log and passes taps on to the owner of the list. SetData keeps
 * the entry and both callbacks, and UpdateView draws from what was kept. A tap on the row hands
 * the entry to _tapped, while the tick box calls _itemToggleClickCallback, which carries no entry.
 */
#include "client/alliance/lobby/PanelLobbyGangLogItem.h"

PANEL(PanelLobbyGangLogItem, nodes(Index, Title, Time, Param, Toggle), clicks(OnSelectedClick),
      controllers(CheckBox_State));

void PanelLobbyGangLogItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _tapped(_log); });
    SetStart();
}

void PanelLobbyGangLogItem::SetData(int32_t index, const Shared<LobbyLog>& log, bool isLeader,
                                    std::function<void()> itemToggleClickCallback, Tapped callback)
{
    _index = index;
    _log = log;
    _isLeader = isLeader;
    _itemToggleClickCallback = std::move(itemToggleClickCallback);
    _tapped = std::move(callback);
    SkeinPanel::SetData();
}

void PanelLobbyGangLogItem::UpdateView()
{
    // The tick isn't part of the entry, so a row that is filled again starts without one.
    Toggle->SetSelected(false);
    Index->SetText(std::to_string(_index));
    Title->SetText(_log->title());
    Time->SetText(_log->time());
    Param->SetText(_log->subhead());
    Param->SetVisible(!_log->_subhead.empty());
    SetPage("CheckBox_State", _isLeader);
}

void PanelLobbyGangLogItem::OnSelectedClick(ui::Event& event)
{
    // Keeps the tap on the tick box from also counting as a tap on the row, which would call
    // _tapped.
    event.Stop();
    _itemToggleClickCallback();
}
