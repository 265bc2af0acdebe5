#pragma once

#include "client/names.h"

#include <cstdint>
#include <string>

namespace qv {
struct SupplyBean;
}

// What forming or expanding a troop takes. Single precision, as the server reckons it.
struct ConsumeResInfo {
    float costTime = 0; // seconds
    float costMoney = 0;
    float costPeople = 0;
    float costMaterials = 0; // pieces of the weapon that the troop is made of
};

// What troops cost at each level, and how far they can be expanded. The battle server has the same rules, and the last
// word; here they tell the player beforehand.
class TroopWndManager {
public:
    // Of a troop of level 1. A factor of 0 counts as 1.
    struct Price {
        int32_t money = 0;
        int32_t people = 0;
        float timeFactor = 0;
    };
    static Price PriceOf(const SupplyBean& troop);
    // What the player has.
    struct Stock {
        int32_t money = 0;
        int32_t people = 0;
        int32_t materials = 0;

        bool Covers(const ConsumeResInfo& cost) const;
        void Pay(const ConsumeResInfo& cost);
    };

    static ConsumeResInfo GetExpandConsumeRes(int32_t fromLevel, int32_t toLevel, const Price& price);
    // `materials` is what the troop takes at level 1: see GetFormationMaterials.
    static ConsumeResInfo GetFormationConsumeRes(int32_t toLevel, int32_t baseTime, const Price& price,
                                                 float materials);
    // In a building of that weapon type and level.
    static float GetFormationMaterials(int32_t weaponId, int32_t buildingType, int32_t buildingLevel);
    // The highest level that the stock pays for; `level` itself when that is none above it.
    static int32_t ToExpandMaxLevel(int32_t level, const Price& price, const Stock& stock);

    // At the player's battle level, and at the highest one.
    static int32_t GetCurBattleLimitMaxExpandLevel();
    static int32_t GetBattleLimitMaxExpandLevel();
    // The battle level at which troops can first be expanded.
    static int32_t GetUnlockExpandBattleLevel();

    // 1D1H1M1S; seconds always: 1M0S.
    static std::string GetDurationStr(int32_t seconds);
    // 25H1M1S, without the parts that are 0: 1H, and nothing for 0.
    static std::string GetHoursStr(int32_t seconds);
};
