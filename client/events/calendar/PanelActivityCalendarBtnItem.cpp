#include "client/events/calendar/PanelActivityCalendarBtnItem.h"

#include "client/events/calendar/PanelActivityCalendarIntro.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelActivityCalendarBtnItem, nodes(GOperateBtn), clicks(OnBtnClick));

void PanelActivityCalendarBtnItem::SetData(const LobbyActivity& shown)
{
    activity = shown;
    SkeinPanel::SetData();
}

void PanelActivityCalendarBtnItem::UpdateView()
{
    GOperateBtn->GetController("color")->SetSelectedIndex(activity.span.GetState());
    activity.span.Watch(GOperateBtn, activity.GetTitle(true), [this] { UpdateView(); });
}

void PanelActivityCalendarBtnItem::OnBtnClick(ui::Event& event)
{
    event.Stop();
    UIManager::Instance()->AddPopupPanel<PanelActivityCalendarIntro>()->SetData(activity, Panel);
}
