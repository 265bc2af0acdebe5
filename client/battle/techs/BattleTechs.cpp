/*
 * Keeps the last reply about the battle's researches and combines it with the config tables to
 * tell the state of a technology, the laboratory at work on it and what a layer still lacks.
 * GetTechState draws the others together, asking UnlockOf and FindLab. Until Take has come, no
 * research is known and both laboratories count as open and free.
 */
#include "client/battle/techs/BattleTechs.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/session/player/PlayerManager.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "config/tables/tech.h"

#include <algorithm>

void BattleTechs::Take(const Shared<BattleTechTreesRep::Data>& told)
{
    _told = told;
    // At the end of a research the server is asked again. While it says that none is left, that is once a second.
    static constexpr int64_t Least = 1000;
    // The reply gives the time left, which is kept as an end: 5000 left at 20000 ends at 25000,
    // but 0 left ends at 21000.
    const auto endAfter = [now = ServerClock::Now()](int64_t left) { return now + std::max(left, Least); };
    _labs[0] = {told->lable1, endAfter(told->time1), told->lableCrystal1, true};
    _labs[1] = {told->lable2, endAfter(told->time2), told->lableCrystal2, told->hasSecondTree};
}

const BattleTechs::Lab* BattleTechs::FindLab(int32_t tech) const
{
    const auto lab = std::ranges::find(_labs, tech, &Lab::tech);
    // An idle laboratory holds a number below 1, so without the test for tech > 0 a search for 0
    // would find one.
    return tech > 0 && lab != std::end(_labs) ? lab : nullptr;
}

bool BattleTechs::HasFreeLab() const
{
    return std::ranges::any_of(_labs, [](const Lab& lab) { return lab.isOpen && lab.tech < 1; });
}

// "layer|number,layer|number"
static int32_t LimitOf(int32_t layer)
{
    const auto* limits = Config<TClientConfig>().Get("eBattleTechUnlockNum");
    // A layer that is not listed takes 0 and so is open from the start.
    int32_t most = 0;
    for (const auto& limit : limits ? config::ReadGoods(limits->value(), ',', '|') : std::vector<config::GoodsCount>())
        if (limit.goodsId == layer) most = limit.count;
    return most;
}

BattleTechs::Unlock BattleTechs::UnlockOf(int32_t layer) const
{
    // With 4 researched in layer 2 and "3|5" in the config, layer 3 gets 4 of 5 and stays shut.
    const int32_t* num = _told ? _told->battleTechBranchMap.Get(layer - 1) : nullptr;
    return {.num = num ? *num : 0, .maxNum = LimitOf(layer)};
}

BattleTechState BattleTechs::GetTechState(const BattleTechTreesInfo& tech) const
{
    // The first obstacle found is the answer, so a lacking level hides a layer that is shut.
    if (PlayerManager::MainPlayer()._level < tech.roleLevel) return BattleTechState::LevelNotEnough;
    if (!_told) return BattleTechState::None;
    if (!UnlockOf(tech.branch).IsEnough()) return BattleTechState::UnlockNumNotEnough;
    if (_told->battleTechTreesMap.contains(tech.id)) return BattleTechState::Researched;
    return FindLab(tech.id) ? BattleTechState::Researching : BattleTechState::ReadyResearch;
}

ETechTreeType BattleTechs::GetTechTreeType(int32_t tech) const
{
    const auto* cost = Config<TBattleTechTreesCost>().Get(tech);
    const int32_t needed = cost ? cost->needTechTreesType : 0;
    // If 2 is needed and the lobby has 1, the answer is 2; if the lobby has 2 as well, it is None.
    const bool isLacking = needed >= 1 && needed <= 3 && _told && _told->lobbyTechTreeType != needed;
    return isLacking ? static_cast<ETechTreeType>(needed) : ETechTreeType::None;
}

static bool IsOf(BattlefieldTechType tree, const BattleTechTreesInfo& tech)
{
    // The table counts the trees from 1, the enum from 0: Naval is 3 here and 4 there.
    return tech.type == static_cast<int32_t>(tree) + 1;
}

int32_t BattleTechs::CountResearchedTechs(BattlefieldTechType tree) const
{
    if (!_told) return 0;
    return static_cast<int32_t>(std::ranges::count_if(_told->battleTechTreesMap, [tree](const auto& researched) {
        const auto* tech = Config<TBattleTechTreesInfo>().Get(researched.first);
        return tech && IsOf(tree, *tech);
    }));
}

std::vector<const BattleTechTreesInfo*> BattleTechs::GetTechsByTypeVsBranch(BattlefieldTechType tree, int32_t layer)
{
    std::vector<const BattleTechTreesInfo*> techs;
    for (const BattleTechTreesInfo& tech : Config<TBattleTechTreesInfo>()._data)
        if (IsOf(tree, tech) && tech.branch == layer) techs.push_back(&tech);
    // Technologies of equal order stay as the table has them.
    std::ranges::stable_sort(techs, {}, &BattleTechTreesInfo::order);
    return techs;
}
