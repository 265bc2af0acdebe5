#pragma once

#include "client/chat/mails/PanelMailListItem.h"
#include "toolkit/List.h"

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
    std::vector<int32_t> Selected() const;

    std::vector<Ref<PanelMailListItem>> _csItemList;
    bool m_bCheckAll = false;
};
