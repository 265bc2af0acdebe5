/*
 * Draws a titled group of skins and marks the selected one. SetData stores what the group needs
 * and UpdateView builds the items from it. SetSelectedState remembers the choice, so that a redraw
 * can mark it again.
 */
#include "client/technology/skins/PanelTechSkinAtlasTitleItem.h"

#include "client/ui/panels/SkeinTools.h"
#include "config/tables/skin.h"

PANEL(PanelTechSkinAtlasTitleItem, nodes(GTitleLabel, GItemList));

void PanelTechSkinAtlasTitleItem::SetData(const std::string& title, std::vector<const TechSkinInfo*> techskinInfoList,
                                          CanUnlock canUnlock, PanelTechSkinAtlasItem::Clicked clicked,
                                          std::function<void()> over)
{
    _title = title;
    _techskinInfoList = std::move(techskinInfoList);
    _canUnlock = std::move(canUnlock);
    _clickCallback = std::move(clicked);
    _over = std::move(over);
    SkeinPanel::SetData();
}

void PanelTechSkinAtlasTitleItem::UpdateView()
{
    GTitleLabel->SetText(_title);
    // Without this, the items of an earlier draw would stay in the list beside the new ones.
    _csItemList.clear();
    SkeinTools::SetGListData<PanelTechSkinAtlasItem>(
        GItemList, _techskinInfoList, [this](auto& item, const TechSkinInfo* skin, int32_t) {
            item.SetData(*skin, _canUnlock(skin->techSkinId), _clickCallback, _over);
            _csItemList.push_back(Ref(&item));
        });
    SetSelectedState(_selected);
}

void PanelTechSkinAtlasTitleItem::SetSelectedState(const TechSkinInfo* skin)
{
    _selected = skin;
    // Skins are compared by address, so the caller must pass a pointer from the list given to
    // SetData; null deselects all.
    for (const auto& item : _csItemList)
        item->SetSelectedState(&item->Skin() == skin);
}
