/*
 * Draws one policy with its icon, its point cost and its state, and reports a click by the
 * policy's id. It doesn't mark itself as selected: the owner hears of the click and answers
 * through OnSelected.
 */
#include "client/technology/policies/PanelGenernalItem.h"

#include "client/ui/panels/ShowIcon.h"
#include "config/tables/policy.h"

PANEL(PanelGenernalItem, nodes(IconLoader, PointsText), clicks(),
      controllers(Contr_GeneralTactic_ItemState, Contr_GeneralTactic_Selected));

void PanelGenernalItem::SetData(const Policy& policy, bool isLocked, bool isLearned, Clicked clicked)
{
    GenernalPolicyData = &policy;
    IsLocked = isLocked;
    IsLearned = isLearned;
    // All fields are set before the base SetData, so that an update of the view finds them filled.
    _SelectedActionCallback = std::move(clicked);
    SkeinPanel::SetData();
}

void PanelGenernalItem::Start()
{
    Panel->onClick.Add(this, &PanelGenernalItem::OnClick);
    SetStart();
}

void PanelGenernalItem::UpdateView()
{
    // The order is that of the controller's pages, as the value is used as the page index.
    enum { Learned, NotLearned, Locked };
    PointsText->SetText(std::to_string(GenernalPolicyData->battleCostPoint));
    ShowIcon(IconLoader, GenernalPolicyData->icon());
    // Locked wins: a learned policy above the role's level still shows as locked.
    SetPage("Contr_GeneralTactic_ItemState", IsLocked ? Locked : IsLearned ? Learned : NotLearned);
}

void PanelGenernalItem::OnSelected(int32_t policy)
{
    SetPage("Contr_GeneralTactic_Selected", GenernalPolicyData->id == policy);
}

void PanelGenernalItem::OnClick(ui::Event&)
{
    _SelectedActionCallback(GenernalPolicyData->id);
}
