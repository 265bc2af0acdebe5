#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// All titles: those that a role's medals give it, then the others.
class PanelDesignationMain : public SkeinPanel {
public:
    Ref<ui::List> UnlockedList, LockedList;
    Ref<ui::Text> ProcessText;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const std::vector<Shared<MedalBean>>& medals);
};
