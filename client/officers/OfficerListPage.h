#pragma once

#include "client/officers/PanelOfficerSelectCondition.h"
#include "toolkit/widgets/Button.h"

// Base of pages that list officers: as many of them, and in such an order, as the filter over the list gives. The
// design has the filter with the button that opens it, and the controller "showSelectCondition".
class OfficerListPage : public SkeinPanel {
public:
    Ref<ui::Button> GSelectConditionButton;
    Ref<ui::Container> GPanelSelectCondition;
    void OnSelectConditionClick(ui::Event&) { _panelOfficerSelectCondition->OnSelectConditionClick(); }

protected:
    // In Start. With `needLocked` the page also lists officers whom the role doesn't own.
    void StartFilter(bool needLocked);
    // Those whom the role owns. The page is drawn anew.
    void Filter(const OwnedOfficers& owned, int32_t gangOfficerId);
    // For pages without locked ones.
    OwnedOfficers OwnedInList() const { return _panelOfficerSelectCondition->OwnedAmong(_sortList); }

    Ref<PanelOfficerSelectCondition> _panelOfficerSelectCondition;
    std::vector<const OfficerInfoNew*> _sortList; // as the filter gives them
};
