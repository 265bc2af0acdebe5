/*
 * Lists damaged troops and sends the orders to refill them, once the building has the level for
 * it. Init either requests the queue or shows which level is needed. The data held in _data then
 * feeds both the rows and the button that refills many at once. A row's tap and that button meet
 * in Refill, which sends one request for the armies it is given.
 */
#include "client/battle/troops/PanelRefillTroop.h"

#include "client/battle/troops/PanelExpandAndRefillItem.h"
#include "client/battle/troops/PanelTroopsMain.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/army.h"

#include <algorithm>

PANEL(PanelRefillTroop,
      nodes(QueueList, CountValueLabel, TotalTimeValueLabel, WorkingLoader, NotOpenPromptText, RefillTroopList),
      clicks(OnAllQuickBtnClick, OnFillupQueueClick),
      controllers(MoreIcon_State, WorkState_Change, Queue_IsShow, Troops_IsExist));

void PanelRefillTroop::Init()
{
    const int32_t opens = _parent->OpenFillupLevel();
    // The required level itself is enough: where 5 is required, level 5 requests the queue and
    // level 4 gets the prompt.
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
    // Ties on hit points fall to the weapon id, and troops equal in both keep the order they had.
    std::ranges::stable_sort(troops, {}, [](const auto& troop) { return std::pair(troop->currHp, troop->weaponId); });
}

void PanelRefillTroop::ShowTroops()
{
    SkeinTools::SetGListData<PanelExpandAndRefillItem>(
        RefillTroopList, _data->supplyList, [this](auto& item, const Shared<SupplyBean>& troop, int32_t) {
            item.SetData(troop, PanelExpandAndRefillItem::Refill, _data->money, _data->people,
                         [this](const SupplyBean& tapped) {
                             if (HasFreeSlot()) Refill({tapped.army});
                         });
        });
}

void PanelRefillTroop::Refill(std::vector<MapObjId> armies)
{
    SendOrder<SupplyArmyReq>({.armys = std::move(armies), .mapObjId = FactoryId()});
}

// As many as there is room for, and as can be paid for together.
void PanelRefillTroop::OnFillupQueueClick(ui::Event&)
{
    if (!_data) return;
    int32_t money = _data->money, people = _data->people;
    std::map<int32_t, int32_t> materials = Materials();
    std::vector<MapObjId> armies;
    for (const Shared<SupplyBean>& troop : _data->supplyList) {
        if (static_cast<int32_t>(armies.size()) >= FreeSlots()) break;
        // Goods missing from the map count as a stock of 0, so a troop that needs some of them is
        // passed over.
        int32_t& stock = materials[troop->goodsId];
        // A troop that is too dear doesn't end the search: with 100 money and costs of 80, 50 and
        // 20, the first and third are taken and nothing is left.
        if (money < troop->costMoney || people < troop->costPeople || stock < troop->costMaterials) continue;
        money -= troop->costMoney;
        people -= troop->costPeople;
        stock -= troop->costMaterials;
        armies.push_back(troop->army);
    }
    if (!armies.empty()) Refill(std::move(armies));
}

void PanelRefillTroop::RequestCancel(const QueueItemData& entry)
{
    SendOrder<CancelSupplyArmyReq>({.armys = entry.army, .mapObjId = FactoryId(), .index = entry.index});
    Monitor::CancelFillupTroop(entry.id);
}

void PanelRefillTroop::FinishAtOnce(const SupplyBean& troop)
{
    constexpr int32_t AtOnce = 1;
    SendOrder<SupplyArmyReq>({.type = AtOnce, .armys = {troop.army}, .mapObjId = FactoryId()});
}
