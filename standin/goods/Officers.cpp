/*
 * Tells which officers a role has and at what level, sells them, and keeps the plans in which a
 * player lines them up. Ownership is an item in the purse, while experience is kept apart and
 * turned into levels whenever somebody asks. Officers can come by payment, by fragments or gold or
 * diamonds, or out of other features through Officers::Give, which turns a second one into
 * fragments. The handlers at the end share one Officers object, whose tables don't change after
 * loading.
 */
#include "standin/goods/Officers.h"

#include "config/tables/Lists.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/officer.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"

#include <algorithm>

namespace standin {

using namespace qv;
using qvio::Share;

Officers::Officers(const Published& content)
    : rows(content.ReadTable<TOfficerInfoNew>("tofficer_info_new")),
      levels(content.ReadTable<TOfficerLevelNew>("tofficer_level_new")),
      stars(content.ReadTable<TOfficerStarLv>("tofficer_star_lv")),
      returns(content.ReadTable<TOfficerReturn>("tofficer_return"))
{
}

// Holds what Train has added. The level isn't stored but worked out in Officers::Of, so a change
// of the level table also changes officers that were trained before.
struct Experience {
    std::map<int32_t, int32_t> gained; // by officer
};

std::vector<qvio::Shared<OfficerInfo>> Officers::Of(Role& role) const
{
    // Those of a veteran have all levels.
    const bool isVeteran = role.Kept<Deeds>().IsVeteran();
    std::vector<qvio::Shared<OfficerInfo>> owned;
    for (const OfficerInfoNew& row : rows._data) {
        if (!Owns(role, row.id)) continue;
        // Spreads a veteran's officers over levels 1 to 10 without storing anything: officer 102
        // gives 714 % 10 = 4, so level 5, the same at each look.
        int32_t level = isVeteran ? 1 + row.id * 7 % 10 : 1;
        int32_t experience = (isVeteran ? 60 : 0) + role.Kept<Experience>().gained[row.id];
        // Each level uses up its own exp. If level 1 asks for 100 and level 2 for 200, then 130
        // experience makes level 2 with 30 left over. Without a next level the loop ends and the
        // rest stays as it is. The table must hold the present level wherever it holds the next
        // one.
        while (levels.Get(row.expType, level + 1) && experience >= levels.Get(row.expType, level)->exp)
            experience -= levels.Get(row.expType, level++)->exp;
        owned.push_back(Share(OfficerInfo{.id = row.id, .level = level, .exp = experience, .use = false}));
    }
    return owned;
}

void Officers::Train(Role& role, const std::set<int32_t>& officers, int32_t experience)
{
    // Ownership isn't asked for here. What an officer gains before the role has him is kept and
    // counts as soon as Of lists him.
    for (const int32_t officer : officers)
        role.Kept<Experience>().gained[officer] += experience;
}

qvio::Map<int32_t, int32_t> Officers::FragmentsOf(const Role& role) const
{
    qvio::Map<int32_t, int32_t> fragments;
    // An officer may have several rows, one for each star level. They write to the same key, so
    // the fragments aren't added up twice. Officers without fragments are left out.
    for (const OfficerStarLv& star : stars._data)
        if (const int32_t held = role.purse.Count(star.goodsId)) fragments[star.officerId] = held;
    return fragments;
}

bool Officers::CanUnlockOne(const Role& role) const
{
    // Star level 0 holds the price of unlocking. A num of 0 there means that fragments can't buy
    // him, not that he is free; Unlock keeps to the same rule.
    return std::ranges::any_of(stars._data, [&](const OfficerStarLv& star) {
        return star.starLevel == 0 && star.num > 0 && !Owns(role, star.officerId) &&
               role.purse.Count(star.goodsId) >= star.num;
    });
}

int32_t Officers::Unlock(Role& role, int32_t officer) const
{
    // Takes the fragments and no more. The caller has to check first that the officer isn't owned,
    // and to give the item afterwards.
    const OfficerStarLv* first = stars.Get({.officerId = officer, .starLevel = 0});
    return first && first->num > 0 ? Pay(role, {{first->goodsId, first->num}}) : int32_t{NotForSale};
}

Purse::Goods::value_type Officers::WorthOf(const Role& role, const Purse::Goods::value_type& goods) const
{
    // Item 18102 is officer 102. Other goods run through here too: 2401 gives -15599, and Owns may
    // even be true for it, since it counts the item itself. They stay what they are because
    // returns has no row for them.
    const int32_t officer = goods.first - FirstItem;
    const OfficerReturn* instead = Owns(role, officer) ? returns.Get(officer) : nullptr;
    if (!instead) return goods;
    // The first entry of the reward replaces the goods whole, with the count from the table and
    // not the one that was drawn. An empty reward throws here.
    const auto fragments = config::ReadGoods(instead->reward(), ';', '|').at(0);
    return {fragments.goodsId, fragments.count};
}

std::vector<Officers::Reward> Officers::Give(Role& role, const std::vector<Purse::Goods::value_type>& goods) const
{
    std::vector<Reward> given;
    // One after the other, as each gift changes what the next is worth: if five draws bring the
    // same new officer twice, the first is given and the second becomes fragments.
    for (const auto& each : goods) {
        const auto worth = WorthOf(role, each);
        // The namespace is needed, because the method's own name hides the function that fills the
        // purse.
        standin::Give(role, {worth});
        // The answer names what was drawn, not the fragments; isExchange says that something else
        // went into the purse.
        given.push_back(
            Share(DrawRewardBean{.goodsId = each.first, .goodsNum = each.second, .isExchange = worth != each}));
    }
    return given;
}

// --- What the lobby tells of them

namespace {

int32_t PayFor(const OfficerInfoNew& row, Role& role, const Officers& officers, int32_t buyType)
{
    if (buyType == LobbyBuyOfficerReq::fragment) return officers.Unlock(role, row.id);
    const bool isForGold = buyType == LobbyBuyOfficerReq::gold;
    // An unknown buyType ends with price 0, like an officer who has no price in that currency, and
    // both are refused.
    const int32_t price = isForGold ? row.gold : buyType == LobbyBuyOfficerReq::diamond ? row.diamond : 0;
    return price > 0 ? Pay(role, {{isForGold ? GT_GOLD : GT_DIAMOND, price}}) : int32_t{NotForSale};
}

// The officers that a player has chosen for later battles.
struct Plans {
    static constexpr int32_t Free = 2, Most = 4; // as the client's settings say
    static constexpr int32_t Opener = 18002;

    std::map<int32_t, std::vector<int32_t>> officers; // by plan
    qvio::Map<int32_t, std::string> names;
    int32_t opened = 0; // beyond the free ones
};

void Tell(Role& role, int32_t plan, Peer& client)
{
    Plans& plans = role.Kept<Plans>();
    // A plan that was not filled yet is sent with an empty list, as the lookup creates it.
    client.Send<LobbyAlternativePlanRep>({.num = plan,
                                          .openNum = plans.opened,
                                          .officerList = plans.officers[plan],
                                          .planName = plans.names,
                                          .itemNum = role.purse.Count(Plans::Opener)});
}

void AnswerPlans(World& world)
{
    // Plans count from 1. With one opened beyond the two free ones, 1 to 3 can be changed. It is
    // static so that the handlers can use it without capturing it.
    static const auto isOpen = [](Role& role, int32_t plan) {
        return plan >= 1 && plan <= Plans::Free + role.Kept<Plans>().opened;
    };
    world.On<LobbyAlternativePlanReq>(
        [](const auto& request, Role& role, Peer& client) { Tell(role, request.num, client); });
    world.On<LobbyModifyAlternativePlanReq>([](const auto& request, Role& role, Peer& client) {
        if (!isOpen(role, request.num)) return Refuse<LobbyModifyAlternativePlanReq>(client, NotAllowed);
        role.Kept<Plans>().officers[request.num] = request.officerList;
        Tell(role, request.num, client);
    });
    world.On<LobbyAlternativePlanEditNameReq>([](const auto& request, Role& role, Peer& client) {
        role.Kept<Plans>().names[request.num] = request._name;
        Tell(role, request.num, client);
    });
    world.On<LobbyAlternativePlanOpenReq>([](const auto&, Role& role, Peer& client) {
        // A reference, so the increase below is kept with the role. It comes after the payment;
        // the first opener used opens plan 3, and with two opened the limit of 4 is reached.
        int32_t& opened = role.Kept<Plans>().opened;
        const int32_t refusal = Plans::Free + opened < Plans::Most ? Pay(role, {{Plans::Opener, 1}}) : int32_t{SoldOut};
        if (refusal != 0) return Refuse<LobbyAlternativePlanOpenReq>(client, refusal);
        ++opened;
        Tell(role, Plans::Free + opened, client);
    });
}

}

static const Feature officers([](World& world) {
    const auto officers = std::make_shared<const Officers>(world.content);
    world.On<LobbyOfficerReq>([&world, officers](const auto& request, Role& role, Peer& client) {
        // Target 0 means the role itself. For a role that the world doesn't find, the answer is
        // empty.
        Role* shown = request.targetRoleId == 0 ? &role : world.Find(request.targetRoleId);
        client.Send<LobbyOfficerRep>(shown ? LobbyOfficerRep::Data{.officerList = officers->Of(*shown),
                                                                   .fragmentMap = officers->FragmentsOf(*shown)}
                                           : LobbyOfficerRep::Data{});
    });
    world.OnPoll([officers](Role& role, LobbySynPoolRep::Data& reply) {
        Remind(reply, Reminder::Officer, officers->CanUnlockOne(role));
    });
    constexpr int32_t SoldForMoney = 1; // type of their items
    // He may have come in another way before a late payment is confirmed.
    world.Kept<Deliveries>()[SoldForMoney] = [officers](Role& role, const PayPrototype& item) {
        officers->Give(role, {{Officers::ItemOf(item.productId), 1}});
    };
    world.On<LobbyBuyOfficerReq>([officers](const auto& request, Role& role, Peer& client) {
        const OfficerInfoNew* row = officers->Find(request.oid);
        // Since owned officers are turned away here, the purchase below can use the plain Give and
        // needs no exchange for fragments.
        if (!row || Officers::Owns(role, request.oid)) return client.Send<LobbyBuyOfficerRep>({.retCode = NotForSale});
        const int32_t refusal = PayFor(*row, role, *officers, request.buyType);
        if (refusal == 0) Give(role, {{Officers::ItemOf(request.oid), 1}});
        client.Send<LobbyBuyOfficerRep>({.retCode = refusal});
    });
    AnswerPlans(world);
});

}
