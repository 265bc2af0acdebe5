#include "client/events/notices/NoticePanel.h"

#include "client/session/notices/Notices.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/waiting/Ask.h"

void NoticePanel::Start()
{
    GContentRichText->onLink.Add(this, [](ui::Event& event) { UIManager::Instance()->ShowWebView(event.data); });
    SetStart();
}

void NoticePanel::Show(const Shared<VersionNotice>& notice)
{
    const bool isSame = _versionNotice && _versionNotice->id == notice->id;
    if (!isSame) GContentRichText->GetParent()->GetScroll()->ScrollToTop();
    _versionNotice = notice;
    Notices::SetRead(*notice);
    GContentRichText->SetText(ui::Marked{notice->content()});
    ShowGoods();
}

void NoticePanel::ShowGoods()
{
    SetPage("ItemReward_IsHave", !_versionNotice->appendix.empty());
    SetPage("IsClaimed", _ClaimedIdList.contains(_versionNotice->id));
    ShowRewards(RewardList, ToRewards(_versionNotice->appendix));
}

// On the start screen no sign keeps fingers off until the answer is there: the player may tap again, or leave.
void NoticePanel::OnGetRewardClick(ui::Event&)
{
    if (_versionNotice->appendix.empty()) return ShowGoods(); // the answer came after he had opened this anew
    const auto setClaimed = [self = Ref(this), notice = _versionNotice] {
        self ? self->OnClaimed(notice) : notice->appendix.clear();
    };
    const auto claimed = [setClaimed, notice = _versionNotice](const auto&) {
        UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(notice->appendix));
        GameUtils::SynPlayerGem();
        setClaimed();
    };
    const auto failed = [setClaimed](int32_t reason) {
        constexpr int32_t NothingToClaim = 1452;
        if (reason == NothingToClaim) setClaimed(); // the answer to his first claim was lost
    };
    Ask<LobbyCollectVersionNoticeReq, LobbyCollectVersionNoticeRes>(
        UIManager::Instance().Get(), {.id = _versionNotice->id, .sceneId = _versionNotice->sceneId}, claimed, failed);
}

// The player may be reading another one by now.
void NoticePanel::OnClaimed(const Shared<VersionNotice>& notice)
{
    _ClaimedIdList.insert(notice->id);
    ShowGoods();
}
