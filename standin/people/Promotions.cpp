/*
 * Compares each role's rank level with that of its previous poll and writes a letter when it
 * differs.
 */
#include "protocol/messages/lobby/common.h"
#include "standin/people/Letters.h"
#include "standin/world/Feature.h"
#include "standin/world/TextAbout.h"

#include <utility>

// Headquarters writes to whoever has a new rank.

namespace standin {

struct KnownRank {
    int32_t level = 0;
};

static const Feature promotions([](World& world) {
    world.OnPoll([](Role& role, qv::LobbySynPoolRep::Data&) {
        const int32_t level = role.rank.level, before = std::exchange(role.Kept<KnownRank>().level, level);
        // 0 means that no poll has come before: the level is just remembered, without a letter.
        if (before == 0 || before == level) return;
        WriteFromHeadquarters(role, TextAbout(role.ranks->Get(level)->_name, "##MAIL_PROMOTED"), "##MAIL_PROMOTED_TEXT",
                              {});
    });
});

}
