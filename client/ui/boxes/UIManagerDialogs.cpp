// The dialogs that many features open.

#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelTextDialog.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelSingleSkinTips.h"

// The box is returned so that the caller can go on working with it. It is null if no panel could
// be added, and confirm is then not called.
Ref<PanelConsumeCrystalDialog> UIManager::ShowCrystalCostBox(const ui::Argument& content, int32_t cost,
                                                             std::function<void()> confirm)
{
    const auto box = AddPopupPanel<PanelConsumeCrystalDialog>();
    if (box) box->SetData(content, cost, std::move(confirm));
    return box;
}

// Both arguments are moved into the dialog; if none opens, confirm is dropped uncalled.
void UIManager::ShowGoodsResultShowDialog(std::vector<ShowInfo> received, std::function<void()> confirm)
{
    if (const auto dialog = AddPopupPanel<PanelGoodsResultShowDialog>())
        dialog->SetData(std::move(received), std::move(confirm));
}

void UIManager::ShowTextDialog(const std::string& content, const std::string& title, bool isEditor)
{
    // SetData takes the title first, this method the content. Both are strings, so a mix-up would
    // compile.
    if (const auto dialog = AddPopupPanel<PanelTextDialog>()) dialog->SetData(title, content, isEditor);
}

// A caller with "_Second" entries needs the returned menu to call ShowSecondMenu on it, and must
// expect null.
Ref<PanelCommonMenuDialog>
UIManager::ShowCommonPopUpMenu(Vector2 place, std::vector<std::string> items,
                               std::function<void(int32_t index, const std::string& key)> chosen)
{
    const auto menu = AddPopupPanel<PanelCommonMenuDialog>();
    if (menu) menu->SetData(place, std::move(items), std::move(chosen));
    return menu;
}

void UIManager::ShowSingleSkinTips(int32_t skinId, Ref<ui::Component> target, int32_t techId)
{
    if (const auto tip = AddPopupPanel<PanelSingleSkinTips>()) tip->SetData(skinId, target, techId);
}
