/*
 * Counts what the player owns and compares two such counts. Now notes the amounts, what comes in
 * by the hour and the time; HasPaid and HasLost make a fresh count and hold it against the one
 * they are called on. Income between the two is allowed for by the rates noted first.
 */
#include "app/Wealth.h"

#include "client/session/player/PlayerManager.h"
#include "client/ui/PlayerState.h"
#include "config/GoodType.h"
#include "engine/Clock.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

static constexpr std::pair<const char*, eGoodType> Stored[] = {
    {"people", GT_PEOPLE}, {"steel", GT_STEEL}, {"oil", GT_OIL}, {"rubber", GT_RUBBER}};

Wealth Wealth::Now()
{
    const PlayerState::Purse purse = PlayerState::Current().GetPurse();
    Wealth wealth;
    wealth.time = Clock::RealNow();
    wealth.owned = {{"gems", {purse.diamond}}, {"crystals", {purse.crystal}}, {"gold", {purse.gold}}};
    // Outside a battle these names are missing altogether, which is not the same as having 0 of
    // them.
    if (!GameUtils::IsInBattle()) return wealth;
    const PlayerInfo& player = PlayerManager::MainPlayer();
    wealth.owned["money"] = {player._money, player._moneyRate};
    for (const auto& [name, goods] : Stored)
        for (const auto& city : player._cityinfos)
            if (const auto* store = city->resMap.Get(goods)) {
                // Adds up all cities. A good that no city stores gets no entry.
                wealth.owned[name].count += (*store)->num;
                wealth.owned[name].rate += (*store)->rate;
            }
    return wealth;
}

bool Wealth::HasPaid(const Price& price) const
{
    const Wealth now = Now();
    // A name that neither count has, such as a misspelt one, must not pass as paid.
    const auto isKnown = [&](const auto& each) { return owned.contains(each.first) || now.owned.contains(each.first); };
    if (!std::ranges::all_of(price, isKnown)) return false;
    // A minute that has begun counts in full: 30 seconds give 1, 90 seconds give 2.
    const double minutes = std::floor((now.time - time) / 60) + 1;
    return std::ranges::all_of(owned, [&](const auto& each) {
        const auto& [name, was] = each;
        const auto paid = price.find(name);
        const auto has = now.owned.find(name);
        // What is there beyond the expected rest. Had 500, has 445, paid 60: 5 more.
        const int32_t more =
            (has == now.owned.end() ? 0 : has->second.count) - was.count + (paid == price.end() ? 0 : paid->second);
        // With 600 an hour and one minute, up to 10 more may have come in, so 5 is fine. Below 0
        // more has gone than the price. What has no rate must match exactly.
        return more >= 0 && more <= was.rate * minutes / 60;
    });
}

bool Wealth::HasLost() const
{
    const Wealth now = Now();
    return std::ranges::any_of(owned, [&](const auto& each) {
        // A name that is gone counts as lost, as money does once the battle is over.
        const auto has = now.owned.find(each.first);
        return has == now.owned.end() || has->second.count < each.second.count;
    });
}

std::string Wealth::Tell() const
{
    std::string all;
    for (const auto& [name, has] : owned)
        all += fmt::format("{}{} {}", all.empty() ? "" : ", ", has.count, name);
    return all;
}
