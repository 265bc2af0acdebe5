/*
 * Shows a notice with its links and goods, and claims the goods. Derived panels call Show, which
 * stores the notice, marks it as read and draws it; a claim ends in OnClaimed, which they may
 * extend.
 */
#include "client/events/notices/NoticePanel.h"

#include "client/session/notices/Notices.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/waiting/Ask.h"

void NoticePanel::Start()
{
    GContentRichText->onLink.Add(this, [](ui::Event& event) { UIManager::Instance()->ShowWebView(event.data); });
    SetStart();
}

void NoticePanel::Show(const Shared<VersionNotice>& notice)
{
    GContentRichText->GetParent()->GetScroll()->ScrollToTop();
    _versionNotice = notice;
    Notices::SetRead(*notice);
    GContentRichText->SetText(ui::Marked{notice->content()});
    ShowGoods();
}

void NoticePanel::ShowGoods()
{
    SetPage("ItemReward_IsHave", !_versionNotice->appendix.empty());
    // The ids live as long as this panel, so a notice that is opened again in it still shows as
    // claimed.
    SetPage("IsClaimed", _ClaimedIdList.contains(_versionNotice->id));
    ShowRewards(RewardList, ToRewards(_versionNotice->appendix));
}

void NoticePanel::OnGetRewardClick(ui::Event&)
{
    Ask<LobbyCollectVersionNoticeReq, LobbyCollectVersionNoticeRes>(
        this, {.id = _versionNotice->id, .sceneId = _versionNotice->sceneId},
        [this, notice = _versionNotice](const auto&) { OnClaimed(notice); });
}

// The player may be reading another one by now.
void NoticePanel::OnClaimed(const Shared<VersionNotice>& notice)
{
    _ClaimedIdList.insert(notice->id);
    // Redraws the notice on screen, which need not be the claimed one.
    ShowGoods();
    GameUtils::SynPlayerGem();
}
