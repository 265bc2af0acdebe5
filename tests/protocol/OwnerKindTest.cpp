#include "protocol/messages/common/map.h"

#include <gtest/gtest.h>

using qv::MapObjId;

// What the four highest bits of an owner say: r role, g alliance, n NPC side, f faction, F faction's alliance.
TEST(MapObjId, KnowsWhatKindOfOwnerItHas)
{
    const char* const kinds[16] = {"r", "n", "g", "g", "rf", "gF", "", "", "", "", "", "", "", "", "", ""};
    for (uint64_t top = 0; top < 16; ++top) {
        MapObjId id;
        id.owner = static_cast<int64_t>(top << 60 | 3);
        std::string kind;
        if (id.isRole()) kind += 'r';
        if (id.isGang()) kind += 'g';
        if (id.isNpc()) kind += 'n';
        if (id.isFaction()) kind += 'f';
        if (id.isFactionGang()) kind += 'F';
        EXPECT_EQ(kind, kinds[top]) << "top bits " << top;
    }
}
