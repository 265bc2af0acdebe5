/*
 * Finds a unit's skin in the config table and shows its picture, name and effect in a tip next to
 * what was tapped. UIManager opens the window and hands over the numbers, and the lookup comes
 * when the view is updated.
 */
#include "client/ui/people/PanelSingleSkinTips.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/skin.h"
#include "engine/Log.h"

PANEL(PanelSingleSkinTips, nodes(Bg, GSkinIcon, GSkinName, GDescText), clicks(OnCloseClick));

const TechSkinInfo* PanelSingleSkinTips::FindSkin(int32_t skinId, int32_t techId)
{
    // Goes through the table in order, so with -1 the first row with that skin number wins. The
    // result points to the table's own row and is no copy.
    for (const TechSkinInfo& skin : Config<TTechSkinInfo>()._data)
        if (skin.techSkinId == skinId && (techId == -1 || skin.techId == techId)) return &skin;
    Log::Error("找不到皮肤信息,检查表tech_skin_info表中techSkinId={},techId ={}", skinId, techId);
    return nullptr;
}

void PanelSingleSkinTips::SetData(int32_t skinId, Ref<ui::Container> target, int32_t techId)
{
    _skinId = skinId;
    _target = target;
    _techId = techId;
    SkeinPanel::SetData();
}

void PanelSingleSkinTips::UpdateView()
{
    const TechSkinInfo* skin = FindSkin(_skinId, _techId);
    // FindSkin has already logged the error; the tip stays unfilled and isn't placed.
    if (!skin) return;
    ShowIcon(GSkinIcon, skin->icon());
    GSkinName->SetText(skin->name());
    GDescText->SetText(ui::Marked{skin->propertyDesc()});
    PlaceAt(_target);
}

void UIManager::ShowSingleSkinTips(int32_t skinId, Ref<ui::Container> target, int32_t techId)
{
    // There is no tip to fill when the window couldn't be opened.
    if (const auto tip = AddPopupPanel<PanelSingleSkinTips>()) tip->SetData(skinId, target, techId);
}
