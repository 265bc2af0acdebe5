#pragma once

#include "client/events/notices/NoticePanel.h"
#include "client/ui/panels/OpensWith.h"

// A notice as a page of the events.
class PanelAnnouncementMain : public NoticePanel, public OpensWith<Shared<VersionNotice>> {
public:
    void SetData(Shared<VersionNotice> versionNotice) override;

protected:
    void UpdateView() override;

private:
    Shared<VersionNotice> _selected;
};
