/*
 * Answers the lobby's requests about unit types: which ones a role has unlocked, their levels,
 * their skins and the sets of skins. The state lives in the role's Wardrobe, and the handlers that
 * need it fetch it through WardrobeOf, which fills it on first use. A purchase is checked, paid
 * through PayFor and only then written to the wardrobe, so a refusal leaves the units as they
 * were. Replies are built from the wardrobe after the change. The poll handler reads the same
 * state to raise reminders for sets that can be opened and units that can be paid for.
 */
#include "config/tables/Lists.h"
#include "config/tables/skin.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang_skin.h"
#include "protocol/messages/lobby/gang_tech.h"
#include "standin/goods/Wardrobe.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"

#include <algorithm>

// Levels and skins of unit types.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

// The tree reply lists how many of each the role holds, in a map apart from the goods of Stock.
constexpr int32_t Blueprints[] = {2301, 2302, 2303};

struct UnitTables {
    TLobbyTechInfo units;
    TLobbyTechCost levels;
    TCombatWeaponInfo weapons;
    TTechSkinInfo skins;
    TSkinSet sets;
};

// Everybody begins with the simplest units, and a skin for two days.
Wardrobe& WardrobeOf(Role& role, const UnitTables& tables)
{
    // Empty units mean that this role has not begun yet, so handlers must come through here before
    // they read the wardrobe; IsLocked also takes empty units to mean that nothing is locked.
    Wardrobe& wardrobe = role.Kept<Wardrobe>();
    if (!wardrobe.units.empty()) return wardrobe;
    for (const LobbyTechInfo& unit : tables.units._data)
        if (unit.isInit) wardrobe.units[unit.weaponId];
    // Day / 48 is half an hour, so skin 31 lasts two days and thirty minutes from now, while 11
    // never ends. As insert leaves existing keys alone, a skin that the role already had keeps its
    // own end.
    wardrobe.skins.insert({{31, Now() + 2 * Day + Day / 48}, {11, Wardrobe::ForEver}});
    return wardrobe;
}

// Only the first goods in the text count as the price. A text without goods gives a default
// GoodsCount instead of reading past an empty list.
config::GoodsCount ReadPrice(const std::string& text)
{
    const auto price = config::ReadGoods(text, ';', '|');
    return price.empty() ? config::GoodsCount() : price[0];
}

// Blueprints first, and gold for those that are missing. Gives 0, or what is lacking.
int32_t PayFor(Role& role, const std::string& blueprints, const std::string& gold)
{
    // With 10 blueprints needed and 4 held, the role pays 4 blueprints and 6 of the goods named in
    // the gold price. With none held, or none asked for, it pays the whole count of the gold
    // price.
    const auto needed = ReadPrice(blueprints);
    const int32_t held = std::min(role.purse.Count(needed.goodsId), needed.count);
    const int32_t rest = held > 0 ? needed.count - held : ReadPrice(gold).count;
    // Both parts go into one call, and its result reaches the client as resCode.
    return Pay(role, {{needed.goodsId, held}, {ReadPrice(gold).goodsId, rest}});
}

// The unlock and level replies build this after PayFor, so the client gets the amounts that
// remain.
qvio::Map<int32_t, qvio::Shared<GoodBean>> Stock(const Role& role)
{
    return {{GT_GOLD, Share(GoodBean{GT_GOLD, role.purse.Count(GT_GOLD)})},
            {GT_TIANTICOIN, Share(GoodBean{GT_TIANTICOIN, role.purse.Count(GT_TIANTICOIN)})}};
}

// The weapon must be unlocked already, because units.at throws for a missing one.
LobbyRoleTechBean Describe(const Wardrobe& wardrobe, int32_t weapon)
{
    const Wardrobe::Worn worn = wardrobe.WornBy(weapon);
    // WornBy has already replaced a skin that ran out by 0. A look without an entry in skins, as
    // the usual one, is told as lasting for ever.
    const auto end = wardrobe.skins.find(worn.effect);
    return {.weaponId = weapon,
            .level = wardrobe.units.at(weapon).level,
            .skinId = worn.effect,
            .showSkinId = worn.look,
            .skinEffectiveTime = end == wardrobe.skins.end() ? Wardrobe::ForEver : end->second};
}

// Of one unit type. The usual look belongs to everybody.
qvio::Map<int32_t, int64_t> SkinsOf(const Wardrobe& wardrobe, const UnitTables& tables, int32_t weapon, int64_t forEver)
{
    qvio::Map<int32_t, int64_t> owned;
    // The caller chooses the number that stands for a skin without end. The atlas passes -1, which
    // also leaves the usual look out of its map; the other callers pass ForEver and get it under
    // 0.
    if (forEver > 0) owned[0] = forEver;
    for (const TechSkinInfo& skin : tables.skins._data) {
        // Has is true only for a skin with an entry, so the at below cannot throw. Skins that have
        // run out are skipped here too.
        if (skin.techId != weapon || !wardrobe.Has(skin.techSkinId)) continue;
        const int64_t end = wardrobe.skins.at(skin.techSkinId);
        owned[skin.techSkinId] = end == Wardrobe::ForEver ? forEver : end;
    }
    return owned;
}

// Serves the replies to both asking and changing, whose Data have the same fields. It never looks
// into units, so it also works for a weapon that is still locked.
template <class Reply>
void SendSkins(const Wardrobe& wardrobe, const UnitTables& tables, int32_t weapon, Peer& client)
{
    const Wardrobe::Worn worn = wardrobe.WornBy(weapon);
    typename Reply::Data reply;
    reply.techId = weapon;
    reply.curSkinId = worn.effect;
    reply.curShowSkinId = worn.look;
    reply.skinMap = SkinsOf(wardrobe, tables, weapon, Wardrobe::ForEver);
    client.Send<Reply>(reply);
}

// A skin with an end does not count, even while it is still valid. A set that lists no skins is
// whole, since all_of holds for an empty list.
bool IsWhole(const Wardrobe& wardrobe, const SkinSet& set)
{
    return std::ranges::all_of(config::ReadInts(set.includeSkinId(), '|'),
                               [&](int32_t skin) { return wardrobe.HasForEver(skin); });
}

// With blueprints alone, also after it is unlocked.
bool CanRise(const Role& role, const UnitTables& tables, const Wardrobe& wardrobe, const LobbyTechInfo& unit)
{
    const auto owned = wardrobe.units.find(unit.weaponId);
    // The rank matters only until the unit is unlocked; an owned unit is judged by its price
    // alone.
    if (owned == wardrobe.units.end() && role.rank.level < unit.rank) return false;
    const int32_t level = owned == wardrobe.units.end() ? Wardrobe::Unit().level : owned->second.level;
    const LobbyTechCost* next = tables.levels.Get({.weaponId = unit.weaponId, .level = level + 1});
    // At the highest level there is no next row, the empty price has no count, and the answer is
    // false.
    const auto [goods, count] = ReadPrice(next ? next->costGoods() : "");
    return count > 0 && role.purse.Count(goods) >= count;
}

template <class Reply>
void SendSets(const Wardrobe& wardrobe, Peer& client)
{
    typename Reply::Data reply;
    for (const auto& [set, opened] : wardrobe.sets)
        reply.skinCombinationList.push_back(set);
    client.Send<Reply>(reply);
}

}

static const Feature technologies([](World& world) {
    // Each handler captures a copy of this pointer, so all share one set of tables that lives as
    // long as the handlers do.
    const auto tables = std::make_shared<const UnitTables>(UnitTables{
        world.content.ReadTable<TLobbyTechInfo>("tlobby_tech_info"),
        world.content.ReadTable<TLobbyTechCost>("tlobby_tech_cost"),
        world.content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info"),
        world.content.ReadTable<TTechSkinInfo>("ttech_skin_info"), world.content.ReadTable<TSkinSet>("tskin_set")});
    world.On<LobbyTechInfoTreeReq>([tables](const auto&, Role& role, Peer& client) {
        const Wardrobe& wardrobe = WardrobeOf(role, *tables);
        LobbyTechInfoTreeRep::Data reply{.needGood = Stock(role)};
        for (const auto& [weapon, unit] : wardrobe.units)
            reply.techList.push_back(Share(Describe(wardrobe, weapon)));
        for (const int32_t blueprints : Blueprints)
            reply.techMoneyMap[blueprints] = role.purse.Count(blueprints);
        client.Send<LobbyTechInfoTreeRep>(reply);
    });
    world.On<LobbyTechInfoUnLockReq>([tables](const auto& request, Role& role, Peer& client) {
        Wardrobe& wardrobe = WardrobeOf(role, *tables);
        const LobbyTechInfo* unit = tables->units.Get(request.techId);
        // The order matters: PayFor takes goods, so it runs only after the unit is known, still
        // locked and within the role's rank. A second request for the same unit is refused without
        // a charge.
        const int32_t refusal = !unit || wardrobe.units.contains(request.techId) ? int32_t{NotUsable}
                                : role.rank.level < unit->rank                   ? int32_t{RankTooLow}
                                                               : PayFor(role, unit->costGoods(), unit->goods());
        if (refusal != 0) return client.Send<LobbyTechInfoUnLockRep>({.resCode = refusal});
        // Creates the unit at level 1. It has to come before Describe, which needs the entry.
        wardrobe.units[request.techId];
        client.Send<LobbyTechInfoUnLockRep>({.tech = Describe(wardrobe, request.techId), .needGood = Stock(role)});
    });
    world.On<LobbyTechInfoUnLockConfirmReq>(
        [](const auto&, Role&, Peer& client) { client.Send<LobbyTechInfoUnLockConfirmRep>({}); });
    world.On<LobbyTechInfoLevelUpReq>([tables](const auto& request, Role& role, Peer& client) {
        Wardrobe& wardrobe = WardrobeOf(role, *tables);
        const auto unit = wardrobe.units.find(request.techId);
        // The row of the level to be reached holds the price: a unit at level 3 pays by the row of
        // level 4 and then becomes 4. A locked unit and one at its highest level both leave next
        // null, so unit is dereferenced below only when it was found.
        const LobbyTechCost* next =
            unit == wardrobe.units.end()
                ? nullptr
                : tables->levels.Get({.weaponId = request.techId, .level = unit->second.level + 1});
        if (const int32_t refusal = next ? PayFor(role, next->costGoods(), next->cost()) : int32_t{NotUsable})
            return client.Send<LobbyTechInfoLevelUpRep>({.resCode = refusal});
        unit->second.level++;
        client.Send<LobbyTechInfoLevelUpRep>({.tech = Describe(wardrobe, request.techId), .needGood = Stock(role)});
    });

    world.On<LobbyTechSkinInfoReq>([tables](const auto& request, Role& role, Peer& client) {
        SendSkins<LobbyTechSkinInfoRep>(WardrobeOf(role, *tables), *tables, request.techId, client);
    });
    world.On<LobbyChangeTechSkinReq>([tables](const auto& request, Role& role, Peer& client) {
        Wardrobe& wardrobe = WardrobeOf(role, *tables);
        const auto owned = SkinsOf(wardrobe, *tables, request.techId, Wardrobe::ForEver);
        // Both skins must be valid now and belong to this unit, or be the usual look. Otherwise
        // nothing changes, and the reply tells the client what is still worn.
        if (owned.contains(request.skinId) && owned.contains(request.showSkinId))
            wardrobe.worn[request.techId] = {request.skinId, request.showSkinId};
        SendSkins<LobbyChangeTechSkinRep>(wardrobe, *tables, request.techId, client);
    });
    world.On<LobbySkinAtlasReq>([tables](const auto&, Role& role, Peer& client) {
        const Wardrobe& wardrobe = WardrobeOf(role, *tables);
        LobbySkinAtlasRes::Data reply;
        // Goes through the whole table, so locked units appear as well, with an empty map if the
        // role has no skin for them.
        for (const LobbyTechInfo& unit : tables->units._data)
            reply.skinAtlasList.push_back(Share(
                SkinAtlasBean{.techId = unit.weaponId, .skinMap = SkinsOf(wardrobe, *tables, unit.weaponId, -1)}));
        client.Send<LobbySkinAtlasRes>(reply);
    });
    world.On<LobbySkinCombinationSelectReq>([tables](const auto&, Role& role, Peer& client) {
        SendSets<LobbySkinCombinationSelectRes>(WardrobeOf(role, *tables), client);
    });
    world.On<LobbySkinCombinationOpenReq>([tables](const auto& request, Role& role, Peer& client) {
        Wardrobe& wardrobe = WardrobeOf(role, *tables);
        const SkinSet* set = tables->sets.Get(request.id);
        // An unknown or incomplete set opens nothing, and the reply then lists the sets opened
        // before. Opening one twice changes nothing.
        if (set && IsWhole(wardrobe, *set)) wardrobe.sets[request.id] = 1;
        SendSets<LobbySkinCombinationOpenRes>(wardrobe, client);
    });
    world.OnPoll([tables](Role& role, LobbySynPoolRep::Data& reply) {
        const Wardrobe& wardrobe = WardrobeOf(role, *tables);
        // The reminder stays from poll to poll until each whole set has been opened.
        Remind(reply, Reminder::SkinSet, std::ranges::any_of(tables->sets._data, [&](const SkinSet& set) {
                   return !wardrobe.sets.contains(set.id) && IsWhole(wardrobe, set);
               }));
        Remind(reply, Reminder::UnitLevel, std::ranges::any_of(tables->units._data, [&](const LobbyTechInfo& unit) {
                   return CanRise(role, *tables, wardrobe, unit);
               }));
    });
});

}
