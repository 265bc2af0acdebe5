/*
 * Shows two skins of one unit side by side, the one it looks like and the one whose effect it has.
 * UpdateView finds both rows, puts them back in their order and places the tip at the target.
 */
#include "client/battle/detail/PanelActorDetailSkinTips.h"

#include "client/ui/panels/ShowIcon.h"
#include "client/ui/people/PanelSingleSkinTips.h"
#include "config/tables/skin.h"

PANEL(PanelActorDetailSkinTips, nodes(Bg, GSkinIcon1, GSkinName1, GSkinIcon2, GSkinName2, GDescText),
      clicks(OnCloseClick));

void PanelActorDetailSkinTips::SetData(int32_t showSkinId, int32_t effectSkinId, Ref<ui::Container> target)
{
    _showSkinId = showSkinId;
    _effectSkinId = effectSkinId;
    _target = target;
    SkeinPanel::SetData();
}

void PanelActorDetailSkinTips::UpdateView()
{
    // Every unit has a skin 0. So the other one tells which unit it is.
    const bool startWithLook = _showSkinId != 0;
    // The first skin is searched without a unit, and its techId then pins down the second. With
    // look 0 and effect 5, skin 5 is found first, then skin 0 of the same unit.
    const TechSkinInfo* first = PanelSingleSkinTips::FindSkin(startWithLook ? _showSkinId : _effectSkinId, -1);
    const TechSkinInfo* second =
        first ? PanelSingleSkinTips::FindSkin(startWithLook ? _effectSkinId : _showSkinId, first->techId) : nullptr;
    // If either is missing, nothing is filled in or placed.
    if (!second) return;
    const TechSkinInfo& look = startWithLook ? *first : *second;
    const TechSkinInfo& effect = startWithLook ? *second : *first;
    ShowIcon(GSkinIcon1, look.icon());
    GSkinName1->SetText(look.name());
    ShowIcon(GSkinIcon2, effect.icon());
    GSkinName2->SetText(effect.name());
    GDescText->SetText(ui::Marked{effect.propertyDesc()});
    PlaceAt(_target);
}
