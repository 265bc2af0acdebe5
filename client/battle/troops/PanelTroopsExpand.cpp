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

#include <algorithm>
#include <tuple>

PANEL(PanelTroopsExpand,
      nodes(QueueList, CountValueLabel, TotalTimeValueLabel, WorkingLoader, GUnlockedPromptText, ExpandList,
            MaxExpandLevel, ExpandAllBtn),
      clicks(OnAllQuickBtnClick, OnExpandAllClick),
      controllers(MoreIcon_State, WorkState_Change, Queue_IsShow, Troops_IsExist));

void PanelTroopsExpand::Init()
{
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
    ExpandAllBtn->SetEnabled(!FindExpandable().empty());
}

void PanelTroopsExpand::ChooseLevel(const SupplyBean& troop)
{
    if (!HasFreeSlot()) return;
    UIManager::Instance()->AddPopupPanel<PanelExpandDialog>()->SetData(
        _data->money, _data->people, troop, [self = Ref(this)](const MapObjId& army, int32_t level) {
            if (self) Expand(self.Get(), self->FactoryId(), {Share(UpLevelBean{army, level})});
        });
}

void PanelTroopsExpand::Expand(SkeinPanel* page, const MapObjId& place, std::vector<Shared<UpLevelBean>> armies)
{
    Ask<UpLevelArmyReq, SupplyArmyListRep>(page, {.armys = std::move(armies), .mapObjId = place}, [](const auto&) {});
}

// As many as there is room for, each as high as what the ones before have left allows.
std::vector<Shared<UpLevelBean>> PanelTroopsExpand::FindExpandable() const
{
    TroopWndManager::Stock stock{_data->money, _data->people};
    std::map<int32_t, int32_t> materials = Materials();
    std::vector<Shared<UpLevelBean>> armies;
    for (const Shared<SupplyBean>& troop : _data->supplyList) {
        if (static_cast<int32_t>(armies.size()) >= FreeSlots()) break;
        if (troop->currHp < troop->maxHp) continue;
        stock.materials = materials[troop->goodsId];
        const TroopWndManager::Price price = TroopWndManager::PriceOf(*troop);
        const int32_t level = TroopWndManager::ToExpandMaxLevel(troop->armyLevel, price, stock);
        if (level <= troop->armyLevel) continue;
        stock.Pay(TroopWndManager::GetExpandConsumeRes(troop->armyLevel, level, price));
        materials[troop->goodsId] = stock.materials;
        armies.push_back(Share(UpLevelBean{troop->army, level}));
    }
    return armies;
}

void PanelTroopsExpand::OnExpandAllClick(ui::Event&)
{
    if (!_data) return;
    if (auto armies = FindExpandable(); !armies.empty()) Expand(this, FactoryId(), std::move(armies));
}

void PanelTroopsExpand::RequestCancel(const QueueItemData& entry)
{
    Ask<CancelUpLevelArmyReq, SupplyArmyListRep>(
        this, {.armys = entry.army, .mapObjId = FactoryId(), .index = entry.index}, [](const auto&) {});
    Monitor::CancelLevelupTroop(entry.id, entry.level + 1);
}
