/*
 * Draws one level of a gift pack. InitData stores what the row needs before it calls the base's
 * SetData, since UpdateView reads only these fields.
 */
#include "client/events/battlegift/PanelBattleGiftItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield_reward.h"
#include "toolkit/design/Format.h"

PANEL(PanelBattleGiftItem, nodes(LevelText, ItemList), clicks(OnBtnGetClick),
      controllers(Contr_LevelState, Contr_GetState));

void PanelBattleGiftItem::InitData(const BattlefieldGiftpackageInfo& info, State state, int32_t level,
                                   std::function<void()> receive)
{
    // Keeps the address, not a copy: the info must live as long as the row shows it.
    _giftInfo = &info;
    _state = state;
    _playerLevel = level;
    _ReceiveCallback = std::move(receive);
    SkeinPanel::SetData();
}

void PanelBattleGiftItem::UpdateView()
{
    // Page 1 once the player has reached the level, bought or not.
    SetPage("Contr_LevelState", _playerLevel >= _giftInfo->level);
    // The state's number picks the page, so Contr_GetState must have its pages in the order of
    // State.
    SetPage("Contr_GetState", _state);
    LevelText->Fill({_giftInfo->level, _playerLevel, _giftInfo->level});
    SkeinTools::SetGListData<PanelPartGoods>(
        ItemList, config::ReadGoods(_giftInfo->prize(), '|', ','),
        [](auto& icon, const auto& goods, int32_t) { icon.SetData(goods.goodsId, goods.count); });
}
