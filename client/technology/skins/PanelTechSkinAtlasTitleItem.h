/*
 * Declares a titled group of skins, which keeps its callbacks and its selection between redraws.
 */
#pragma once

#include "client/technology/skins/PanelTechSkinAtlasItem.h"
#include "toolkit/widgets/List.h"

// A group of skins under its title.
class PanelTechSkinAtlasTitleItem : public SkeinPanel {
public:
    Ref<ui::Node> GTitleLabel;
    Ref<ui::List> GItemList;

    using CanUnlock = std::function<bool(int32_t skinId)>;
    void SetData(const std::string& title, std::vector<const TechSkinInfo*> techskinInfoList, CanUnlock canUnlock,
                 PanelTechSkinAtlasItem::Clicked clicked, std::function<void()> over);
    void SetSelectedState(const TechSkinInfo* skin);

protected:
    void UpdateView() override;

private:
    std::string _title;
    // Held as bare pointers, so the skins must outlive the group.
    std::vector<const TechSkinInfo*> _techskinInfoList;
    CanUnlock _canUnlock;
    PanelTechSkinAtlasItem::Clicked _clickCallback;
    std::function<void()> _over;
    // Null while nothing is selected; UpdateView applies it to the items it has just built.
    const TechSkinInfo* _selected = nullptr;
    std::vector<Ref<PanelTechSkinAtlasItem>> _csItemList;
};
