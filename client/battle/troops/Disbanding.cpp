/*
 * Adds up the refund for the chosen troops, shows it in a dialog and passes on the ids once the
 * player agrees. One loop fills both the sums and the ids, so loaded carriers are missing from
 * both. Nothing is disbanded here: that is left to the callback.
 */
#include "client/battle/troops/Disbanding.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/GoodType.h"
#include "config/tables/army.h"
#include "config/tables/weapon.h"
#include "engine/Log.h"

#include <cmath>
#include <limits>

namespace {

struct Refund {
    int32_t money = 0, people = 0, steel = 0;
};

bool IsLoadedCarrier(const Shared<StockBean>& troop)
{
    return troop->maxCapacity > 0 && troop->currCapacity > 0;
}

// A part of what the troop has cost, by its strength.
void Add(Refund& refund, const StockInfoRep::Data& place, const StockBean& troop)
{
    const int32_t type = troop.type.weapType;
    const ArmyProductCost* cost = Config<TArmyProductCost>().Get(type);
    if (!cost) return Log::Error("Cannot find ArmyProductCost id = {}", type);
    const WeaponProductCost* weapon = Config<TWeaponProductCost>().Get(cost->goodsId);
    if (!weapon) return Log::Error("Cannot find WeaponProductCost id = {}", cost->goodsId);
    // Only the strength that is left counts, and each resource is rounded up per troop, not once
    // for the sum. With 50 of 200 hp the ratio is 0.25; a cost of 100 at a factor of 0.5 gives
    // 12.5, so 13, and two such troops give 26. The test keeps a maxHp of 0 from dividing.
    const float ratio = troop.maxHp > 0 ? static_cast<float>(troop.currHp) / static_cast<float>(troop.maxHp) : 0;
    refund.money += ToInt(std::ceil(place.moneyFactor * (cost->costMoney * ratio)));
    refund.people += ToInt(std::ceil(place.peopleFactor * (cost->costPeople * ratio)));
    refund.steel += ToInt(std::ceil(place.steelFactor * (ratio * static_cast<float>(weapon->num1))));
}

}

void AskToDisband(const StockInfoRep::Data& place, const TroopCards::Troops& troops,
                  std::function<void(std::vector<MapObjId>)> disband)
{
    constexpr int32_t AreLoaded = 208;
    if (troops.empty()) return;
    Refund refund;
    std::vector<MapObjId> ids;
    for (const Shared<StockBean>& troop : troops) {
        if (IsLoadedCarrier(troop)) continue;
        Add(refund, place, *troop);
        ids.push_back(troop->id);
    }
    // Reached when the choice held nothing but loaded carriers. An empty choice has already
    // returned without a word.
    if (ids.empty()) return ErrCodeManager::ShowServerError(AreLoaded);
    // Players receive these amounts instead of paying them, so the owned amount is set to the
    // largest int32 and no refund can exceed it.
    constexpr int32_t Enough = std::numeric_limits<int32_t>::max();
    UIManager::Instance()->ShowConsumeDialog(
        Localization::Get("TROOP_DISBAND_TITLE"), ui::Format(Localization::Get("TROOP_DISBAND_DESC1"), {ids.size()}),
        {{GT_MONEY, refund.money, Enough}, {GT_PEOPLE, refund.people, Enough}, {GT_STEEL, refund.steel, Enough}},
        EShowStyle::e_confirmAndCancel, {}, {}, [ids, disband = std::move(disband)] { disband(ids); });
}
