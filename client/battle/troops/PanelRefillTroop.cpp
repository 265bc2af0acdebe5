#include "client/battle/troops/PanelRefillTroop.h"

#include "client/battle/troops/PanelExpandAndRefillItem.h"
#include "client/battle/troops/PanelTroopsMain.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/army.h"

#include <algorithm>

PANEL(PanelRefillTroop,
      nodes(QueueList, CountValueLabel, TotalTimeValueLabel, WorkingLoader, NotOpenPromptText, RefillTroopList,
            RefillAllBtn),
      clicks(OnAllQuickBtnClick, OnFillupQueueClick),
      controllers(MoreIcon_State, WorkState_Change, Queue_IsShow, Troops_IsExist));

void PanelRefillTroop::OnCreate()
{
    TroopQueuePage::OnCreate();
    Listen<ArmyQuickCostRep>(&PanelRefillTroop::OnArmyQuickCostRep);
}

void PanelRefillTroop::Init()
{
    const int32_t opens = _parent->OpenFillupLevel();
    const bool isOpen = _parent->CurBuildingLevel() >= opens;
    SetPage("Troops_IsExist", isOpen ? Exists : NotOpen);
    if (isOpen) return RequestQueue();
    NotOpenPromptText->SetText(ui::Format(Localization::Get("TROOP_FILL_UP_NOT_OPEN_TIPS"), {opens}));
}

int32_t PanelRefillTroop::QueueOf(const ArmyBuildingProduct& product) const
{
    return product.fillupQueue;
}

// The weakest first.
void PanelRefillTroop::Sort(Troops& troops) const
{
    std::ranges::stable_sort(troops, {}, [](const auto& troop) { return std::pair(troop->currHp, troop->weaponId); });
}

void PanelRefillTroop::ShowTroops()
{
    std::vector<MapObjId> armies;
    for (const Shared<SupplyBean>& troop : _data->supplyList)
        armies.push_back(troop->army);
    _rows.Show(std::move(armies));
    SkeinTools::SetGListData<PanelExpandAndRefillItem>(
        RefillTroopList, _data->supplyList, [this](auto& item, const Shared<SupplyBean>& troop, int32_t) {
            item.SetData(troop, PanelExpandAndRefillItem::Refill, _data->money, _data->people,
                         [this](const SupplyBean& tapped) {
                             if (_rows.MayTap() && HasFreeSlot()) Refill({tapped.army});
                         });
        });
    RefillAllBtn->SetEnabled(!FindRefillable().empty());
}

void PanelRefillTroop::Refill(std::vector<MapObjId> armies)
{
    Ask<SupplyArmyReq, SupplyArmyListRep>(this, {.armys = std::move(armies), .mapObjId = FactoryId()},
                                          [](const auto&) {});
}

// As many as there is room for, and as can be paid for together.
std::vector<MapObjId> PanelRefillTroop::FindRefillable() const
{
    int32_t money = _data->money, people = _data->people;
    std::map<int32_t, int32_t> materials = Materials();
    std::vector<MapObjId> armies;
    for (const Shared<SupplyBean>& troop : _data->supplyList) {
        if (static_cast<int32_t>(armies.size()) >= FreeSlots()) break;
        int32_t& stock = materials[troop->goodsId];
        if (money < troop->costMoney || people < troop->costPeople || stock < troop->costMaterials) continue;
        money -= troop->costMoney;
        people -= troop->costPeople;
        stock -= troop->costMaterials;
        armies.push_back(troop->army);
    }
    return armies;
}

void PanelRefillTroop::OnFillupQueueClick(ui::Event&)
{
    if (!_data) return;
    if (auto armies = FindRefillable(); !armies.empty()) Refill(std::move(armies));
}

void PanelRefillTroop::RequestCancel(const QueueItemData& entry)
{
    Ask<CancelSupplyArmyReq, SupplyArmyListRep>(
        this, {.armys = entry.army, .mapObjId = FactoryId(), .index = entry.index}, [](const auto&) {});
    Monitor::CancelFillupTroop(entry.id);
}

// --- The server offers to finish one at once

void PanelRefillTroop::OnArmyQuickCostRep(const ArmyQuickCostRep::Data& offer)
{
    if (offer.type != Type || !_data) return;
    const auto& queue = _data->supplyQueue;
    const auto troop = std::ranges::find(queue, offer.mapObjId, [](const auto& each) { return each->army; });
    if (troop == queue.end()) return;
    UIManager::Instance()->ShowCrystalCostBox(
        ui::Format(Localization::Get("TROOP_INFO_FILL_UP_DIAMOND_COST"), {(*troop)->unit()}), offer.diamond,
        [self = Ref(this), army = offer.mapObjId, price = offer.diamond] {
            if (self) self->FinishAtOnce(army, price);
        });
}

void PanelRefillTroop::FinishAtOnce(const MapObjId& army, int32_t price)
{
    constexpr int32_t LackGems = 168, AtOnce = 1;
    if (_data->diamond < price) return ErrCodeManager::ShowServerError(LackGems);
    Ask<SupplyArmyReq, SupplyArmyListRep>(this, {.type = AtOnce, .armys = {army}, .mapObjId = FactoryId()},
                                          [](const auto&) {});
}
