#pragma once

#include "client/names.h"
#include "client/technology/trees/ETechTreeType.h"
#include "protocol/messages/lobby/gang_techtree.h"

#include <map>

namespace qv {
struct TechTreesCost;
struct TechTreesInfo;
}

// The player's trees as the lobby last told them. Each researched level is a point of its tree; the player can take
// them back and hand them out anew.
class TechTrees {
public:
    struct Lab {
        int32_t tech = 0; // 0: none
        int64_t left = 0; // milliseconds, as the lobby last told
        int64_t end = 0;  // server time in milliseconds
    };

    // What the player has handed out and not sent stays.
    void Take(const Shared<LobbyTechTreesRep::Data>& told);
    bool IsKnown() const { return bool(_told); }
    const LobbyTechTreesRep::Data& Told() const { return *_told; }

    const Lab& GetLab(int index) const { return _labs[index]; }
    // The lab that researches it, or none.
    const Lab* FindLab(int32_t tech) const;
    void SetLabTime(int32_t tech, int64_t milliseconds);
    bool IsResearching(ETechTreeType tree) const;
    bool HasFreeLab() const;
    int64_t GetLastFreeTime() const; // seconds of research that may be skipped

    int32_t PointsOf(ETechTreeType tree) const;
    // What the next research in the tree takes. None without a table.
    const TechTreesCost* PriceOfNext(ETechTreeType tree) const;
    // For finishing a research now that takes so many seconds more.
    static int32_t GetQuickFinishDiamondCost(int64_t seconds);

    // The researched level, or the one that the player gives it.
    int32_t LevelOf(int32_t tech) const;
    enum class State { Unknown, Full, Closed, Open, Researching, Redone, LabsBusy };
    State GetTechStateS(const TechTreesInfo& tech) const;

    void BeginRedo() { _isRedoing = true, _cacheRedoRank.clear(); }
    void EndRedo() { _isRedoing = false; }
    bool IsRedoing() const { return _isRedoing; }
    int32_t FreePointsOf(ETechTreeType tree) const;
    // As far as its levels and the free points go.
    void Assign(const TechTreesInfo& tech, int32_t level);
    const std::map<int32_t, int32_t>& Assigned() const { return _cacheRedoRank; }

private:
    int32_t ResearchedLevelOf(int32_t tech) const;
    bool IsOpen(const TechTreesInfo& tech) const;

    Shared<LobbyTechTreesRep::Data> _told;
    Lab _labs[2];
    bool _isRedoing = false;
    std::map<int32_t, int32_t> _cacheRedoRank;
};
