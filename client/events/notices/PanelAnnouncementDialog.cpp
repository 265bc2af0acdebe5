/*
 * Lists the notices as tabs and shows the selected one through NoticePanel. Tabs are built in the
 * order of _notices, so a tab's index is also the index of its notice.
 */
#include "client/events/notices/PanelAnnouncementDialog.h"

#include "client/session/notices/Notices.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/Confirm.h"

PANEL(PanelAnnouncementDialog, nodes(GContentRichText, RewardList, TabList, TitleText),
      clicks(OnGetRewardClick, OnCloseClick), controllers(ItemReward_IsHave, IsClaimed));

void PanelAnnouncementDialog::SetData(Shared<LobbyVersionNoticeRes::Data> data)
{
    _notices = Notices::NewestFirst(*data);
    SkeinPanel::SetData();
}

void PanelAnnouncementDialog::Start()
{
    TabList->onItemClick.Add(this, [this](ui::Event& event) { SelectTitle(event.origin->GetIndex()); });
    NoticePanel::Start();
}

void PanelAnnouncementDialog::UpdateView()
{
    // Must come before SelectTitle(0), which would reach into an empty list.
    if (_notices.empty()) {
        Tell("NOTICE_NONE");
        return Close();
    }
    // Clears the tabs of an earlier update; leftovers would shift the indices.
    TabList->ReturnItems();
    for (const auto& notice : _notices) {
        const Ref<ui::Container> tab = TabList->AddItem();
        tab->SetText(notice->title());
        tab->GetController("red")->SetSelectedIndex(!Notices::IsRead(*notice));
    }
    SelectTitle(0);
}

void PanelAnnouncementDialog::SelectTitle(int32_t index)
{
    TabList->SetSelectedIndex(index);
    // Show marks the notice as read, but the tab's mark was set when the list was built and has to
    // be cleared by hand.
    TabList->GetChild(index).As<ui::Container>()->GetController("red")->SetSelectedIndex(0);
    TitleText->SetText(ui::Marked{_notices[index]->title()});
    Show(_notices[index]);
}

// The start screen shows the same notices when it opens them again.
void PanelAnnouncementDialog::OnClaimed(const Shared<VersionNotice>& notice)
{
    NoticePanel::OnClaimed(notice);
    // After the base, so that its redraw still has the goods to show as claimed. The notice is
    // shared, so emptying it here also holds for others who keep it.
    notice->appendix.clear();
}

void PanelAnnouncementDialog::OnCloseClick(ui::Event&)
{
    Monitor::SetAnnouncementInfo(false);
    Close();
}
