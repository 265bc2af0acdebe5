#include "client/events/comeback/PanelComebackMain.h"

#include "client/events/comeback/PanelComebackInvitePage.h"
#include "client/events/comeback/PanelComebackPage.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/activity.h"

#include <algorithm>

PANEL(PanelComebackMain, nodes(GTitleText, GTimeText, Tab0, Tab1), clicks(OnShowDescClick), controllers(tab));

// Whoever has tasks on both sides begins where something can be claimed.
static bool BeginsWithComeback(const DeadlineActiveInfo& info)
{
    return info._invitePlayerType == ComebackSide::Returned || std::ranges::any_of(info.tasks, [](const auto& task) {
               return task->_state == DeadlineMissionInfo::State::Finished && task->active_task &&
                      task->active_task->type == ComebackSide::Comeback;
           });
}

void PanelComebackMain::UpdateView()
{
    if (!_info->active_info) return;
    GTitleText->Fill({_info->GetTitle()});
    ShowTime(GTimeText);
    const auto claim = [this](const ComebackSide::Tasks& tasks) { Claim(tasks); };
    SkeinManager::AddComponentScript<PanelComebackPage>(Tab0)->SetData(_info, claim);
    SkeinManager::AddComponentScript<PanelComebackInvitePage>(Tab1)->SetData(_info, claim);
    if (IsAnother()) SetPage("tab", BeginsWithComeback(*_info) ? "comeback" : "invite");
}

void PanelComebackMain::OnShowDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog(_info->GetContent());
}
