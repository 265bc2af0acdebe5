/*
 * Shows one activity as a button: SetData copies the activity before the base call, UpdateView
 * colours and titles the button from that copy, and a click opens the intro popup with this bar as
 * its target.
 */
#include "client/events/calendar/PanelActivityCalendarBtnItem.h"

#include "client/events/calendar/PanelActivityCalendarIntro.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelActivityCalendarBtnItem, nodes(GOperateBtn), clicks(OnBtnClick));

void PanelActivityCalendarBtnItem::SetData(const LobbyActivity& shown)
{
    _activity = shown;
    SkeinPanel::SetData();
}

void PanelActivityCalendarBtnItem::UpdateView()
{
    GOperateBtn->GetController("color")->SetSelectedIndex(_activity.span.GetState());
    GOperateBtn->SetText(_activity.GetTitle(true));
}

void PanelActivityCalendarBtnItem::OnBtnClick(ui::Event& event)
{
    event.Stop();
    UIManager::Instance()->AddPopupPanel<PanelActivityCalendarIntro>()->SetData(_activity, Panel);
}
