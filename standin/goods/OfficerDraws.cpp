/*
 * Lets a role draw from the goods of an activity, for an item or once a day for nothing, and claim
 * rewards for the number of its draws. One handler shows the state, one draws and one hands over a
 * reward; all three work on the Drawn that the role keeps for the activity. The tables lead from
 * the activity through its jumpId to the draw, and from there to the preview with its chances and
 * to the group of rewards. Officers::Give hands out what was won and tells which officers became
 * fragments.
 */
#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "protocol/messages/lobby/common.h"
#include "standin/goods/Officers.h"
#include "standin/world/Feature.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"

#include <random>

// Drawing officers and what else lies between them.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t One = 1; // drawType; else five

struct DrawTables {
    TActivityInfo activities;
    TActivityDrawOfficer draws;
    TActivityDrawOfficerPreview previews;
    TActivityDrawOfficerFrequencyReward rewards;

    // Null when either the activity or the draw that its jumpId names is absent, so callers have
    // one check for both.
    const ActivityDrawOfficer* DrawOf(int32_t activity) const
    {
        const ActivityInfo* row = activities.Get(activity);
        return row ? draws.Get(row->jumpId) : nullptr;
    }
};

// Of one role, by activity.
struct Drawn {
    // The count goes down again when the last reward of a group is claimed; rewardLevel is the
    // last level claimed that has another above it.
    int32_t count = 0, rewardLevel = 0;
    // Day 0 lies far in the past, so a role that has not drawn yet has its free draw.
    int64_t freeDay = 0; // the last on which it drew for nothing
};
using AllDrawn = std::map<int32_t, Drawn>;

int64_t Today()
{
    return Now() / Day;
}

// What the preview lists, as often as it says.
std::pair<const int32_t, int32_t> DrawFrom(const ActivityDrawOfficerPreview& preview, std::minstd_rand& chance)
{
    std::vector<std::pair<const int32_t, int32_t>> goods;
    std::vector<float> shares;
    // Each entry reads "goods|count|share". Shares are weights and needn't add up to 1: with 1 and
    // 3 the first comes in a quarter of the draws. A missing part or a number that can't be read
    // throws.
    for (const std::string& entry : config::Split(preview.detail(), ';')) {
        const auto parts = config::Split(entry, '|');
        goods.emplace_back(config::ReadInt(parts.at(0)).value(), config::ReadInt(parts.at(1)).value());
        shares.push_back(std::stof(parts.at(2)));
    }
    return goods.at(std::discrete_distribution<size_t>(shares.begin(), shares.end())(chance));
}

}

static const Feature draws([](World& world) {
    const auto officers = std::make_shared<const Officers>(world.content);
    const auto tables = std::make_shared<const DrawTables>(DrawTables{
        world.content.ReadTable<TActivityInfo>("tactivity_info"),
        world.content.ReadTable<TActivityDrawOfficer>("tactivity_draw_officer"),
        world.content.ReadTable<TActivityDrawOfficerPreview>("tactivity_draw_officer_preview"),
        world.content.ReadTable<TActivityDrawOfficerFrequencyReward>("tactivity_draw_officer_frequency_reward")});
    world.On<LobbyOpenDrawOfficerReq>([tables](const auto& request, Role& role, Peer& client) {
        const Drawn& drawn = role.Kept<AllDrawn>()[request.activityId];
        // isFreeDarw is true once today's free draw is taken, not while it is still to be had.
        LobbyOpenDrawOfficerRep::Data reply{.activityId = request.activityId,
                                            .rewardLevel = drawn.rewardLevel,
                                            .curDrawCount = drawn.count,
                                            .isFreeDarw = drawn.freeDay == Today()};
        if (const auto* draw = tables->DrawOf(request.activityId))
            reply.consumeItemMap[draw->costGoodsId] = role.purse.Count(draw->costGoodsId);
        client.Send<LobbyOpenDrawOfficerRep>(reply);
    });
    world.On<LobbyDoDrawOfficerReq>([&world, tables, officers](const auto& request, Role& role, Peer& client) {
        const ActivityDrawOfficer* draw = tables->DrawOf(request.activityId);
        const auto* preview = draw ? tables->previews.Get(draw->previewId) : nullptr;
        const int32_t count = request.drawType == One ? 1 : 5;
        Drawn& drawn = role.Kept<AllDrawn>()[request.activityId];
        // Five at once are paid for even when the day's free draw is still there, and they leave
        // it untouched.
        const bool isFree = request.drawType == One && drawn.freeDay != Today();
        // This also covers an unknown activity, since preview is null whenever draw is. It has to
        // stand before the payment, which reads draw.
        if (!preview) return Refuse<LobbyDoDrawOfficerReq>(client, NotUsable);
        // One draw costs one item, five cost five. Pay isn't called for a free draw, and the count
        // and the free day change after this point, so a refused draw leaves both as they were.
        if (const int32_t refusal = isFree ? 0 : Pay(role, {{draw->costGoodsId, count}}))
            return Refuse<LobbyDoDrawOfficerReq>(client, refusal);
        if (isFree) drawn.freeDay = Today();
        drawn.count += count;
        std::vector<Purse::Goods::value_type> goods;
        // All draws share the random generator that the world keeps, so each goes on where the
        // last one stopped.
        for (int32_t i = 0; i < count; i++)
            goods.push_back(DrawFrom(*preview, world.Kept<std::minstd_rand>()));
        LobbyDoDrawOfficerRep::Data reply{.activityId = request.activityId,
                                          .drawType = request.drawType,
                                          .curDrawCount = drawn.count,
                                          .isFreeDarw = drawn.freeDay == Today(),
                                          .drawRewardList = officers->Give(role, goods)};
        reply.consumeItemMap[draw->costGoodsId] = role.purse.Count(draw->costGoodsId);
        client.Send<LobbyDoDrawOfficerRep>(reply);
    });
    world.On<LobbyDrawOfficerReceiveReq>([tables, officers](const auto& request, Role& role, Peer& client) {
        const ActivityDrawOfficer* draw = tables->DrawOf(request.activityId);
        Drawn& drawn = role.Kept<AllDrawn>()[request.activityId];
        // Levels are claimed one after the other, each by its own request, even if the count would
        // already do for several.
        const auto* next =
            draw ? tables->rewards.Get({.groupId = draw->frequencyReward, .level = drawn.rewardLevel + 1}) : nullptr;
        if (!next || drawn.count < next->frequency) return Refuse<LobbyDrawOfficerReceiveReq>(client, NothingToClaim);
        // Whoever has had them all draws for the last one anew.
        if (tables->rewards.Get({.groupId = next->groupId, .level = next->level + 1}))
            ++drawn.rewardLevel;
        else
            drawn.count -= next->frequency;
        client.Send<LobbyDrawOfficerReceiveRep>({.activityId = request.activityId,
                                                 .rewardLevel = drawn.rewardLevel,
                                                 .curDrawCount = drawn.count,
                                                 .drawRewardList = officers->Give(role, {{next->rewardId, 1}})});
    });
});

}
