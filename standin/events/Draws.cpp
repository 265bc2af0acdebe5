/*
 * Runs three things a role can win or buy: a board of cards, a pool of prizes, and deals delivered
 * after a payment. Boards and pools are kept with the role by the id of their table row, and deals
 * for the current day only. A request is checked against the table row and that state, then paid
 * for, and only then is the prize drawn, recorded and given, so a refusal costs nothing. Boards
 * and pools count their resets, and a reset empties everything but that count. Outside the
 * handlers, the state of the boards can be asked for as a summary.
 */
#include "config/tables/activity.h"
#include "config/tables/goods.h"
#include "config/tables/shop.h"
#include "engine/maths/Random.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "standin/events/Cards.h"
#include "standin/events/Rewards.h"
#include "standin/world/Feature.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"

#include <fmt/format.h>

#include <algorithm>

// What roles win or buy among the events: cards to flip, a pool of prizes, and deals of the day.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

// The result serves as an index into a list, so callers make sure that the list isn't empty.
int32_t Random(int32_t below)
{
    return static_cast<int32_t>(RandomBelow(static_cast<size_t>(below)));
}

// --- Cards

struct Boards {
    // Keys of done are "row|column", where -1 stands for a whole line: "2|3" is a card, "2|-1" the
    // reward for row 2, "-1|3" the one for column 3 and "-1|-1" the final reward. The value is
    // what was won there, so that an opened board can be shown again.
    struct Board {
        std::map<std::string, config::GoodsCount> done;
        int32_t resets = 0;
    };
    std::map<int32_t, Board> all;
};

// A board has 16 cards, 8 rewards for lines and one final reward, so done holds at most 25 keys.
constexpr int32_t Side = 4;

std::string KeyOf(int32_t row, int32_t column)
{
    return fmt::format("{}|{}", row, column);
}

// Whether the reward at this place has been earned. A row or column needs its four cards; the
// final reward, at -1 and -1, needs the rewards of all rows and columns to be taken, not just the
// cards flipped. At least one argument is expected to be negative, as a single card has nothing to
// fill.
bool IsFull(const Boards::Board& board, int32_t row, int32_t column)
{
    for (int32_t i = 0; i < Side; i++) {
        const bool isDone = row < 0 && column < 0
                                ? board.done.contains(KeyOf(-1, i)) && board.done.contains(KeyOf(i, -1))
                            : row < 0 ? board.done.contains(KeyOf(i, column))
                                      : board.done.contains(KeyOf(row, i));
        if (!isDone) return false;
    }
    return true;
}

// A card draws any entry of its list with equal chance, and the same entry can come up again on
// another card. The other rewards are fixed by place: line -1 and column 2 give the third entry of
// lineRowReward, and the final reward is the first entry of its list.
config::GoodsCount RewardOf(const ActivityFlipCard& row, int32_t line, int32_t column)
{
    const bool isCard = line >= 0 && column >= 0;
    const auto goods = config::ReadGoods(isCard                   ? row.cardReward()
                                         : line < 0 && column < 0 ? row.finalReward()
                                         : line < 0               ? row.lineRowReward()
                                                                  : row.lineColumnReward(),
                                         ';', '|');
    if (goods.empty()) return {};
    const auto place =
        static_cast<size_t>(isCard ? Random(static_cast<int32_t>(goods.size())) : std::max({line, column, 0}));
    // A list shorter than the board gives empty goods for the places beyond its end.
    return place < goods.size() ? goods[place] : config::GoodsCount();
}

qvio::Shared<FlipcardBean> Describe(const config::GoodsCount& goods)
{
    return Share(FlipcardBean{goods.goodsId, goods.count, 1});
}

// True when an earned reward hasn't been taken, or when the role can pay for a card on a board
// that isn't over. A board is over once its final reward is taken and no reset is left.
bool HasSomethingToDo(const Boards::Board& board, const ActivityFlipCard& row, const Role& role)
{
    const auto isWaiting = [&](int32_t line, int32_t column) {
        return IsFull(board, line, column) && !board.done.contains(KeyOf(line, column));
    };
    // Starting at -1 covers the final reward as well, since both calls then ask for -1 and -1.
    for (int32_t i = -1; i < Side; i++)
        if (isWaiting(i, -1) || isWaiting(-1, i)) return true;
    // front needs costGood to name at least one kind of goods.
    const auto cost = config::ReadGoods(row.costGood(), ';', '|').front();
    const bool isOver = board.done.contains(KeyOf(-1, -1)) && board.resets >= row.reset;
    return !isOver && role.purse.Count(cost.goodsId) >= cost.count;
}

void AnswerCards(World& world)
{
    const auto table =
        std::make_shared<const TActivityFlipCard>(world.content.ReadTable<TActivityFlipCard>("tactivity_flip_card"));
    // Also answers a reset, so that the client gets the emptied board in the same form as when
    // opening it.
    const auto tell = [table](int32_t id, Role& role, Peer& client) {
        const ActivityFlipCard* row = table->Get(id);
        if (!row) return Refuse<ActivityFlipcardReq>(client, NotUsable);
        const auto& board = role.Kept<Boards>().all[id];
        const auto cost = config::ReadGoods(row->costGood(), ';', '|').front();
        ActivityFlipcardRes::Data reply{.flipcardId = id, .resetNum = board.resets};
        reply.consumeGoodsMap[cost.goodsId] = role.purse.Count(cost.goodsId);
        for (const auto& [key, goods] : board.done)
            reply.flipcardBeanMap[key] = Describe(goods);
        client.Send<ActivityFlipcardRes>(reply);
    };
    world.On<ActivityFlipcardReq>(
        [tell](const auto& request, Role& role, Peer& client) { tell(request.flipcardId, role, client); });
    world.On<DoFlipcardResetReq>([table, tell](const auto& request, Role& role, Peer& client) {
        auto& board = role.Kept<Boards>().all[request.flipcardId];
        const ActivityFlipCard* row = table->Get(request.flipcardId);
        // A board can be reset only after its final reward has been taken, and at most row->reset
        // times.
        if (!row || !board.done.contains(KeyOf(-1, -1)) || board.resets >= row->reset)
            return Refuse<DoFlipcardResetReq>(client, NotUsable);
        // The new value is built from the old count before it is assigned; done, which isn't
        // named, becomes empty.
        board = {.resets = board.resets + 1};
        tell(request.flipcardId, role, client);
    });
    world.On<DoFlipcardReq>([table](const auto& request, Role& role, Peer& client) {
        auto& board = role.Kept<Boards>().all[request.flipcardId];
        const ActivityFlipCard* row = table->Get(request.flipcardId);
        const std::string key = KeyOf(request.row, request.column);
        const bool isCard = request.row >= 0 && request.column >= 0;
        // Both numbers must lie between -1 and 3: row 3 with column -1 passes, while -2 or 4 in
        // either place is refused.
        const bool isOnBoard =
            std::min(request.row, request.column) >= -1 && std::max(request.row, request.column) < Side;
        // A key already in done is refused, so each card and each reward comes once until the next
        // reset.
        if (!row || !isOnBoard || board.done.contains(key) || (!isCard && !IsFull(board, request.row, request.column)))
            return Refuse<DoFlipcardReq>(client, NotUsable);
        const auto cost = config::ReadGoods(row->costGood(), ';', '|').front();
        // Only cards cost something; rewards for lines and the final one are free.
        if (const int32_t refusal = isCard ? Pay(role, {{cost.goodsId, cost.count}}) : 0)
            return Refuse<DoFlipcardReq>(client, refusal);
        const config::GoodsCount goods = RewardOf(*row, request.row, request.column);
        board.done[key] = goods;
        Give(role, {{goods.goodsId, goods.count}});
        DoFlipcardRes::Data reply{.flipcardId = request.flipcardId};
        reply.flipcardBeanMap[key] = Describe(goods);
        reply.consumeGoodsMap[cost.goodsId] = role.purse.Count(cost.goodsId);
        client.Send<DoFlipcardRes>(reply);
    });
}

// --- A pool of prizes

struct Pools {
    // drawn counts by the id of the prize's row how many pieces have been taken since the last
    // reset.
    struct Pool {
        qvio::Map<int32_t, int32_t> drawn;
        int32_t resets = 0;
    };
    std::map<int32_t, Pool> all;
};

void AnswerDraws(World& world)
{
    struct Tables {
        TRandomActivity draws;
        TRandomGoods prizes;
        TLobbyShop shop;
    };
    const auto tables = std::make_shared<const Tables>(Tables{
        world.content.ReadTable<TRandomActivity>("trandom_activity"),
        world.content.ReadTable<TRandomGoods>("trandom_goods"), world.content.ReadTable<TLobbyShop>("tlobby_shop")});
    // What the role holds of the goods for a single draw and for ten, read anew for each reply so
    // that it shows the count after paying.
    const auto held = [](const RandomActivity& row, const Role& role) {
        qvio::Map<int32_t, int32_t> goods;
        for (const int32_t id : {row.singleId, row.multiId})
            goods[id] = role.purse.Count(id);
        return goods;
    };
    const auto tell = [tables, held](int32_t id, Role& role, Peer& client) {
        const RandomActivity* row = tables->draws.Get(id);
        if (!row) return Refuse<ActivityRandomdrawReq>(client, NotUsable);
        const auto& pool = role.Kept<Pools>().all[id];
        client.Send<ActivityRandomdrawRes>({.randomActivityId = id,
                                            .rewardPoolMap = pool.drawn,
                                            .resetNum = pool.resets,
                                            .consumeGoodsOwnMap = held(*row, role)});
    };
    world.On<ActivityRandomdrawReq>(
        [tell](const auto& request, Role& role, Peer& client) { tell(request.randomActivityId, role, client); });
    world.On<ActivityRandomdrawResetReq>([tables, tell](const auto& request, Role& role, Peer& client) {
        constexpr int32_t WithoutLimit = -1;
        const RandomActivity* row = tables->draws.Get(request.randomActivityId);
        auto& pool = role.Kept<Pools>().all[request.randomActivityId];
        // Unlike a board of cards, a pool can be reset while prizes are still in it.
        if (!row || (row->reflash != WithoutLimit && pool.resets >= row->reflash))
            return Refuse<ActivityRandomdrawResetReq>(client, SoldOut);
        pool = {.resets = pool.resets + 1};
        tell(request.randomActivityId, role, client);
    });
    world.On<DoRandomdrawReq>([tables, held](const auto& request, Role& role, Peer& client) {
        const RandomActivity* row = tables->draws.Get(request.randomActivityId);
        if (!row) return Refuse<DoRandomdrawReq>(client, NotUsable);
        auto& pool = role.Kept<Pools>().all[row->id];
        const bool isSingle = request.type == 1;
        const int32_t count = isSingle ? 1 : 10;
        // Each piece still in the pool gets its own entry, so an even choice among entries favours
        // prizes with more pieces: one with num 5 and 2 drawn has 3 entries, and beside a prize
        // with a single piece it comes up 3 times in 4. The subtraction must not go below zero,
        // which holds because draws only take from this list.
        std::vector<const RandomGoods*> left;
        for (const RandomGoods& prize : tables->prizes._data)
            if (prize.groupId == row->randomGroupId)
                left.insert(left.end(), static_cast<size_t>(prize.num - pool.drawn[prize.id]), &prize);
        // Ten are drawn in full or not at all, and this is settled before anything is paid.
        if (std::ssize(left) < count) return Refuse<DoRandomdrawReq>(client, left.empty() ? SoldOut : TooFewPrizes);
        const int32_t goods = isSingle ? row->singleId : row->multiId,
                      needed = isSingle ? row->singleNum : row->multiNumoff;
        // What is missing of the goods is paid with gems.
        const int32_t missing = std::max(0, needed - role.purse.Count(goods));
        const LobbyShop* ware = tables->shop.Get(isSingle ? row->lobbyShopIdSingle : row->lobbyShopIdMulti);
        Purse::Goods cost{{goods, needed - missing}};
        // Adding keeps the first part of the cost if the goods are gems themselves. Without a ware
        // there is no price, and 1 << 30, which is 1,073,741,824 gems, stands in its place.
        if (missing > 0) cost[GT_DIAMOND] += ware ? ware->originalPrice * missing : 1 << 30;
        if (const int32_t refusal = Pay(role, cost)) return Refuse<DoRandomdrawReq>(client, refusal);

        DoRandomdrawRes::Data reply{.randomActivityId = row->id};
        for (int32_t i = 0; i < count; i++) {
            const auto drawn = left.begin() + Random(static_cast<int32_t>(left.size()));
            // The reference is to the table's row, not to the entry in left, so it outlives the
            // erase. Erasing takes away one piece; others of the same prize can still be drawn.
            const RandomGoods& prize = **drawn;
            left.erase(drawn);
            pool.drawn[prize.id]++;
            reply.rewardMap[prize.id]++;
            Give(role, {{prize.goodsId, prize.goodsNum}});
        }
        reply.rewardPoolMap = pool.drawn;
        reply.consumeGoodsOwnMap = held(*row, role);
        client.Send<DoRandomdrawRes>(reply);
    });
}

// --- What is bought for money

struct DealsOfToday {
    int64_t day = 0;
    qvio::Map<int32_t, int64_t> bought;
};

// Whole days are compared, so the first call on a new day replaces the record, and the purchases
// of the day before are gone. Reading and writing both go through here.
DealsOfToday& DealsOf(Role& role)
{
    auto& deals = role.Kept<DealsOfToday>();
    if (deals.day != Now() / Day) deals = {.day = Now() / Day};
    return deals;
}

void AnswerPurchases(World& world)
{
    constexpr int32_t DailyDeal = 18; // PayPrototype.type
    struct Tables {
        TComboGiftbag combos;
        TLobbyGiftbag bags;
    };
    const auto tables =
        std::make_shared<const Tables>(Tables{world.content.ReadTable<TComboGiftbag>("tcombo_giftbag"),
                                              world.content.ReadTable<TLobbyGiftbag>("tlobby_giftbag")});
    const auto giveBag = [tables](Role& role, int32_t id) {
        if (const LobbyGiftbag* bag = tables->bags.Get(id)) GiveReward(role, bag->Goods());
    };
    // The delivery of a paid item of this type: productId names the combo, whose giftbagIds list
    // the bags, so "5|6" gives two. A bag that isn't in the table is left out, while an unknown
    // combo gives and records nothing.
    world.Kept<Deliveries>()[DailyDeal] = [tables, giveBag](Role& role, const PayPrototype& item) {
        const ComboGiftbag* combo = tables->combos.Get(item.productId);
        if (!combo) return;
        DealsOf(role).bought[combo->id] = Now();
        for (const int32_t bag : config::ReadInts(combo->giftbagIds(), '|'))
            giveBag(role, bag);
    };
    world.On<LobbyDayIndulgenceGiftbagReq>([](const auto&, Role& role, Peer& client) {
        client.Send<LobbyDayIndulgenceGiftbagRep>({.dayIndulgenceBuyMap = DealsOf(role).bought});
    });
}

const Feature draws([](World& world) {
    AnswerCards(world);
    AnswerDraws(world);
    AnswerPurchases(world);
});

}

// Role isn't const because looking up a board creates an empty one for a role that hasn't opened
// it yet. Each row of the table gets an entry, 1 or 0.
qvio::Map<int32_t, uint8_t> CardsToFlip(const World& world, Role& role)
{
    qvio::Map<int32_t, uint8_t> boards;
    for (const ActivityFlipCard& row : world.content.ReadTable<TActivityFlipCard>("tactivity_flip_card")._data)
        boards[row.id] = HasSomethingToDo(role.Kept<Boards>().all[row.id], row, role);
    return boards;
}

}
