/*
 * Goods that players bring add up in one weapon for each battle; when they are complete, the
 * holder of the citadel may choose the area to strike. That choice starts a clock: the battle's
 * step announces the flight when it runs out, lets the strike fall shortly after and empties the
 * weapon, so that collecting begins anew. The needs are read from the settings when a battle
 * opens. Donations and the choice move this shared state on; the other requests and the news once
 * a second only report it.
 */
#include "standin/battle/Nuclear.h"

#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "protocol/messages/ls/facilities_nuclear.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Looks.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// The weapon that is built in the citadel from what players bring, and the area that it strikes.

namespace standin {

using namespace qv;
using qvio::Share;
using News = NuclearCityMessageBroadcastRes;

namespace {

constexpr int64_t UntilStart = 30'000, UntilImpact = 3'000; // milliseconds: from the order, and from the start
constexpr float Damage = 2000;

// Kept apart from NuclearWeapon, because a strike resets that one whole and the needs have to
// outlast it.
struct WeaponNeeds {
    Purse::Goods needed;
};

// Of a battle.
struct NuclearWeapon {
    Purse::Goods collected{};
    std::map<int64_t, int32_t> donors{}; // by role
    int32_t area = 0;                    // that it strikes; 0: nobody has chosen yet
    int64_t by = 0;                      // who has chosen
    int64_t start = 0;                   // milliseconds since 1970
    bool flies = false;
};

// To whom the screen has been told how it stands.
struct ToldOfWeapon {
    std::weak_ptr<Peer> screen;
    int32_t percent = 0;
};

int32_t SumOf(const Purse::Goods& goods)
{
    int32_t sum = 0;
    for (const auto& [id, count] : goods)
        sum += count;
    return sum;
}

// Sums over all kinds and rounds down: 150 of 400 give 37, and 399 of 400 still 99. As Donate
// collects no more of a kind than is needed, 100 means that every kind is complete. Without needs
// the divisor is 1 and the result 0, so no area can be chosen.
int32_t PercentOf(const NuclearWeapon& weapon, const Purse::Goods& needed)
{
    return SumOf(weapon.collected) * 100 / std::max(SumOf(needed), 1);
}

}

static const Purse::Goods& Needed(Battle& battle)
{
    return battle.Kept<WeaponNeeds>().needed;
}

Purse::Goods Donate(Player& player, const Purse::Goods& goods)
{
    Purse::Goods left;
    NuclearWeapon& weapon = player.battle.Kept<NuclearWeapon>();
    const Purse::Goods& needed = Needed(player.battle);
    for (const auto& [id, count] : goods) {
        const auto most = needed.find(id);
        // Takes what is still missing, at most what is offered: with 100 needed, 90 collected and
        // 30 offered, it takes 10 and gives back 20. A kind that isn't needed or is complete comes
        // back whole. An offered count mustn't be negative, since clamp needs its bounds in order.
        const int32_t taken = most == needed.end() ? 0 : std::clamp(most->second - weapon.collected[id], 0, count);
        weapon.collected[id] += taken;
        weapon.donors[player.roleId] += taken;
        player.staff.spent[id] += taken;
        if (count > taken) left[id] = count - taken;
    }
    return left;
}

void CompleteWeapon(Player& player)
{
    Donate(player, Needed(player.battle));
}

static News::Data Describe(const Player& player, int32_t type)
{
    const NuclearWeapon& weapon = player.battle.Kept<NuclearWeapon>();
    return {.messageType = type,
            .areaIndex = weapon.area,
            .restTime = std::max<int64_t>(weapon.start - Now(), 0),
            .lastUpdateTime = Now(),
            .resource = PercentOf(weapon, Needed(player.battle))};
}

// Whoever sees the battlefield anew hears it, and everybody when it has changed.
static void TellProgress(Player& player)
{
    ToldOfWeapon& told = player.Kept<ToldOfWeapon>();
    const auto screen = player.side.player.lock();
    const int32_t percent = PercentOf(player.battle.Kept<NuclearWeapon>(), Needed(player.battle));
    // Silent while both screen and percentage are the same as last time, so a new screen is told
    // even an unchanged value. The weak pointer doesn't keep a closed screen alive.
    if (!screen || (told.screen.lock() == screen && told.percent == percent)) return;
    told = {screen, percent};
    player.Tell<News>(Describe(player, News::ResourceChange));
}

static void Fly(Battle& battle)
{
    NuclearWeapon& weapon = battle.Kept<NuclearWeapon>();
    if (weapon.area == 0 || Now() < weapon.start) return;
    // This runs at each step; the flag keeps the start from being told again before the impact.
    if (!std::exchange(weapon.flies, true))
        for (const auto& [id, player] : battle.players)
            player.Tell<LogicNuclearBombAttackRes>({.areaId = weapon.area});
    if (Now() < weapon.start + UntilImpact) return;
    TellStrike(battle, battle.field.fights.Devastate(weapon.by, weapon.area, Damage));
    // An order given at second 0 flies at 30 and strikes at 33. Clearing has to follow the strike,
    // which still reads who chose and where. It drops goods and donors too, and area 0 permits the
    // next choice.
    weapon = {};
}

static const BattleFeature nuclear([](BattleServer& server) {
    const auto settings =
        std::make_shared<const TClientConfig>(server.content.ReadTable<TClientConfig>("tclient_config"));
    server.OnOpen([settings](Battle& battle) {
        for (const auto& [id, count] : config::ReadGoods(settings->Text("eNuclearBombResources", ""), ',', '|'))
            battle.Kept<WeaponNeeds>().needed[id] = count;
    });
    server.EachStep(Fly);
    server.EachSecond(TellProgress);
    server.On<LogicNuclearInfoReq>([&server](const auto&, Player& player, Peer& client) {
        LogicNuclearInfoRes::Data reply;
        const NuclearWeapon& weapon = player.battle.Kept<NuclearWeapon>();
        for (const auto& [id, count] : weapon.collected)
            reply.resourceProcessList[id] = count;
        for (const auto& [id, count] : weapon.donors) {
            const Side& side = player.field.Sides().at(id);
            reply.rankingBeanList.push_back(Share(DonateRankingBean{._roleIcon = Looks::Of(server.world.Make(id)).head,
                                                                    ._roleName = side.name,
                                                                    ._gangName = side.allianceName,
                                                                    .donatePercent = count}));
        }
        client.Send<LogicNuclearInfoRes>(reply);
    });
    server.On<LogicNuclearOpenChooseReq>([](const auto&, Player& player, Peer& client) {
        LogicNuclearOpenChooseRes::Data reply{.areaIndex = player.battle.Kept<NuclearWeapon>().area};
        for (const auto& [id, count] : player.battle.Kept<NuclearWeapon>().collected)
            reply.resourceProcessList[id] = count;
        if (player.field.land.HoldsCitadel(player.side)) reply.chiefId = player.roleId;
        client.Send<LogicNuclearOpenChooseRes>(reply);
    });
    server.On<LogicNuclearChooseAreaReq>([](const auto& request, Player& player, Peer& client) {
        NuclearWeapon& weapon = player.battle.Kept<NuclearWeapon>();
        // Area 0 stands for no choice, so a request must name a higher one, and a second order is
        // refused until the impact has cleared the first.
        const bool isPossible = player.field.land.HoldsCitadel(player.side) && weapon.area == 0 && request.areaId > 0 &&
                                PercentOf(weapon, Needed(player.battle)) >= 100;
        if (!isPossible) return Refuse<LogicNuclearChooseAreaReq>(client, NotUsable);
        weapon.area = request.areaId;
        weapon.by = player.roleId;
        weapon.start = Now() + UntilStart;
        client.Send<LogicNuclearChooseAreaRes>({.areaId = request.areaId});
        News::Data news = Describe(player, News::Confirm);
        news.roleId = player.roleId;
        news._roleName = player.side.name;
        news.gangId = player.side.alliance;
        news._gangName = player.side.allianceName;
        for (const auto& [id, each] : player.battle.players)
            each.template Tell<News>(news);
    });
});

}
