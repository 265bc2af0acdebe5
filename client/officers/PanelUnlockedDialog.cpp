/*
 * Shows which goods an unlock costs, how many are needed and how many there are, and runs the
 * given callback when the player confirms. Closing the dialog doesn't run it.
 */
#include "client/officers/PanelUnlockedDialog.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelUnlockedDialog, nodes(GGoodLoader, GNameText, GNeedNumText, GCurNumText),
      clicks(OnCloseClick, OnConfirmClick), controllers(isRed));

void PanelUnlockedDialog::SetData(int32_t goodId, int32_t needNum, int32_t curNum,
                                  std::function<void()> unlockedCallback)
{
    _unlockedCallback = std::move(unlockedCallback);
    const Goods* goods = GoodsManager::GetGoods(goodId);
    GNameText->SetText(goods ? goods->name() : "");
    if (const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodLoader)) icon->SetData(goodId, 0);
    GNeedNumText->SetText(std::to_string(needNum));
    GCurNumText->SetText(std::to_string(curNum));
    // Page 1 means enough: 5 of 5 gives 1, 4 of 5 gives 0.
    SetPage("isRed", curNum >= needNum);
}

void PanelUnlockedDialog::OnConfirmClick(ui::Event&)
{
    // Taken out of the dialog first, so that the call after Close doesn't touch its members.
    const auto unlocked = std::move(_unlockedCallback);
    Close();
    unlocked();
}
