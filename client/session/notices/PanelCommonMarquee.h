#pragma once

#include "client/session/notices/CommonMarqueeInfoStruct.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/RichText.h"

// A strip across which announcements run, one after the other. It is hidden in between.
class PanelCommonMarquee : public SkeinPanel {
public:
    Ref<ui::RichText> ContentsText;
    void OnClickMarquee(ui::Event& event);

    // `finished` comes when all of it has passed.
    void SetData(const CommonMarqueeInfoStruct& info, std::function<void()> finished);

protected:
    void UpdateView() override;

private:
    CommonMarqueeInfoStruct _infoStruct;
    std::function<void()> _finishedCallback;
};
