/*
 * Keeps three kinds of sign-in for a role: a plain one that counts times, a calendar of the month
 * with extra rewards for several days, and rewards for the first days on which the role was here.
 * They share one SignIns record, which the handlers reach through SignIns::Of, so that a new month
 * is noticed before anything is read. A login opens the next of the first days; the requests take
 * rewards and mostly answer with the state that results.
 */
#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "config/tables/daily.h"
#include "config/tables/settings.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login_sign.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <chrono>

// Who signs in, and what that brings: in the plain way, by the calendar, and in a role's first seven days.

namespace standin {

using namespace qv;

namespace {

constexpr int32_t GemsForADay = 30; // in place of the items that make up a day
enum FirstDay { CanTake = 1, HasTaken };

struct Today {
    int32_t month, day;

    // Cuts the milliseconds since 1970 down to a date in UTC. The clock has to be named in full
    // here, as plain Now() would mean this method itself.
    static Today Now()
    {
        using namespace std::chrono;
        const year_month_day date{floor<days>(sys_time<milliseconds>(milliseconds(standin::Now())))};
        return {static_cast<int32_t>(unsigned(date.month())), static_cast<int32_t>(unsigned(date.day()))};
    }
};

// A veteran has signed in on most days of this month, but for every fourth.
struct SignIns {
    int32_t month = 0;
    std::set<int32_t> days, totals;
    int32_t plainTimes = 0;
    int32_t plainDay = 0;                 // of the last time
    std::map<int32_t, int32_t> firstDays; // on which the role was here
    int64_t lastHere = 0;                 // days since 1970 (UTC)

    // Renews whatever belongs to a month when the month has changed. The first days and lastHere
    // are left alone, since they run on across months.
    static SignIns& Of(Role& role)
    {
        SignIns& own = role.Kept<SignIns>();
        const Today today = Today::Now();
        if (own.month == today.month) return own;
        // Month 0 marks a record that was not used before. This has to be read before the month is
        // set below, or no veteran would get his earlier days.
        const bool wasHere = own.month == 0 && role.Kept<Deeds>().IsVeteran();
        own.month = today.month;
        own.days.clear(), own.totals.clear(), own.plainTimes = 0, own.plainDay = 0;
        // On the 10th a veteran gets days 1, 2, 3, 5, 6, 7 and 9, and 5 plain times. Today is left
        // out, so it can still be signed.
        for (int32_t day = 1; wasHere && day < today.day; day++)
            if (day % 4 != 0) own.days.insert(day);
        if (wasHere) own.plainTimes = today.day / 2;
        return own;
    }
};

struct SignInTables {
    TDailySign days;
    TDailySignTotal totals;
    TActivitySevendaysLogin firstDays;
    config::GoodsCount makeUp;
};

LobbyDailySignNewRes::Data Describe(const SignIns& own, const Role& role, const SignInTables& tables)
{
    LobbyDailySignNewRes::Data reply{.makeUpGoodNum = role.purse.Count(tables.makeUp.goodsId)};
    for (const int32_t day : own.days)
        reply.signMap[day] = 1;
    for (const int32_t total : own.totals)
        reply.totalMap[total] = 1;
    return reply;
}

void Sign(Role& role, int32_t day, const SignInTables& tables)
{
    SignIns& own = SignIns::Of(role);
    const Today today = Today::Now();
    const DailySign* reward = tables.days.Get({today.month, day});
    // Days to come, days already signed and days without a row end here, before anything is paid.
    if (day > today.day || own.days.contains(day) || !reward) return;
    const auto& [item, count] = tables.makeUp;
    const Purse::Goods items{{item, count}}, gems{{GT_DIAMOND, count * GemsForADay}};
    // Today costs nothing, as Pay isn't reached for it. An earlier day costs the items, or gems
    // for the whole price if the purse lacks any of them: 2 items become 60 gems. If Pay refuses,
    // the day stays open.
    if (day < today.day && Pay(role, role.purse.FindLacking(items) == 0 ? items : gems) != 0) return;
    own.days.insert(day);
    Give(role, {{reward->goodsId, reward->goodsNum}});
}

// For several days of this month.
bool IsWaiting(const DailySignTotal& reward, const SignIns& own)
{
    // The id of such a reward is the number of days it asks for: with 7 days signed, 5 and 7 can
    // be taken, but 8 can't.
    return reward.monthId == own.month && reward.id <= static_cast<int32_t>(own.days.size()) &&
           !own.totals.contains(reward.id);
}

void ClaimTotals(Role& role, const SignInTables& tables)
{
    SignIns& own = SignIns::Of(role);
    // One request takes all that wait. Each is noted in totals, which keeps it from being given
    // again this month.
    for (const DailySignTotal& row : tables.totals._data) {
        if (!IsWaiting(row, own)) continue;
        own.totals.insert(row.id);
        Give(role, {{row.goodsId, row.goodsNum}});
    }
}

void SignPlainly(Role& role, const SignInTables& tables)
{
    SignIns& own = SignIns::Of(role);
    const Today today = Today::Now();
    // A new month sets plainDay to 0, which is no date, so the first try of a month gets past
    // this.
    if (own.plainDay == today.day) return;
    own.plainDay = today.day;
    // The row follows from the number of times, not from the date: the third time in May reads {5,
    // 3}, even on the 20th. The count rises whether or not there is a row.
    if (const DailySign* reward = tables.days.Get({today.month, ++own.plainTimes}))
        Give(role, {{reward->goodsId, reward->goodsNum}});
}

const Feature signIns([](World& world) {
    // Not const, because makeUp is filled in below. The handlers hold the pointer by value, so the
    // tables live on after this function has returned.
    const auto tables = std::make_shared<SignInTables>(
        SignInTables{world.content.ReadTable<TDailySign>("tdaily_sign"),
                     world.content.ReadTable<TDailySignTotal>("tdaily_sign_total"),
                     world.content.ReadTable<TActivitySevendaysLogin>("tactivity_sevendays_login")});
    const auto settings = world.content.ReadTable<TClientConfig>("tclient_config");
    if (const auto cost = config::ReadGoods(settings.Text("eExtraSignGoods", ""), ',', '|'); !cost.empty())
        tables->makeUp = cost[0];

    world.On<LobbyDailySignReq>([tables](const auto& request, Role& role, Peer& client) {
        // Signing comes before the state is read, so that the answer already includes it.
        if (request.sign) SignPlainly(role, *tables);
        const SignIns& own = SignIns::Of(role);
        client.Send<LobbyDailySignRes>({.isSign = own.plainDay == Today::Now().day, .signNum = own.plainTimes});
    });

    // This is also sent when nothing was signed or claimed, so the client sees the outcome in the
    // state rather than in a code.
    const auto tell = [tables](Role& role, Peer& client) {
        client.Send<LobbyDailySignNewRes>(Describe(SignIns::Of(role), role, *tables));
    };
    world.On<LobbyDailySignNewInfoReq>([tell](const auto&, Role& role, Peer& client) { tell(role, client); });
    world.On<LobbyDailySignNewReq>([tell, tables](const auto& request, Role& role, Peer& client) {
        Sign(role, request.day, *tables);
        tell(role, client);
    });
    world.On<LobbyDailySignNewTotalReq>([tell, tables](const auto&, Role& role, Peer& client) {
        ClaimTotals(role, *tables);
        tell(role, client);
    });
    world.On<LobbyRedSignReq>([tables](const auto&, Role& role, Peer& client) {
        const SignIns& own = SignIns::Of(role);
        const int32_t today = Today::Now().day;
        const bool hasReward =
            std::ranges::any_of(tables->totals._data, [&own](const auto& row) { return IsWaiting(row, own); });
        // The calendar's mark stays on after today was signed, as long as a reward for several
        // days waits.
        client.Send<LobbyRedSignRes>(
            {.sign = {{LobbyRedSignRes::DAILYSIGN, own.plainDay != today},
                      {LobbyRedSignRes::DAILYSIGNNEW, !own.days.contains(today) || hasReward}}});
    });

    world.OnLogin([tables](Role& role, LobbyLoginRep::Data& reply) {
        SignIns& own = SignIns::Of(role);
        // Days are numbered by how many were opened so far, so they run from 1 without gaps, even
        // if the role stayed away in between.
        const auto next = static_cast<int32_t>(own.firstDays.size()) + 1;
        // The exchange stores today and yields the day of the last login, so a second login on the
        // same day opens nothing.
        const bool isNewDay = std::exchange(own.lastHere, Now() / Day) != Now() / Day;
        if (isNewDay && tables->firstDays.Get(next)) own.firstDays[next] = CanTake;
        for (const auto& [day, state] : own.firstDays)
            reply.sevenLoginMap[day] = state;
    });
    world.On<LobbySevenLoginGetRewardReq>([tables](const auto& request, Role& role, Peer& client) {
        auto& days = SignIns::Of(role).firstDays;
        const auto day = days.find(request.day);
        if (day == days.end() || day->second != CanTake)
            return client.Send<LobbySevenLoginGetRewarRes>({.code = NothingToClaim});
        day->second = HasTaken;
        // The row is there: a day gets into firstDays at login only if this same table has it.
        const ActivitySevendaysLogin* reward = tables->firstDays.Get(request.day);
        Give(role, {{reward->rewardsId, reward->rewardsNum}});
        client.Send<LobbySevenLoginGetRewarRes>({});
    });
});

}

}
