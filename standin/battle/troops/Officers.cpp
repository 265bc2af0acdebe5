/*
 * Keeps track of which officers fight for a player and which one he has lent to a city of his
 * alliance. The fighters are a set of ids in the player's Staff, while the lent officer is found
 * by looking through the units of the field. Nobody is both: choosing fighters leaves out whoever
 * is sent, and sending an officer takes him out of the fighters. The fighters' properties become
 * factors for each weapon when it is equipped, and the fighters learn from a victory.
 */
#include "standin/goods/Officers.h"
#include "config/tables/Lists.h"
#include "protocol/messages/ls/role_officer.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"

#include <algorithm>

// The officers who fight in a battle, what they give his troops, and those in the alliance's cities.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

namespace {

// Also the limit for the choice that the role keeps in LastOfficers.
constexpr size_t FreePlaces = 5;
constexpr int32_t ForVictory = 20;                 // experience
// Indexed by the places bought so far, so the first costs 10 and the fifth 80. The length of the
// list is also the limit for buying.
constexpr int32_t Prices[] = {10, 20, 30, 50, 80}; // in crystals, of one more place each

// Whom the player has sent to a city of his alliance; 0: nobody.
int32_t SentBy(const Player& player)
{
    // A city files its officers under the role that sent them, so one lookup for each unit will
    // do. The first match ends the search.
    for (const Unit& unit : player.field.Units())
        if (const auto sent = unit.officers.find(player.roleId); sent != unit.officers.end())
            return sent->second->officerId;
    return 0;
}

// Nobody fights before he is chosen, so whoever has a place for somebody idle is told.
bool HasIdleOfficer(const Player& player, const Officers& officers)
{
    const std::set<int32_t>& fighting = player.staff.officers;
    // The officer who was sent isn't idle, so he counts like one more fighter. With 5 fighting, 6
    // places and one sent, the player needs a seventh officer to be told; with 6 in all he isn't.
    return fighting.size() < FreePlaces + player.staff.morePlaces &&
           officers.Of(player.role).size() > fighting.size() + (SentBy(player) != 0);
}

// What a property adds to what others have made of a weapon. Here that is as good against all.
Levels::Strength StrengthWith(const OfficerPropertyNew& row, const CombatWeaponInfo& weapon,
                              const Levels::Strength& now)
{
    constexpr int32_t Percent = 2;
    // Gives a factor, not a sum. A percentage of 10 becomes 1.1, and a plain 10 on a base of 50
    // becomes 60 / 50 = 1.2. A base of 0 gives 1, which avoids the division and leaves the weapon
    // as it is.
    const auto growth = [&](float more, float base) {
        return row.attrType == Percent ? 1 + more / 100 : base > 0 ? (base + more) / base : 1;
    };
    // Strength has one number for attack, so the largest of the factors stands for them all.
    const float attack = std::max({row.infantryFactor, row.vehicleFactor, row.armorFactor, row.buildFactor,
                                   row.airFactor, row.shipFactor, row.attackVal});
    const float supplies = std::max({row.foodFactor, row.bulletFactor, row.fuelFactor, row.expandCost});
    // The base is the weapon's own value times what others have made of it. Two plain additions of
    // 10 to a defence of 50 thus give 60 / 50 and then 70 / 60, together 70 / 50: plain ones add
    // up, while percentages multiply. Attack, hit points and endurance pass a base of 0, so there
    // only percentages count.
    return {.attack = growth(attack, 0),
            .defence = growth(row.defenceVal, static_cast<float>(weapon.defenceVal) * now.defence),
            .hitPoints = growth(row.hpFactor, 0),
            .sight = growth(row.viewRadius, weapon.viewRadius * now.sight),
            .speed = growth(row.moveSpeed, weapon.moveSpeed * now.speed),
            .endurance = growth(supplies, 0)};
}
}

static const BattleFeature officers([](BattleServer& server) {
    const auto officers = std::make_shared<const Officers>(server.content);
    const auto properties = std::make_shared<const TOfficerPropertyNew>(
        server.content.ReadTable<TOfficerPropertyNew>("tofficer_property_new"));
    server.OnEquip([officers, properties](Player& player, const CombatWeaponInfo& weapon) {
        Levels::Strength strength;
        // Goes through those the role owns and skips whoever isn't chosen. The strength so far is
        // handed on to each property, because the plain additions are measured against it.
        for (const Shared<OfficerInfo>& each : officers->Of(player.role)) {
            if (!player.staff.officers.contains(each->id)) continue;
            // The text is a list of property ids, parted by commas. A property without a row for
            // the officer's level adds nothing.
            for (const int32_t property : config::ReadInts(officers->Find(each->id)->propertyType(), ','))
                if (const OfficerPropertyNew* row = properties->Get(property, each->level))
                    strength *= StrengthWith(*row, weapon, strength);
        }
        return strength;
    });
    server.world.OnPoll([&server, officers](Role& role, LobbySynPoolRep::Data& reply) {
        for (const auto& [id, battle] : *server.battles) {
            const auto player = battle.players.find(role.id);
            // A player stays in the battle's list after he has gone, so his connection tells
            // whether he is there.
            const bool isThere = player != battle.players.end() && !player->second.connection.expired();
            if (isThere && HasIdleOfficer(player->second, *officers)) Remind(reply, Reminder::Officer, true);
        }
    });
    server.OnVictory(
        [](Player& player, const EnterAttr&) { Officers::Train(player.role, player.staff.officers, ForVictory); });
    server.On<LogicSycOfficerReq>([](const auto&, Player&, Peer& client) { client.Send<LogicSycOfficerRep>({}); });
    server.On<LogicOfficerReq>([officers](const auto&, Player& player, Peer& client) {
        const Staff& staff = player.staff;
        LogicOfficerRep::Data reply{.officerList = officers->Of(player.role),
                                    .officerLockSize = staff.morePlaces,
                                    .gangOfficerId = SentBy(player)};
        // The mark is set anew for each officer on every request, since the choice is kept in the
        // Staff and not with the officer.
        for (const Shared<OfficerInfo>& each : reply.officerList)
            each->use = staff.officers.contains(each->id);
        // All the prices go out, also those of places already bought; officerLockSize tells the
        // client how many these are.
        for (const int32_t price : Prices)
            reply.officerLock.push_back(Share(CostClearBean{.num = price}));
        client.Send<LogicOfficerRep>(reply);
    });
    server.On<LogicOfficerModifyReq>([](const auto& request, Player& player, Peer&) {
        std::set<int32_t>& fighting = player.staff.officers;
        const int32_t sent = SentBy(player);
        // The request replaces the whole choice. Ids are taken in its order until the places are
        // full; those that the role doesn't own, and the officer who is sent, are left out. An id
        // given twice takes one place, since this is a set.
        fighting.clear();
        for (const int32_t officer : request.officerList)
            if (Officers::Owns(player.role, officer) && officer != sent &&
                fighting.size() < FreePlaces + player.staff.morePlaces)
                fighting.insert(officer);
        // A set is sorted, so with more than five fighters the five lowest ids are kept, not the
        // five named first.
        const auto places = static_cast<ptrdiff_t>(std::min(fighting.size(), FreePlaces));
        player.role.Kept<LastOfficers>().ids = {fighting.begin(), std::next(fighting.begin(), places)};
    });
    server.On<LogicOfficerClearReq>([](const auto&, Player& player, Peer& client) {
        int32_t& places = player.staff.morePlaces;
        // The limit is tested before the price is read, which keeps the index within the list.
        // With five places bought the answer is NotUsable and nothing is paid.
        const int32_t refusal =
            places < std::ssize(Prices) ? Pay(player, {{GT_CRYSTAL, Prices[places]}}) : int32_t{NotUsable};
        if (refusal == 0) ++places;
        client.Send<LogicOfficerClearRep>({.retCode = refusal});
    });

    server.On<QueryAllGangOfficerReq>([](const auto&, Player& player, Peer& client) {
        QueryAllGangOfficerRep::Data reply{.isAddGangOffer = SentBy(player) != 0};
        for (const auto& territory : player.field.land.Territories()) {
            const Unit* city = player.field.land.CityAt(territory);
            // An alliance of 0 or less is none, and must not match a city whose owner has the same
            // number.
            if (!city || player.side.alliance <= 0 || city->state.id.owner != player.side.alliance) continue;
            const auto row = Share(GangOffersList{.cityId = territory.id,
                                                  ._cityName = city->state._name,
                                                  .pos = city->state.curpos,
                                                  .level = city->state.level,
                                                  .weaponId = Weapon::City});
            for (const auto& [sender, officer] : city->officers)
                row->officerInfoList.push_back(officer);
            reply.gangCityList.push_back(row);
        }
        client.Send<QueryAllGangOfficerRep>(reply);
    });
    server.On<AddGangOfficerBattleReq>([officers](const auto& request, Player& player, Peer& client) {
        const auto owned = officers->Of(player.role);
        const auto sent = std::ranges::find(owned, request.officerId, &OfficerInfo::id);
        const auto& territories = player.field.land.Territories();
        const auto there = std::ranges::find(territories, request.cityId, &Ground::Territory::id);
        const Unit* city = there == territories.end() ? nullptr : player.field.land.CityAt(*there);
        // The order matters: the first tests protect the uses of city and sent further on, and
        // SendOfficer comes last because it acts. A player who has somebody in a city already
        // can't send another.
        const bool isSent = city && sent != owned.end() && SentBy(player) == 0 &&
                            player.field.land.SendOfficer(player.side, city->state.id,
                                                          Share(GangOfficer{.officerId = request.officerId,
                                                                            .exp = (*sent)->exp,
                                                                            .level = (*sent)->level,
                                                                            ._name = player.role.name}));
        // After success alone, so that an officer who couldn't be sent goes on fighting. For one
        // who wasn't chosen this does nothing.
        if (isSent) player.staff.officers.erase(request.officerId);
        client.Send<AddGangOfficerBattleRep>({.retCode = isSent ? 0 : int32_t{NotUsable}});
    });
});

}
