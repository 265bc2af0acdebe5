#pragma once

#include "client/events/ActivityPage.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"

// An activity that is a list of tasks, as a page of the events.
class PanelDeadlineMission : public ActivityPage {
public:
    Ref<ui::Text> TimeLabel, TitleIcon;
    Ref<ui::List> ItemList;
    Ref<ui::Button> GDescBtn;
    Ref<ui::Loader> BgIcon;

    void SetData(Shared<DeadlineActiveInfo> info) override;

protected:
    void UpdateView() override;

private:
    void FreshTasks();
};
