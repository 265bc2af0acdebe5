#pragma once

namespace qv {

// Goods that the client knows by name. The numbers are goods ids, and the resources that a city reports.
enum eGoodType {
    GT_MONEY = 1,
    GT_PEOPLE = 2,
    GT_STEEL = 3,
    GT_RARE_METAL = 4,
    GT_RUBBER = 5,
    GT_URANIUM = 6,
    GT_ALUMINUM = 7,
    GT_OIL = 8,
    GT_EXP = 10,
    GT_DIAMOND = 12,
    GT_GOLD = 13,
    GT_CHARACTEREXP = 15,
    GT_OFFICER = 18,
    GT_CRYSTAL = 24,
    GT_TIANTICOIN = 26,
    GT_CANSELECTED = 28,
    GT_FOOD = 101,
    GT_FUEL = 102,
    GT_BULLET = 103,
    GT_POLICYPOINT = 8088,
    GT_EXEQUEUE = 9002,
};

}
