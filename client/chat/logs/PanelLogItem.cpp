/*
 * Shows one event as a row with a title, a time, a tick button and, for attacks with known
 * coordinates, a way to look at the place. The ticks belong to the list and are reached through a
 * pointer, so they survive a redraw of the row but must outlive it. A tap on the row is passed on
 * to the list's callback.
 */
#include "client/chat/logs/PanelLogItem.h"

#include "client/session/battlefield/BattleScene.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "engine/text/ReplaceAll.h"

PANEL(PanelLogItem, nodes(GLogTitleText, GTimeText, GOperateBtn), clicks(OnTraceBattleClick),
      controllers(changeState, trace, Log_status));

void PanelLogItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) {
        const auto clicked = _clickCallback; // which gives the row new data
        // The log is copied too: the callback may assign _logInfo anew while the reference it was
        // given is still in use.
        clicked(Shared<qv::Log>(_logInfo));
    });
    GOperateBtn->onClick.Add(this, [this](ui::Event& event) {
        // Without this the tap would go on to the row's own handler and open the detail as well.
        event.Stop();
        _ticks->Set(_logInfo->id, GOperateBtn->IsSelected());
    });
    SetStart();
}

void PanelLogItem::SetData(const Shared<qv::Log>& logInfo, LogType tabLogType, Ticks& ticks, Clicked clickCallback)
{
    _logInfo = logInfo;
    _tabLogType = tabLogType;
    _ticks = &ticks;
    _clickCallback = std::move(clickCallback);
    SkeinPanel::SetData();
}

// The first two values say where it happened.
std::optional<Vector2D> PanelLogItem::Place() const
{
    // For other kinds the first two values aren't read as coordinates.
    if (_tabLogType != LogType::RoleAttack && _tabLogType != LogType::GangAttack) return {};
    if (_logInfo->paramMap.size() < 2) return {};
    const auto x = config::ReadFloat(_logInfo->paramMap[0]->_value),
               y = config::ReadFloat(_logInfo->paramMap[1]->_value);
    // A zero in either coordinate counts as no place, so "0" and "12" give none.
    if (!x || !y || *x == 0 || *y == 0) return {};
    return Vector2D{*x, *y};
}

void PanelLogItem::UpdateView()
{
    std::string title = _logInfo->title();
    ReplaceAll(title, "\r", "");
    GOperateBtn->SetSelected(_ticks->Has(_logInfo->id));
    GLogTitleText->SetText(title);
    GTimeText->SetText(_logInfo->time());
    SetPage("changeState", !IsPersonal() ? "none" : _logInfo->isRead ? "read" : "unread");
    SetPage("trace", Place().has_value());
    SetPage("Log_status", IsPersonal());
}

void PanelLogItem::OnTraceBattleClick(ui::Event& event)
{
    event.Stop();
    const auto place = Place();
    if (!place) return;
    BattleScene::Current().LookAtLogicPos(*place);
    UIManager::Instance()->RemovePopupPanel(UIManager::Instance()->FindPopup("PanelMessagesMain"));
}
