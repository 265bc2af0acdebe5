#pragma once

#include "client/events/notices/NoticePanel.h"
#include "client/ui/panels/OpensWith.h"

// All notices, from the newest on. The start screen and the settings open it.
class PanelAnnouncementDialog : public NoticePanel, public OpensWith<Shared<LobbyVersionNoticeRes::Data>> {
public:
    Ref<ui::List> TabList;
    Ref<ui::RichText> TitleText;
    void OnCloseClick(ui::Event& event);

    void SetData(Shared<LobbyVersionNoticeRes::Data> data) override;

protected:
    void Start() override;
    void UpdateView() override;
    void OnClaimed(const Shared<VersionNotice>& notice) override;

private:
    void SelectTitle(int32_t index);

    std::vector<Shared<VersionNotice>> _notices;
};
