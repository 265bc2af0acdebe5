/*
 * Keeps the last list that the server sent for one kind of troop queue and shows it as troops and
 * as a running queue. RequestQueue asks for the list; the reply replaces _data, fixes the queue
 * size, and then feeds ShowTroops and ShowQueue. Finishing a troop at once takes another round:
 * the server's offer is matched to a queued troop, the player confirms the price, and the derived
 * page pays in FinishAtOnce. The helpers that read _data need a list to have come first.
 */
#include "client/battle/troops/TroopQueuePage.h"

#include "client/battle/troops/PanelTroopsMain.h"
#include "client/battle/troops/TroopIcon.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/technology/TroopSkinManager.h"
#include "client/ui/AudioManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/army.h"

#include <algorithm>

void TroopQueuePage::OnCreate()
{
    QueueBase::OnCreate();
    Listen<SupplyArmyListRep>(&TroopQueuePage::OnSupplyArmyListRep);
    Listen<ArmyQuickCostRep>(&TroopQueuePage::OnArmyQuickCostRep);
}

MapObjId TroopQueuePage::FactoryId() const
{
    return _parent->Place()._id;
}

// Without a row the server alone decides.
int32_t TroopQueuePage::FindQueueSize()
{
    // A missing row gives 0 to the caller but leaves _queueSize as it was, so FreeSlots and
    // ShowQueue go on with the earlier size.
    const auto* product = Config<TArmyBuildingProduct>().Get(
        {CurrentBattle::Id(), _parent->Place()._weaponType, _parent->CurBuildingLevel()});
    if (product) _queueSize = QueueOf(*product);
    return product ? _queueSize : 0;
}

void TroopQueuePage::RequestQueue()
{
    AskToShow<SupplyArmyListReq, SupplyArmyListRep>(this, {.type = _listType, .mapObjId = FactoryId()});
}

void TroopQueuePage::OnProgressFinished()
{
    AudioManager::Instance()->PlayEffect("action_success");
    QueueBase::OnProgressFinished();
}

// Replies for both kinds of list arrive here. One of the other kind never touches _data; it only
// reaches OnOtherList, and only while this page is shown.
void TroopQueuePage::OnSupplyArmyListRep(const Shared<SupplyArmyListRep::Data>& reply)
{
    // What says that the page isn't open stays.
    const bool isShown = IsActive() && Panel->GetController("Troops_IsExist")->GetSelectedIndex() != NotOpen;
    if (reply->type != _listType) return isShown ? OnOtherList() : void();
    _data = reply;
    FindQueueSize();
    if (!IsActive()) return ShowQueue(); // its time runs on
    if (!isShown) return;
    Sort(_data->supplyList);
    SetPage("Troops_IsExist", _data->supplyList.empty() && _data->supplyQueue.empty() ? Nobody : Exists);
    ShowTroops();
    ShowQueue();
}

void TroopQueuePage::ShowQueue()
{
    // The server's times are in milliseconds, those of the state in seconds.
    constexpr float Second = 1000;
    State state{.buildId = FactoryId(),
                .quickType = _quickType,
                .passTime = static_cast<float>(_data->passTime) / Second,
                .maxQueueSize = _queueSize};
    for (const Shared<SupplyBean>& troop : _data->supplyQueue) {
        state.entries.push_back({.index = static_cast<int32_t>(state.entries.size()),
                                 .id = troop->weaponId,
                                 .name = troop->unit(),
                                 .iconName = TroopIcon(troop->weaponId),
                                 .costTime = static_cast<float>(troop->costTime) / Second,
                                 .quickType = _quickType,
                                 .army = troop->army,
                                 .level = troop->armyLevel,
                                 .hasOtherSkin = TroopSkinManager::Instance()->IsDiffEffectAndShow(troop->weaponId)});
        state.totalTime += state.entries.back().costTime;
    }
    // The time passed counts against the whole queue: troops of 60 and 90 seconds with 15 passed
    // leave 135.
    state.totalTime -= state.passTime;
    SetData(std::move(state));
}

// The server offers to finish one at once.
void TroopQueuePage::OnArmyQuickCostRep(const ArmyQuickCostRep::Data& offer)
{
    // An offer is dropped when it is for the other kind, when no list has come yet, or when its
    // troop is no longer in the queue.
    if (offer.type != _listType || !_data) return;
    const auto& queue = _data->supplyQueue;
    const auto found = std::ranges::find(queue, offer.mapObjId, [](const auto& each) { return each->army; });
    if (found == queue.end()) return;
    const char* text =
        _quickType == QuickType::ArmySupply ? "TROOP_INFO_FILL_UP_DIAMOND_COST" : "TROOP_INFO_LEVEL_UP_DIAMOND_COST";
    // The answer comes later, when the page may be gone and _data replaced. So the troop and the
    // price are kept from the offer, while the diamonds are read at the moment of the answer.
    UIManager::Instance()->ShowCrystalCostBox(ui::Format(Localization::Get(text), {(*found)->unit()}), offer.diamond,
                                              [self = Ref(this), troop = *found, price = offer.diamond] {
                                                  constexpr int32_t LackGems = 168;
                                                  if (!self) return;
                                                  if (self->_data->diamond < price)
                                                      return ErrCodeManager::ShowServerError(LackGems);
                                                  self->FinishAtOnce(*troop);
                                              });
}

bool TroopQueuePage::HasFreeSlot() const
{
    if (FreeSlots() > 0) return true;
    Tell("100080");
    return false;
}

// Each entry carries the amount for its goods, so troops of the same goods overwrite each other's
// entry instead of adding to it.
std::map<int32_t, int32_t> TroopQueuePage::Materials() const
{
    std::map<int32_t, int32_t> materials;
    for (const Shared<SupplyBean>& troop : _data->supplyList)
        materials[troop->goodsId] = troop->materials;
    return materials;
}
