/*
 * Answers questions about costs, rewards and ranks from the config tables. The cost list joins a
 * building's cost with the city's stock, in entries that PanelConsumeItem can show. The other
 * functions pick rows or texts by an id, and the rows they return still belong to the tables.
 */
#include "client/ui/goods/CostList.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/goods/GoodsManager.h"
#include "config/GoodType.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/building.h"
#include "config/tables/gang.h"
#include "engine/maths/Vector.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/login.h"

std::vector<ConsumeData> GameUtils::GetCostListByCost(const BuildingCost& cost, const CityInfo* city)
{
    // Both a missing city and goods that it doesn't hold count as 0.
    const auto stock = [city](int32_t goods) {
        const Shared<ResInfo>* owned = city ? city->resMap.Get(goods) : nullptr;
        return owned ? (*owned)->num : 0;
    };
    std::vector<ConsumeData> list;
    // The time entry names no goods, which is how PanelConsumeItem tells it apart. It is shown in
    // seconds, so a costTime of 5 becomes 300.
    if (cost.costTime > 0) list.push_back({.ConsumeCount = cost.costTime * 60});
    if (cost.costPeople > 0) list.push_back({GT_PEOPLE, ToInt(cost.costPeople), stock(GT_PEOPLE)});
    if (cost.costMoney > 0) list.push_back({GT_MONEY, ToInt(cost.costMoney), stock(GT_MONEY)});

    std::vector<config::GoodsCount> resources;
    config::SetCount(resources, cost.resIdKey1, cost.numValue1);
    config::SetCount(resources, cost.resIdKey2, cost.numValue2);
    config::SetCount(resources, cost.resIdKey3, cost.numValue3);
    config::SetCount(resources, cost.resIdKey4, cost.numValue4);
    config::SetCount(resources, cost.resIdKey5, cost.numValue5);
    for (const auto& [goods, count] : resources)
        if (goods != 0 && GoodsManager::GetGoods(goods)) list.push_back({goods, count, stock(goods)});
    return list;
}

// One package has several rows with the same id, so the whole table is searched. They come in the
// table's order, and the list is empty for an unknown id.
std::vector<const BattlefieldGiftpackageInfo*> GameUtils::GetBattlefieldGiftPackageInfoList(int32_t giftId)
{
    std::vector<const BattlefieldGiftpackageInfo*> levels;
    for (const auto& row : Config<TBattlefieldGiftpackageInfo>()._data)
        if (row.id == giftId) levels.push_back(&row);
    return levels;
}

const LobbyGangBattlescoreLevel* GameUtils::GetScoreLevel(int32_t scoreLevel, int32_t& level)
{
    // From 2 on the stars go round in threes: 2, 3 and 4 give 1, 2 and 3, and 5 starts again at 1.
    // `level` is set even when no row is returned.
    level = scoreLevel < 2 ? 0 : (scoreLevel - 2) % 3 + 1;
    return scoreLevel < 1 ? nullptr : Config<TLobbyGangBattlescoreLevel>().Get(scoreLevel);
}

std::string Global::GetGoodsTypeString(int32_t nGoodType)
{
    switch (nGoodType) {
    case GoodsType::Supply:
        return Localization::Get("GOODS_TYPE_SUPPLY");
    case GoodsType::Resource:
        return Localization::Get("GOODS_TYPE_RES");
    case GoodsType::Armament:
        return Localization::Get("GOODS_TYPE_ARMS");
    case GoodsType::Tech:
        return Localization::Get("GOODS_TYPE_TECH");
    case GoodsType::Blueprint:
        return Localization::Get("GOODS_TYPE_BLUEPRINT");
    case GoodsType::Others:
        return Localization::Get("GOODS_TYPE_OTHER");
    default:
        return "";
    }
}
