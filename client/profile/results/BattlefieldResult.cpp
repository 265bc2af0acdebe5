/*
 * Turns the battle server's closing notice into the lobby's result record, so that one panel can
 * show both. Plain fields are copied, nested records go through Same, and army and leader power
 * come from PlayerManager.
 */
#include "client/profile/results/BattlefieldResult.h"

#include "client/session/player/PlayerManager.h"
#include "protocol/codec/Octets.h"
#include "protocol/codec/Type.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace {

bool AreAlike(const qvio::Type& a, const qvio::Type& b)
{
    // Order counts as well as kind and name, and both must have equally many fields. Nested
    // records are compared in depth; their type names play no part.
    return std::ranges::equal(a.fields, b.fields, [](const qvio::Field& x, const qvio::Field& y) {
        const bool isRecord = x.kind == qvio::Kind::Record && y.kind == x.kind;
        return x.kind == y.kind && std::string_view(x.name) == y.name && (!isRecord || AreAlike(*x.record, *y.record));
    });
}

// Both servers have the same records, under names of their own: as bytes they are one.
template <class To, class From>
To Same(const From& from)
{
    // Checked before any byte is written: Unmarshal reads what From wrote, so a differing layout
    // would put values into the wrong fields.
    if (!AreAlike(From::TYPE, To::TYPE)) throw std::logic_error(fmt::format("{} has changed", From::TYPE.name));
    qvio::OctetsStream written;
    from.Marshal(written);
    qvio::OctetsStream read(written.Written());
    To to;
    to.Unmarshal(read);
    return to;
}

// A call without a named To comes here, since the template can't deduce it. Only total and curr
// are carried over; the keys stay the same.
Map<int32_t, Shared<LobbyRecordInfo>> Same(const Map<int32_t, Shared<BattlefieldRecordInfo>>& from)
{
    Map<int32_t, Shared<LobbyRecordInfo>> to;
    for (const auto& [key, record] : from)
        to[key] = Share(LobbyRecordInfo{.total = record->total, .curr = record->curr});
    return to;
}

}

Shared<BattlefieldResult> ReadResult(const NotifyBattlefieldClose::Data& notice)
{
    // This is the player's current state, so the call must come while PlayerManager still holds
    // this battle.
    const PlayerInfo& player = PlayerManager::MainPlayer();
    // Designated initializers must follow the order of declaration; fields left out, such as
    // winSeasonScore, keep their defaults.
    return Share(BattlefieldResult{
        .id = notice.id,
        .originalType = notice.originalType,
        .duration = notice.duration,
        ._closeCauseId = notice._closeCauseId,
        .parames = notice.parames,
        .level = notice.level,
        .armyNum = player._curArmyNum,
        .armyNumLimit = player._maxArmyNum,
        .leaderShip = player._curLeaderPower,
        .leaderShipLimit = player._maxLeaderPower,
        .kill = notice.kill,
        .personalRank = notice.personalRank,
        .aceForces = notice.aceForces,
        .reward = {.grade = notice.reward.grade, .goods = notice.reward.goods, .state = false},
        .lost = notice.lost,
        .produce = notice.produce,
        .builds = Same(notice.builds),
        .resources = Same(notice.resources),
        .privateScore = notice.privateScore,
        .result = notice.result,
        .selfGangVPointDetail = Same<LobbyGangVPointDetail>(notice.selfGangVPointDetail),
        .otherGangVPointDetail = Same<LobbyGangVPointDetail>(notice.otherGangVPointDetail),
        .privateIncome = Same<LobbyPrivateIncomeBlock>(notice.privateIncome),
        .gangIncome = Same<LobbyGangIncomeBlock>(notice.gangIncome),
        .copperCup = notice.copperCup,
        .silverCup = notice.silverCup,
        .goldCup = notice.goldCup,
        .firstWinId = PlayerManager::Instance()->FirstWinID,
    });
}
