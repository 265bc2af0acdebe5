#include "client/events/notices/NoticePanel.h"

#include "client/ui/Ask.h"
#include "client/ui/ErrCodeManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/RewardIcons.h"
#include "client/ui/ShowInfo.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

#include <algorithm>

// The start screen and the events look at the same mark.
static std::string ReadMark(const VersionNotice& notice)
{
    return fmt::format("AnnoundementPoint_{}", notice.id);
}

bool NoticePanel::IsRead(const VersionNotice& notice)
{
    return Preferences::GetInt(ReadMark(notice)) != 0;
}

std::vector<Shared<VersionNotice>> NoticePanel::NewestFirst(const LobbyVersionNoticeRes::Data& reply)
{
    std::vector<Shared<VersionNotice>> notices;
    for (const auto& [id, notice] : reply.versionNotices)
        if (!notice->_title.empty() || !notice->_content.empty()) notices.push_back(notice);
    std::ranges::stable_sort(notices, std::greater(), [](const auto& notice) { return notice->effectiveTime; });
    return notices;
}

void NoticePanel::Start()
{
    GContentRichText->onLink.Add(this, [](ui::Event& event) { Device::Browse(event.data); });
    SetStart();
}

void NoticePanel::Show(const Shared<VersionNotice>& notice)
{
    _versionNotice = notice;
    Preferences::SetInt(ReadMark(*notice), 1);
    GContentRichText->SetText(notice->content());
    ShowGoods();
}

void NoticePanel::ShowGoods()
{
    SetPage("ItemReward_IsHave", !_versionNotice->appendix.empty());
    SetPage("IsClaimed", _ClaimedIdList.contains(_versionNotice->id));
    ShowRewards(RewardList, ToRewards(_versionNotice->appendix));
}

void NoticePanel::OnGetRewardClick(ui::Event&)
{
    Ask<LobbyCollectVersionNoticeReq, LobbyCollectVersionNoticeRes>(
        this, {.id = _versionNotice->id, .sceneId = _versionNotice->sceneId},
        [this, notice = _versionNotice](const auto& reply) { OnClaimed(notice, reply); });
}

// The player may be reading another one by now.
void NoticePanel::OnClaimed(const Shared<VersionNotice>& notice, const LobbyCollectVersionNoticeRes::Data& reply)
{
    if (reply.ret != 0) return ErrCodeManager::ShowServerError(reply.ret);
    _ClaimedIdList.insert(notice->id);
    ShowGoods();
    UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(notice->appendix));
    GameUtils::SynPlayerGem();
}
