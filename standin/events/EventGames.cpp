/*
 * Serves the pass and funds, a wheel of prizes, exchanges of goods, and codes by which one player
 * credits another. Passes and codes work on the role's activities, brought up to date through
 * Activities::Of before they are searched, while wheels and exchanges keep their own counters with
 * the role. A payment only marks the pass as bought, and a later claim reads that mark to decide
 * which rewards are due. The other requests pay first, then give and record, and reply with what
 * the role holds afterwards.
 */
#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "config/tables/daily.h"
#include "config/tables/shop.h"
#include "engine/maths/Random.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "standin/events/Activities.h"
#include "standin/events/Rewards.h"
#include "standin/text/FindName.h"
#include "standin/world/Dates.h"
#include "standin/world/Feature.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <fmt/format.h>

// Activities with a page of their own: the pass, exchanges, the wheel, and the codes of players who return.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

struct GameTables {
    TActivityInfo activities;
    TActivityTask tasks;
    TExchangeTask exchanges;
    TActivitySpinner spinners;
};

// Counts add up in told, so the same goods from several rewards reach the client as one sum: two
// levels with 100 each show 200.
void GiveAndTell(Role& role, const std::vector<config::GoodsCount>& reward, qvio::Map<int32_t, int32_t>& told)
{
    GiveReward(role, reward);
    for (const auto& [id, count] : reward)
        told[id] += count;
}

// --- The pass

void ClaimLevel(Role& role, const GameTables& tables, TaskData& level, bool isBought,
                ActivityPassGetRewardRes::Data& reply)
{
    const ActivityTask& row = *tables.tasks.Get(level.taskId);
    // Finished leaves both rewards to take, FreeClaimed only the paid one and PaidClaimed only the
    // free one. Open and Claimed leave nothing, so claiming such a level gives nothing.
    const bool freeIsLeft = level.state == Activities::Finished || level.state == Activities::PaidClaimed;
    const bool paidIsLeft = level.state == Activities::Finished || level.state == Activities::FreeClaimed;
    if (freeIsLeft) GiveAndTell(role, config::ReadGoods(row.reward(), '|', ','), reply.rewards);
    if (paidIsLeft && isBought) GiveAndTell(role, config::ReadGoods(row.payReward(), '|', ','), reply.rewards);
    // Without the pass, a Finished level gives its free reward and becomes FreeClaimed. After the
    // pass is bought, claiming it again gives the paid reward and makes it Claimed.
    if (freeIsLeft || paidIsLeft) level.state = isBought ? Activities::Claimed : Activities::FreeClaimed;
    // The level is told even when nothing was given, so the client sees how it stands.
    reply.taskIds.push_back(
        Share(ActivityPassBean{.taskId = level.taskId, .state = level.state, .progress = level.progress}));
}

// --- The wheel

struct Wheel {
    // Indexes from 0 into the entries of spinnerReward.
    std::vector<int32_t> drawn;
    int32_t resets = 0;
};
struct Wheels {
    std::map<int32_t, Wheel> own; // by activity
};

// The client is told how many resets are left, not how many were made: with 3 allowed and 1 used
// it gets 2. A wheel not yet turned is created empty by the lookup.
void TellWheel(Role& role, int32_t activityId, const ActivitySpinner& row, Peer& client)
{
    const Wheel& wheel = role.Kept<Wheels>().own[activityId];
    const auto cost = config::ReadGoods(row.costGood(), ';', '|');
    client.Send<SpinOpenRep>({.activityId = activityId,
                              .posList = wheel.drawn,
                              .resetCount = row.reset - wheel.resets,
                              .curItemCount = role.purse.Count(cost[0].goodsId)});
}

void Spin(Role& role, int32_t activityId, const ActivitySpinner& row, Peer& client)
{
    Wheel& wheel = role.Kept<Wheels>().own[activityId];
    const auto cost = config::ReadGoods(row.costGood(), ';', '|')[0];
    const auto places = config::Split(row.spinnerReward(), ';');
    std::vector<int32_t> left;
    for (int32_t place = 0; place < static_cast<int32_t>(places.size()); place++)
        if (std::ranges::count(wheel.drawn, place) == 0) left.push_back(place);
    // With no place left Pay isn't called, so the role keeps its goods.
    if (const int32_t refusal = left.empty() ? int32_t{SoldOut} : Pay(role, {{cost.goodsId, cost.count}}))
        return client.Send<SpinStartRep>({.retCode = refusal, .activityId = activityId});
    // The choice is made among what is left and then mapped back to the place on the wheel: with
    // place 1 drawn out of four, left is 0, 2, 3, and a choice of 1 means place 2.
    const int32_t place = left[RandomBelow(left.size())];
    // Only on a wheel of type 0 is a place used up; on others every place stays, and they don't
    // sell out.
    if (row.type == 0) wheel.drawn.push_back(place);
    // An entry is "goods|number", and both must be there: "7|20" gives 20 of goods 7.
    const auto prize = config::ReadInts(places[static_cast<size_t>(place)], '|');
    Give(role, {{prize[0], prize[1]}});
    client.Send<SpinStartRep>(
        {.activityId = activityId,
         .pos = place,
         .curItemCount = role.purse.Count(cost.goodsId),
         .drawRewardList = {Share(DrawRewardBean{.goodsId = prize[0], .goodsNum = prize[1], .isExchange = false})}});
}

// --- Exchanges

struct Exchanges {
    // Counts over the whole life of the role, as no day or reset clears them here.
    std::map<int32_t, int32_t> done; // by row
};

// Exchange rows have ';' where the rewards of the pass and of codes have ','.
std::vector<config::GoodsCount> ReadExchange(const std::string& goods)
{
    return config::ReadGoods(goods, '|', ';');
}

// Both replies about exchanges have the fields goods and activityMap, so one template fills
// either. It goes through all rows, whichever activity was asked for, and leaves the reply's own
// id to the caller.
template <class Reply>
Reply Describe(Role& role, const GameTables& tables)
{
    Reply reply;
    for (const ExchangeTask& row : tables.exchanges._data)
        for (const auto& [id, count] : ReadExchange(row.demand()))
            reply.goods[id] = role.purse.Count(id);
    for (const auto& [id, times] : role.Kept<Exchanges>().done)
        reply.activityMap[id] = times;
    return reply;
}

// 0, or why not.
int32_t Exchange(Role& role, const ExchangeTask* row)
{
    const bool isOpen = row && IsNow(row->conditionalStartTime(), row->conditionalEndTime());
    // An unknown row, one outside its time and one used up are all refused alike. The null check
    // in isOpen must come first, since row is dereferenced after it.
    if (!isOpen || role.Kept<Exchanges>().done[row->id] >= row->exchangeNum) return SoldOut;
    Purse::Goods cost;
    // Goods named twice in the demand are summed, so that 5 and 5 are asked for as 10 in a single
    // payment.
    for (const auto& [id, count] : ReadExchange(row->demand()))
        cost[id] += count;
    if (const int32_t refusal = Pay(role, cost)) return refusal;
    GiveReward(role, ReadExchange(row->reward()));
    // Counted only after paying, so a refused exchange doesn't use up one of the permitted times.
    role.Kept<Exchanges>().done[row->id]++;
    return 0;
}

// Whoever has given the code sees how many have used it, and what they do.
void TellInviter(World& world, const Role& invited, const LobbyUseActivityCodeReq::Data& request)
{
    for (auto& [id, role] : world.Roles()) {
        // Takes the activities as they are kept rather than through Of. A role with no such
        // activity there, or with another code, is passed over.
        Activities& theirs = role.Kept<Activities>();
        ActivityData* activity = theirs.Find(request.activityId);
        if (!activity || !IsNamed(activity->_ranCode, request._ranCode)) continue;
        theirs.invited.push_back(invited.id);
        activity->useNum++;
    }
}

const Feature games([](World& world) {
    const auto tables =
        std::make_shared<const GameTables>(GameTables{world.content.ReadTable<TActivityInfo>("tactivity_info"),
                                                      world.content.ReadTable<TActivityTask>("tactivity_task"),
                                                      world.content.ReadTable<TExchangeTask>("texchange_task"),
                                                      world.content.ReadTable<TActivitySpinner>("tactivity_spinner")});

    // The same number as Activities::Pass, but a value of another field: funds are delivered
    // through this type too, and told apart below by the type of their activity.
    constexpr int32_t Pass = 14; // PayPrototype.type
    const auto bags = std::make_shared<const TLobbyGiftbag>(world.content.ReadTable<TLobbyGiftbag>("tlobby_giftbag"));
    world.Kept<Deliveries>()[Pass] = [&world, tables, bags](Role& role, const PayPrototype& item) {
        ActivityData* pass = Activities::Of(world, role).Find(item.productId);
        if (!pass) return;
        pass->used = Activities::Bought;
        // jumpId depends on the activity's type: for a fund it is a gift bag, for a wheel its row
        // among the spinners.
        const ActivityInfo& row = *tables->activities.Get(item.productId);
        // A fund brings a gift bag at once.
        if (const LobbyGiftbag* bag = row.type == Activities::Fund ? bags->Get(row.jumpId) : nullptr)
            GiveReward(role, bag->Goods());
    };
    world.On<ActivityPassGetRewardReq>([&world, tables](const auto& request, Role& role, Peer& client) {
        ActivityData* pass = Activities::Of(world, role).Find(request.activityId);
        if (!pass) return Refuse<ActivityPassGetRewardReq>(client, NothingToClaim);
        ActivityPassGetRewardRes::Data reply{.activityId = request.activityId};
        // Ids that the pass doesn't have are skipped. An id sent twice gives its reward once,
        // because the first claim has already changed the state.
        for (const int32_t id : request.taskIds)
            if (const auto* level = pass->taskMap.Get(id))
                ClaimLevel(role, *tables, **level, pass->used == Activities::Bought, reply);
        client.Send<ActivityPassGetRewardRes>(reply);
    });

    // Goes from the activity to its wheel through jumpId; null if either row is missing, which the
    // handlers answer with a refusal.
    const auto spinnerOf = [tables](int32_t activityId) {
        const ActivityInfo* activity = tables->activities.Get(activityId);
        return activity ? tables->spinners.Get(activity->jumpId) : nullptr;
    };
    world.On<SpinOpenReq>([spinnerOf](const auto& request, Role& role, Peer& client) {
        if (const auto* row = spinnerOf(request.activityId)) return TellWheel(role, request.activityId, *row, client);
        client.Send<SpinOpenRep>({.retCode = NotUsable, .activityId = request.activityId});
    });
    world.On<SpinStartReq>([spinnerOf](const auto& request, Role& role, Peer& client) {
        if (const auto* row = spinnerOf(request.activityId)) return Spin(role, request.activityId, *row, client);
        client.Send<SpinStartRep>({.retCode = NotUsable, .activityId = request.activityId});
    });
    world.On<SpinResetReq>([spinnerOf](const auto& request, Role& role, Peer& client) {
        const auto* row = spinnerOf(request.activityId);
        Wheel& wheel = role.Kept<Wheels>().own[request.activityId];
        // Places may still be left when a wheel is reset; only the number of resets is limited.
        // Success and refusal both go out as SpinOpenRep.
        if (!row || wheel.resets >= row->reset)
            return client.Send<SpinOpenRep>({.retCode = SoldOut, .activityId = request.activityId});
        wheel.drawn.clear();
        wheel.resets++;
        TellWheel(role, request.activityId, *row, client);
    });

    world.On<LobbyGetExchangeActivityReq>([tables](const auto& request, Role& role, Peer& client) {
        auto reply = Describe<LobbyGetExchangeActivityRep::Data>(role, *tables);
        reply.activityId = request.activityId;
        client.Send<LobbyGetExchangeActivityRep>(reply);
    });
    world.On<LobbyUseExchangeActivityReq>([tables](const auto& request, Role& role, Peer& client) {
        if (const int32_t refusal = Exchange(role, tables->exchanges.Get(request.taskId)))
            return Refuse<LobbyUseExchangeActivityReq>(client, refusal);
        // Described after the exchange, so the reply has the new counts of goods and times.
        auto reply = Describe<LobbyUseExchangeActivityRep::Data>(role, *tables);
        reply.taskId = request.taskId;
        client.Send<LobbyUseExchangeActivityRep>(reply);
    });

    // Any friend's, also of one who isn't here.
    world.On<LobbyUseActivityCodeReq>([&world, tables](const auto& request, Role& role, Peer& client) {
        ActivityData* activity = Activities::Of(world, role).Find(request.activityId);
        // used must still be 0, so a role can enter one code for each activity.
        if (!activity || activity->used != 0) return Refuse<LobbyUseActivityCodeReq>(client, UnknownCode);
        if (IsNamed(activity->_ranCode, request._ranCode)) return Refuse<LobbyUseActivityCodeReq>(client, OwnCode);
        // The hyphen belongs to the ending: for activity 2 a code must end in "-2", and one ending
        // in "-12" doesn't pass.
        if (FindName(request._ranCode, "FRIEND") != 0 ||
            !request._ranCode.ends_with(fmt::format("-{}", activity->activityId)))
            return Refuse<LobbyUseActivityCodeReq>(client, UnknownCode);
        // Set before the reward is given, so a repeated request is refused by the check above.
        activity->used = 1;
        TellInviter(world, role, request);
        LobbyUseActivityCodeRep::Data reply;
        GiveAndTell(role, config::ReadGoods(tables->activities.Get(request.activityId)->reward(), '|', ','),
                    reply.reward);
        client.Send<LobbyUseActivityCodeRep>(reply);
    });
});

}

}
