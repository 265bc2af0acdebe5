#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_army.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/ProgressBar.h"

// One of the player's armies. A tap selects it and shows where it is.
class PanelSelectTroopListItem2 : public SkeinPanel {
public:
    Ref<ui::Label> Icon; // with its level
    Ref<ui::Text> Name, State;
    Ref<ui::ProgressBar> Hp;
    void OnTroopItemClick(ui::Event& event);
    void OnAddClick(ui::Event& event);

    void SetData(const Shared<GroupArmy>& army);

protected:
    void UpdateView() override;

private:
    Shared<GroupArmy> _groupArmy;
};
