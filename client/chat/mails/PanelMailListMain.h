#pragma once

#include "client/chat/Ticks.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

#include <set>

// The role's mails: a page of the message centre.
class PanelMailListMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    void OnSelectedAllClick(ui::Event& event);
    void OnMailAddClick(ui::Event& event);
    void OnDeleteMailClick(ui::Event& event);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void UpdateView() override;

private:
    Ticks _ticks;
    std::set<int32_t> _wereUnread; // since the player came here
    int32_t _first = 0;            // the mail at the top, since then
};
