/*
 * Shows the troops of a building that can be raised to a higher level, and sends the orders to
 * raise them, one by one through a dialog or as many as possible at once. Init either asks for the
 * queue or shows from which battle level the page opens. ShowTroops fills the cards from _data,
 * which also holds the money, people and queue that the click handlers work with. Levels and
 * prices come from TroopWndManager.
 */
#include "client/battle/troops/PanelTroopsExpand.h"

#include "client/battle/troops/PanelExpandAndRefillItem.h"
#include "client/battle/troops/PanelExpandDialog.h"
#include "client/battle/troops/PanelTroopsMain.h"
#include "client/battle/troops/TroopWndManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/army.h"
#include "protocol/messages/ls/quick.h"

#include <algorithm>
#include <tuple>

PANEL(PanelTroopsExpand,
      nodes(QueueList, CountValueLabel, TotalTimeValueLabel, WorkingLoader, GUnlockedPromptText, ExpandList,
            MaxExpandLevel),
      clicks(OnAllQuickBtnClick, OnExpandAllClick),
      controllers(MoreIcon_State, WorkState_Change, Queue_IsShow, Troops_IsExist));

void PanelTroopsExpand::Init()
{
    // With a level limit of 1, or without a queue, the page shows only the prompt and asks the
    // server for nothing.
    const bool isOpen = TroopWndManager::GetCurBattleLimitMaxExpandLevel() > 1 && FindQueueSize() > 0;
    SetPage("Troops_IsExist", isOpen ? Exists : NotOpen);
    if (isOpen) return RequestQueue();
    GUnlockedPromptText->SetText(ui::Format(Localization::Get("TROOP_INFO_LEVEL_UP_NOT_OPEN_TIPS"),
                                            {TroopWndManager::GetUnlockExpandBattleLevel()}));
}

int32_t PanelTroopsExpand::QueueOf(const ArmyBuildingProduct& product) const
{
    return product.levelupQueue;
}

// Those that can still rise, the highest first; then the others.
void PanelTroopsExpand::Sort(Troops& troops) const
{
    const int32_t limit = TroopWndManager::GetCurBattleLimitMaxExpandLevel();
    std::ranges::stable_sort(troops, {}, [limit](const auto& troop) {
        // False sorts before true, so troops below the limit come first. The negated level puts
        // high ones ahead, widened to 64 bits so that the negation can't overflow. With a limit of
        // 5, levels 5, 3, 4 become 4, 3, 5.
        return std::tuple(troop->armyLevel >= limit, -int64_t{troop->armyLevel}, troop->weaponId);
    });
}

void PanelTroopsExpand::ShowTroops()
{
    MaxExpandLevel->SetText(std::to_string(TroopWndManager::GetCurBattleLimitMaxExpandLevel()));
    SkeinTools::SetGListData<PanelExpandAndRefillItem>(
        ExpandList, _data->supplyList, [this](auto& item, const Shared<SupplyBean>& troop, int32_t) {
            item.SetData(troop, PanelExpandAndRefillItem::Expand, _data->money, _data->people,
                         [this](const SupplyBean& tapped) { ChooseLevel(tapped); });
        });
}

void PanelTroopsExpand::ChooseLevel(const SupplyBean& troop)
{
    if (!HasFreeSlot()) return;
    // The dialog may outlast this page, so its callback holds a Ref and checks it before ordering.
    UIManager::Instance()->AddPopupPanel<PanelExpandDialog>()->SetData(
        _data->money, _data->people, troop, [self = Ref(this)](const MapObjId& army, int32_t level) {
            if (self) self->Expand({Share(UpLevelBean{army, level})});
        });
}

void PanelTroopsExpand::Expand(std::vector<Shared<UpLevelBean>> armies)
{
    SendOrder<UpLevelArmyReq>({.armys = std::move(armies), .mapObjId = FactoryId()});
}

// As many as there is room for, each as high as what the ones before have left allows.
void PanelTroopsExpand::OnExpandAllClick(ui::Event&)
{
    if (!_data) return;
    // Money and people run down through the whole loop, as every troop draws on them.
    TroopWndManager::Stock stock{_data->money, _data->people};
    std::map<int32_t, int32_t> materials = Materials();
    std::vector<Shared<UpLevelBean>> armies;
    for (const Shared<SupplyBean>& troop : _data->supplyList) {
        // Only troops that are really ordered count against the free slots; those skipped below
        // take none.
        if (static_cast<int32_t>(armies.size()) >= FreeSlots()) break;
        if (troop->currHp < troop->maxHp) continue;
        // Materials are kept apart by goods, so the troop's own are put into the stock before the
        // reckoning and written back after paying. If two troops need the same goods, of which
        // there are 100, and the first takes 60, the second reckons with 40.
        stock.materials = materials[troop->goodsId];
        const TroopWndManager::Price price = TroopWndManager::PriceOf(*troop);
        const int32_t level = TroopWndManager::ToExpandMaxLevel(troop->armyLevel, price, stock);
        // Not even one more level can be paid for, or the limit is reached.
        if (level <= troop->armyLevel) continue;
        stock.Pay(TroopWndManager::GetExpandConsumeRes(troop->armyLevel, level, price));
        materials[troop->goodsId] = stock.materials;
        armies.push_back(Share(UpLevelBean{troop->army, level}));
    }
    if (!armies.empty()) Expand(std::move(armies));
}

void PanelTroopsExpand::RequestCancel(const QueueItemData& entry)
{
    SendOrder<CancelUpLevelArmyReq>({.armys = entry.army, .mapObjId = FactoryId(), .index = entry.index});
    Monitor::CancelLevelupTroop(entry.id, entry.level + 1);
}

void PanelTroopsExpand::FinishAtOnce(const SupplyBean& troop)
{
    // The server wants the place in the queue, counted from 0: the third entry has index 2.
    const auto entry = std::ranges::find(_data->supplyQueue, troop.army, [](const auto& each) { return each->army; });
    Ask<QuickQueueSingleReq, QuickQueueSingleRes>(
        this,
        {.buildId = FactoryId(),
         .index = static_cast<int32_t>(entry - _data->supplyQueue.begin()),
         .id = troop.weaponId,
         .qucickFunction = {.type = static_cast<int32_t>(QuickType::ArmyAugment)}},
        [this](const auto&) { RequestQueue(); });
}
