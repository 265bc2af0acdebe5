/*
 * Shows a tag's name, icon and description by its id, looked up in the tag table.
 */
#include "client/officers/PanelOfficerTagItem.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/officer.h"

PANEL(PanelOfficerTagItem, nodes(GTagIconLoader, GTagNameText), controllers(tag_type));

void PanelOfficerTagItem::SetData(int32_t tagId)
{
    const OfficerTagEnum* tag = Config<TOfficerTagEnum>().Get(tagId);
    Panel->SetVisible(tag != nullptr);
    // An unknown id leaves a hidden item, whose old texts don't matter.
    if (!tag) return;
    Panel->SetTooltip(tag->desc());
    GTagNameText->SetText(ui::Marked{tag->name()});
    SetPage("tag_type", tag->type != 0);
    ShowIcon(GTagIconLoader, tag->icon());
}
