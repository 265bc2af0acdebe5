/*
 * Declares the group panel, which is given its units ready-made and does no sorting of its own.
 */
#pragma once

#include "client/technology/UnitTechs.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

#include <vector>

// The unit types that are made of the same.
class PanelTechnologyItem1 : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::Node> Title;

    void SetData(const Shared<UnitTechs::List>& data, int32_t defenceType, std::vector<const LobbyTechInfo*> units);

protected:
    void UpdateView() override;

private:
    Shared<UnitTechs::List> _data;
    int32_t _defenceType = 1;
    // Pointers only, not owned: the units must outlive the panel's use of them.
    std::vector<const LobbyTechInfo*> _units;
};
