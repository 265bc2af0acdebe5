#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle_notice.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

#include <set>

// Base of panels that show a notice of the lobby. It may carry goods, which can be claimed once.
class NoticePanel : public SkeinPanel {
public:
    Ref<ui::RichText> GContentRichText;
    Ref<ui::List> RewardList;
    void OnGetRewardClick(ui::Event& event);

protected:
    void Start() override;
    // The player has read it now.
    void Show(const Shared<VersionNotice>& notice);
    virtual void OnClaimed(const Shared<VersionNotice>& notice);

private:
    void ShowGoods();

    Shared<VersionNotice> _versionNotice;
    std::set<int64_t> _ClaimedIdList;
};
