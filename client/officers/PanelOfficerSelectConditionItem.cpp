/*
 * Shows one choice as a button with a text and reports each click to its owner as the id and the
 * button's selected state.
 */
#include "client/officers/PanelOfficerSelectConditionItem.h"

PANEL(PanelOfficerSelectConditionItem, nodes(Context), clicks(OnItemClick), controllers(quality, IsGrayed));

void PanelOfficerSelectConditionItem::SetData(OfficerSelectConditionType type, int32_t id, const std::string& name,
                                              bool isSelected, std::function<void(int32_t, bool)> callBack)
{
    _id = id;
    _callBack = std::move(callBack);
    Context->SetText(name);
    // Ids of other types are no qualities, so they get page 0.
    SetPage("quality", type == OfficerSelectConditionType::Quality ? id : 0);
    Panel.As<ui::Button>()->SetSelected(isSelected);
}

void PanelOfficerSelectConditionItem::OnItemClick(ui::Event&)
{
    _callBack(_id, Panel.As<ui::Button>()->IsSelected());
}
