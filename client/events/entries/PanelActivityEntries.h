#pragma once

#include "client/events/entries/ActiviteButtonManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

// The buttons that lead to events, on the lobby's and on the battle's screen.
class PanelActivityEntries : public SkeinPanel {
public:
    Ref<ui::List> GGroupList;
    Ref<ui::Button> GFoldBtn;
    void OnFoldClick(ui::Event& event);

protected:
    void Start() override;
    void UpdateView() override;

private:
    std::vector<ActiviteButtonManager::Entries> _groups;
};
