#pragma once

#include "client/names.h"
#include "client/technology/trees/ETechTreeType.h"
#include "protocol/messages/ls/battletechtrees.h"

#include <vector>

namespace qv {
struct BattleTechTreesInfo;
}

// The trees of a battlefield, in the order of their tabs.
enum class BattlefieldTechType { GroundForces, Air_and_AT, Artilliery_and_AA, Naval, Building, Other };

enum class BattleTechState { None, Researching, ReadyResearch, LevelNotEnough, Researched, UnlockNumNotEnough };

// What has been researched on this battlefield, as its server last told it.
class BattleTechs {
public:
    static constexpr int32_t TECH_BRANCH_NUM = 4; // layers, counted from 1
    struct Lab {
        int32_t tech = 0;     // below 1: none
        int64_t end = 0;      // server time in milliseconds
        int32_t crystals = 0; // for ending it now
        bool isOpen = true;
    };

    void Take(const Shared<BattleTechTreesRep::Data>& told);
    bool IsKnown() const { return bool(_told); }
    const BattleTechTreesRep::Data& Told() const { return *_told; }
    const Lab& GetLab(int index) const { return _labs[index]; }
    const Lab* FindLab(int32_t tech) const;
    bool HasFreeLab() const;

    // Layers open one after the other.
    struct Unlock {
        int32_t num = 0;    // researched in the layer before
        int32_t maxNum = 0; // as many as that takes
        bool IsEnough() const { return num >= maxNum; }
    };
    Unlock UnlockOf(int32_t layer) const;
    BattleTechState GetTechState(const BattleTechTreesInfo& tech) const;
    // The tree of the lobby that the player would need for it, unless it is the one that he has chosen.
    ETechTreeType GetTechTreeType(int32_t tech) const;
    int32_t CountResearchedTechs(BattlefieldTechType tree) const;

    // In their order.
    static std::vector<const BattleTechTreesInfo*> GetTechsByTypeVsBranch(BattlefieldTechType tree, int32_t layer);

private:
    Shared<BattleTechTreesRep::Data> _told;
    Lab _labs[2];
};
