#include "client/battle/techs/BattleTechs.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/PlayerState.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "config/tables/tech.h"

#include <algorithm>

void BattleTechs::Take(const Shared<BattleTechTreesRep::Data>& techs)
{
    _told = techs;
    // A research that should be over is asked about again, but not at once.
    static constexpr int64_t Pause = 1000;
    const auto in = [now = ServerClock::Now()](int64_t time) { return now + std::max(time, Pause); };
    _labs[0] = {techs->lable1, in(techs->time1), techs->lableCrystal1, true};
    _labs[1] = {techs->lable2, in(techs->time2), techs->lableCrystal2, techs->hasSecondTree};
}

const BattleTechs::Lab* BattleTechs::FindLab(int32_t tech) const
{
    const auto lab = std::ranges::find(_labs, tech, &Lab::tech);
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
    int32_t most = 0;
    for (const auto& limit : limits ? config::ReadGoods(limits->value(), ',', '|') : std::vector<config::GoodsCount>())
        if (limit.goodsId == layer) most = limit.count;
    return most;
}

BattleTechs::Unlock BattleTechs::UnlockOf(int32_t layer) const
{
    const int32_t* num = _told ? _told->battleTechBranchMap.Get(layer - 1) : nullptr;
    return {.num = num ? *num : 0, .maxNum = LimitOf(layer)};
}

BattleTechState BattleTechs::GetTechState(const BattleTechTreesInfo& tech) const
{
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
    const bool isLacking = needed >= 1 && needed <= 3 && _told && _told->lobbyTechTreeType != needed;
    return isLacking ? static_cast<ETechTreeType>(needed) : ETechTreeType::None;
}

int32_t BattleTechs::CountResearchedTechs(BattlefieldTechType tree) const
{
    if (!_told) return 0;
    return static_cast<int32_t>(std::ranges::count_if(_told->battleTechTreesMap, [tree](const auto& researched) {
        const auto* tech = Config<TBattleTechTreesInfo>().Get(researched.first);
        return tech && tech->type == static_cast<int32_t>(tree) + 1;
    }));
}

std::vector<const BattleTechTreesInfo*> BattleTechs::GetTechsByTypeVsBranch(BattlefieldTechType tree, int32_t layer)
{
    std::vector<const BattleTechTreesInfo*> techs;
    for (const BattleTechTreesInfo& tech : Config<TBattleTechTreesInfo>()._data)
        if (tech.type == static_cast<int32_t>(tree) + 1 && tech.branch == layer) techs.push_back(&tech);
    std::ranges::stable_sort(techs, {}, &BattleTechTreesInfo::order);
    return techs;
}
