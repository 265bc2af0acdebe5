#pragma once

#include "client/events/ActivityPage.h"
#include "protocol/messages/lobby/role_activity.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

// A chapter of tasks for growing players, as a page of the events. When all is claimed, the chapter has a reward of its
// own, and the next chapter takes its place.
class PanelGrowthActivity : public ActivityPage {
public:
    Ref<ui::Text> GTitle, GChapterTitle, GProgress;
    Ref<ui::Button> GTipsBtn;
    Ref<ui::List> GRewardList, GItemList;
    void OnOnReceiveClick(ui::Event& event);

protected:
    void UpdateView() override;

private:
    void ClaimTasks();
    void OnLobbyRoleActivityStageRewardRep(const LobbyRoleActivityStageRewardRep::Data& reply);
};
