/*
 * Declares the page that lists the mails, ticks them together and deletes the ticked ones.
 */
#pragma once

#include "client/chat/Ticks.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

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
    // Rows write into it through a pointer, so it must outlive them.
    Ticks _ticks;
};
