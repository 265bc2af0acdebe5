#pragma once

#include "client/chat/logs/LogText.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

// An event in full, section by section as its template lays it out.
class PanelLogDetail : public SkeinPanel {
public:
    Ref<ui::RichText> Title;
    Ref<ui::List> ItemList;
    void OnCloseDetailClick(ui::Event&) { OnCloseDetailClick(); }

    void SetData(LogText text, std::function<void()> closeCallback);
    void OnCloseDetailClick();

protected:
    void UpdateView() override;

private:
    LogText _logData;
    std::function<void()> _closeCallback;
};
