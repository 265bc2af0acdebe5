/*
 * Draws one skin of a set as an icon, greyed by whether the player has it for good, and opens its
 * tips on a click.
 */
#include "client/technology/skins/PanelSkinCombinationItem.h"

#include "client/technology/TechDataManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelSingleSkinTips.h"
#include "config/tables/skin.h"

PANEL(PanelSkinCombinationItem, nodes(GSkinIcon), clicks(), controllers(grey_show));

void PanelSkinCombinationItem::SetData(int32_t skinId)
{
    _skinId = skinId;
    SkeinPanel::SetData();
}

void PanelSkinCombinationItem::Start()
{
    Panel->onClick.Add(this, &PanelSkinCombinationItem::OnClick);
    SetStart();
}

void PanelSkinCombinationItem::UpdateView()
{
    const TechSkinInfo* skin = PanelSingleSkinTips::FindSkin(_skinId, -1);
    ShowIcon(GSkinIcon, skin ? skin->icon() : "");
    // The same test as for the whole set in PanelSkinCombination, so the tiles marked here are the
    // ones that keep it from being opened.
    SetPage("grey_show", !TechDataManager::Instance()->IsHavePermanentSkin(_skinId));
}

// Without selecting the set.
void PanelSkinCombinationItem::OnClick(ui::Event& event)
{
    // The tile lies inside a list row that has a click handler of its own, which would run too if
    // the event went on upwards.
    event.Stop();
    UIManager::Instance()->ShowSingleSkinTips(_skinId, Panel);
}
