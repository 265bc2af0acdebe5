/*
 * Builds the result of a battle from the notice that it has closed. Most values are copied
 * straight over, the detail blocks are converted to their lobby types by Same, and a few come from
 * the player's own data on the client.
 */
#include "client/profile/BattlefieldResult.h"

#include "client/session/PlayerManager.h"
#include "protocol/codec/Octets.h"

namespace {

// Both servers have the same records, under names of their own.
template <class To, class From>
To Same(const From& from)
{
    // Writes one type and reads the bytes back as the other. This holds only while both marshal
    // the same fields in the same order; a field added to one of them alone would break the
    // reading.
    qvio::OctetsStream written;
    from.Marshal(written);
    qvio::OctetsStream read(written.Written());
    To to;
    to.Unmarshal(read);
    return to;
}

// Maps are converted record by record into new objects, so the result shares none with the notice.
// A call without a template argument ends here, since the template cannot deduce To. Records must
// not be null.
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
    // Army and leadership are not in the notice. They are taken as they stand when this runs, so a
    // later call could give other numbers.
    const PlayerInfo& player = PlayerManager::MainPlayer();
    // The initialisers have to keep the order in which BattlefieldResult declares its members, as
    // C++ demands.
    return Share(BattlefieldResult{
        .id = notice.id,
        .originalType = notice.originalType,
        .duration = notice.duration,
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
