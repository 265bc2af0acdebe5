/*
 * Sells month cards and pays out their daily rewards. A confirmed purchase comes in through
 * Deliveries, gives its goods at once and adds 30 days to the card; after that the role claims one
 * reward a day by request. Each handler gets the cards through MonthCards::Of, which first takes
 * off the days that have passed, so no timer is needed. The poll goes the same way to remind of a
 * reward that waits.
 */
#include "config/tables/Lists.h"
#include "protocol/messages/lobby/pay.h"
#include "standin/world/Feature.h"
#include "standin/world/Now.h"
#include "standin/world/Payments.h"
#include "standin/world/Reminders.h"

#include <algorithm>

// Month cards: a reward with the purchase, and one for each day of the next month.

namespace standin {

using namespace qv;
using qvio::Share;

enum State { NotBought, Waits, Taken };

struct MonthCards : std::map<int32_t, MothcardBean> {
    int64_t day = Now() / Day; // the last on which the role looked at them

    static MonthCards& Of(Role& role)
    {
        auto& cards = role.Kept<MonthCards>();
        // std::exchange hands back the day of the last look and sets today, so passed days count
        // once, however often this runs on one day.
        const int64_t passed = Now() / Day - std::exchange(cards.day, Now() / Day);
        for (auto& [id, card] : cards) {
            if (passed == 0 || card.monthCardState == NotBought) continue;
            // Three days after a purchase, 30 days become 27 and a taken card waits again. Rewards
            // don't pile up: one waits, however many days went by. At 0 days the card counts as
            // not bought.
            card.monthCardDays = std::max(0, card.monthCardDays - static_cast<int32_t>(passed));
            card.monthCardState = card.monthCardDays > 0 ? Waits : NotBought;
        }
        return cards;
    }
};

// "goods|count;goods|count"
static Purse::Goods ReadGoods(const std::string& text)
{
    Purse::Goods goods;
    // An entry that doesn't give exactly two numbers is skipped, and goods named twice add up.
    for (const std::string& each : config::Split(text, ';'))
        if (const std::vector<int32_t> pair = config::ReadInts(each, '|'); pair.size() == 2) goods[pair[0]] += pair[1];
    return goods;
}

static const Feature monthCards([](World& world) {
    constexpr int32_t MonthCard = 8, Month = 30, Refused = 1;
    const auto rows = std::make_shared<const TMonthcard>(world.content.ReadTable<TMonthcard>("tmonthcard"));
    world.Kept<Deliveries>()[MonthCard] = [rows](Role& role, const PayPrototype& item) {
        const Monthcard* row = rows->Get(item.productId);
        if (!row) return;
        Give(role, ReadGoods(row->currentReward()));
        MothcardBean& card = MonthCards::Of(role)[item.productId];
        // A card renewed after today's claim stays taken, so the day pays once; the days add up,
        // as in 12 + 30 = 42.
        if (card.monthCardState == NotBought) card.monthCardState = Waits;
        card.monthCardDays += Month;
    };
    world.On<GetMonthcardListReq>([rows](const auto&, Role& role, Peer& client) {
        GetMonthcardListRep::Data reply;
        for (const Monthcard& row : rows->_data) {
            // A copy, so that the id goes into the answer and not into the kept card.
            MothcardBean card = MonthCards::Of(role)[row.id];
            card.id = row.id;
            reply.monthcardList.push_back(Share(card));
        }
        client.Send<GetMonthcardListRep>(reply);
    });
    world.On<GainMonthcardReq>([rows](const auto& request, Role& role, Peer& client) {
        MothcardBean& card = MonthCards::Of(role)[request.id];
        const Monthcard* row = rows->Get(request.id);
        if (!row || card.monthCardState != Waits) return client.Send<GainMonthcardRep>({.retCode = Refused});
        // A second claim on the same day finds this state and is refused.
        card.monthCardState = Taken;
        Give(role, ReadGoods(row->dailyReward()));
        client.Send<GainMonthcardRep>(
            {.curGem = role.purse.Count(GT_DIAMOND), .curCrystal = role.purse.Count(GT_CRYSTAL)});
    });
    world.OnPoll([](Role& role, LobbySynPoolRep::Data& reply) {
        const MonthCards& cards = MonthCards::Of(role);
        Remind(reply, Reminder::MonthCard,
               std::ranges::any_of(cards, [](const auto& each) { return each.second.monthCardState == Waits; }));
    });
});

}
