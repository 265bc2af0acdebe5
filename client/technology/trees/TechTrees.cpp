/*
 * Answers what the player can research, from the lobby's last message, the tables and a local
 * draft of levels. Take stores the message and turns the labs' remaining times into ends on the
 * server clock. While a redo runs, LevelOf reads the draft in _cacheRedoRank in place of the
 * researched levels, and IsOpen and Assign go by it. PointsOf and GetTechStateS can be asked
 * before the first message; GetLastFreeTime needs one.
 */
#include "client/technology/trees/TechTrees.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "config/QuickFinish.h"
#include "config/tables/tech.h"

#include <algorithm>

void TechTrees::Take(const Shared<LobbyTechTreesRep::Data>& trees)
{
    _told = trees;
    const int64_t now = ServerClock::Now();
    // The lobby tells the time left, so the end is fixed once against the server clock: 60000 left
    // at 1000000 ends at 1060000.
    _labs[0] = {trees->id1, trees->time1, now + trees->time1};
    _labs[1] = {trees->id2, trees->time2, now + trees->time2};
}

// --- Labs

const TechTrees::Lab* TechTrees::FindLab(int32_t tech) const
{
    const auto lab = std::ranges::find(_labs, tech, &Lab::tech);
    // An idle lab holds 0, so without the check a search for technology 0 would find one.
    return tech > 0 && lab != std::end(_labs) ? lab : nullptr;
}

void TechTrees::SetLabTime(int32_t tech, int64_t milliseconds)
{
    if (const Lab* lab = FindLab(tech)) _labs[lab - _labs] = {tech, milliseconds, ServerClock::Now() + milliseconds};
}

bool TechTrees::IsResearching(ETechTreeType tree) const
{
    return std::ranges::any_of(_labs, [tree](const Lab& lab) {
        const auto* tech = Config<TTechTreesInfo>().Get(lab.tech);
        return tech && tech->type == static_cast<int32_t>(tree);
    });
}

bool TechTrees::HasFreeLab() const
{
    // The second lab counts only while researchNum is above 1. Before the first message lab 0 is
    // idle, so _told isn't reached.
    return _labs[0].tech < 1 || (_labs[1].tech < 1 && _told->researchNum > 1);
}

int64_t TechTrees::GetLastFreeTime() const
{
    return std::max<int64_t>(0, _told->lastFreeTime / 1000);
}

// --- Points and prices

int32_t TechTrees::PointsOf(ETechTreeType tree) const
{
    const int32_t* points = _told ? _told->techNum.Get(static_cast<int32_t>(tree)) : nullptr;
    return points ? *points : 0;
}

const TechTreesCost* TechTrees::PriceOfNext(ETechTreeType tree) const
{
    return Config<TTechTreesCost>().Next(PointsOf(tree));
}

int32_t TechTrees::GetQuickFinishDiamondCost(int64_t seconds)
{
    return config::QuickFinishCost(seconds);
}

// --- Technologies

int32_t TechTrees::ResearchedLevelOf(int32_t tech) const
{
    const auto* known = _told ? _told->techMap.Get(tech) : nullptr;
    return known ? std::max(0, (*known)->level) : 0;
}

int32_t TechTrees::LevelOf(int32_t tech) const
{
    if (!_isRedoing) return ResearchedLevelOf(tech);
    const auto level = _cacheRedoRank.find(tech);
    return level == _cacheRedoRank.end() ? 0 : level->second;
}

bool TechTrees::IsOpen(const TechTreesInfo& tech) const
{
    const auto tree = static_cast<ETechTreeType>(tech.type);
    const int32_t points = PointsOf(tree) - (_isRedoing ? FreePointsOf(tree) : 0);
    if (points < tech.techPoint) return false;
    const TechTreesInfo* needed = tech.preTech > 0 ? Config<TTechTreesInfo>().Get(tech.preTech) : nullptr;
    // The needed technology must be at its top level, not just begun; one that the table lacks
    // keeps this one closed.
    return tech.preTech < 1 || (needed && LevelOf(needed->id) == needed->maxLevel);
}

TechTrees::State TechTrees::GetTechStateS(const TechTreesInfo& tech) const
{
    if (!_told) return State::Unknown;
    if (_isRedoing) return IsOpen(tech) ? State::Redone : State::Closed;
    if (LevelOf(tech.id) == tech.maxLevel) return State::Full;
    if (FindLab(tech.id)) return State::Researching;
    if (!IsOpen(tech)) return State::Closed;
    return std::ranges::any_of(_labs, [](const Lab& lab) { return lab.tech < 1; }) ? State::Open : State::LabsBusy;
}

int32_t TechTrees::FreePointsOf(ETechTreeType tree) const
{
    int32_t free = PointsOf(tree);
    for (const auto& [tech, level] : _cacheRedoRank)
        free -= level;
    return free;
}

void TechTrees::Assign(const TechTreesInfo& tech, int32_t level)
{
    // The level given so far may be spent again: at level 1 with 2 points free and a top level of
    // 5, asking for 4 gives 3. The max below keeps clamp's upper bound from falling under 0.
    const int32_t most =
        std::min(tech.maxLevel, LevelOf(tech.id) + FreePointsOf(static_cast<ETechTreeType>(tech.type)));
    _cacheRedoRank[tech.id] = std::clamp(level, 0, std::max(0, most));
}
