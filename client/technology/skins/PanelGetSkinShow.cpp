/*
 * Shows the large icon, name and description of one skin in a popup, looked up at each redraw by
 * the id that SetData stores.
 */
#include "client/technology/skins/PanelGetSkinShow.h"

#include "client/technology/ShowLargeIcon.h"
#include "client/ui/people/PanelSingleSkinTips.h"
#include "config/tables/skin.h"

PANEL(PanelGetSkinShow, nodes(SkinIconLoader, SkinName, SkinDescription), clicks(OnCloseClick));

void PanelGetSkinShow::SetData(int32_t skinId)
{
    _skinId = skinId;
    SkeinPanel::SetData();
}

void PanelGetSkinShow::UpdateView()
{
    const TechSkinInfo* skin = PanelSingleSkinTips::FindSkin(_skinId, -1);
    // Without a table entry the widgets keep what they had.
    if (!skin) return;
    ShowLargeIcon(SkinIconLoader, skin->icon());
    SkinName->SetText(skin->name());
    SkinDescription->SetText(ui::Marked{skin->propertyDesc()});
}
