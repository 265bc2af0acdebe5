/*
 * Shows a single notice as a page.
 */
#include "client/events/notices/PanelAnnouncementMain.h"

#include "client/events/PanelEvents.h"

PANEL(PanelAnnouncementMain, nodes(GContentRichText, RewardList), clicks(OnGetRewardClick),
      controllers(ItemReward_IsHave, IsClaimed));

void PanelAnnouncementMain::SetData(Shared<VersionNotice> versionNotice)
{
    _selected = std::move(versionNotice);
    SkeinPanel::SetData();
}

void PanelAnnouncementMain::UpdateView()
{
    Show(_selected);
    // Comes after Show, which marks the notice as read, so the marks are refreshed with that
    // already done.
    PanelEvents::RefreshReds();
}
