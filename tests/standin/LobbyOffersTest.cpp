/*
 * Plays the client of a standin::World: sends it lobby requests and compares its answers, and what
 * they do to a role's purse, with the tables of the test content. GoogleTest builds a new fixture
 * for each test, so roles and purses don't carry over from one to the next. Ask hands a request to
 * Tell, the world answers through the fixture itself, which is its Peer, and Ask reads the reply
 * back from `heard`. Change and Promised bring what happened and what was announced into the same
 * form, a map of signed counts without zeros, so that == compares them. LogIn and Poll skip the
 * messages and call the world directly, and some tests need them just for what the world does
 * meanwhile. The clock is shared by the whole process, so a test that takes it has to release it
 * at its end.
 */
#include "client/core/time/ServerDate.h"
#include "client/core/time/UtilityTools.h"
#include "config/QuickFinish.h"
#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "config/tables/daily.h"
#include "config/tables/goods.h"
#include "config/tables/officer.h"
#include "config/tables/season.h"
#include "config/tables/shop.h"
#include "config/tables/tech.h"
#include "engine/Clock.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/freefight.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/lobby/gang_duty.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/lobby/gang_skin.h"
#include "protocol/messages/lobby/gang_tech.h"
#include "protocol/messages/lobby/gang_techtree.h"
#include "protocol/messages/lobby/giftPackage.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/login_sign.h"
#include "protocol/messages/lobby/officer.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/lobby/pay.h"
#include "protocol/messages/lobby/policy.h"
#include "protocol/messages/lobby/push.h"
#include "protocol/messages/lobby/ranklist.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "protocol/messages/lobby/role_activity.h"
#include "protocol/messages/lobby/shop.h"
#include "protocol/messages/lobby/social.h"
#include "protocol/messages/lobby/social_mail.h"
#include "protocol/messages/lobby/tournament.h"
#include "protocol/messages/ls/giftPackage.h"
#include "standin/goods/Officers.h"
#include "standin/goods/StudyTime.h"
#include "standin/goods/Wardrobe.h"
#include "standin/people/Acquaintances.h"
#include "standin/people/AllianceRecords.h"
#include "standin/people/Presence.h"
#include "standin/world/Dates.h"
#include "standin/world/Deeds.h"
#include "standin/world/Inbox.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"
#include "standin/world/RoleBattles.h"
#include "standin/world/World.h"
#include "tests/standin/TestContent.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

using namespace qv;
using engine::Clock;
using standin::Purse;

namespace {

// Whatever the lobby's lists offer is asked for: it takes the price that they show, and brings what they promise.
class LobbyOffersTest : public testing::Test, protected standin::Peer {
protected:
    LobbyOffersTest()
    {
        // Rich enough that a purchase in the tests isn't refused for want of money. Tests that
        // need an exact amount set it or give more themselves.
        Give(ann, {{GT_GOLD, 900000}, {GT_DIAMOND, 90000}, {GT_CRYSTAL, 9000}, {2202, 50}, {2303, 900}});
    }
    // Runs after the body of each test while `ann` still exists, so a test that leaves GT_MONEY in
    // her purse fails even if it never looks there.
    ~LobbyOffersTest() override { EXPECT_EQ(ann.purse.Count(GT_MONEY), 0) << "only battles have money"; }

    // Sends a request without expecting an answer. Tests use it directly where a refusal is as
    // good as success; Ask builds on it.
    template <class Request>
    void Tell(const typename Request::Data& request)
    {
        // The type is looked up by its number and the request goes through bytes and back, so its
        // marshalling is tested too. Passing *this as the peer makes the answer arrive in Send or
        // SendAfter. Find's result is used unchecked, so the type has to be registered.
        const auto& type = *qvio::ProtocolConfig::Find(Request::PROTOCOL_TYPE);
        world.Answer(type, type.Unmarshal(qvio::ToBytes(request).View()), &ann, *this);
    }
    // Sends a request and returns the reply of the type that the caller names. The answer has to
    // come while Tell runs, as nothing waits for it. Naming LobbyRequestRes as the reply turns
    // this into a test of a refusal, or of a bare return code.
    template <class Request, class Reply>
    typename Reply::Data Ask(const typename Request::Data& request)
    {
        // An answer of the same type to an earlier request would otherwise pass for the answer to
        // this one.
        heard.clear();
        Tell<Request>(request);
        typename Reply::Data reply;
        const auto found = heard.find(Reply::PROTOCOL_TYPE);
        EXPECT_NE(found, heard.end()) << qvio::ProtocolConfig::Find(Request::PROTOCOL_TYPE)->_name << " is refused";
        // EXPECT_NE doesn't stop the test, so the caller goes on with a default reply. Failures
        // that follow in the same test may come from this one.
        if (found == heard.end()) return reply;
        qvio::OctetsStream reading(found->second.View());
        reply.Unmarshal(reading);
        return reply;
    }
    // What the role has more of afterwards. What it took is below 0.
    Purse::Goods Change(const std::function<void()>& ask)
    {
        // Both purses are copies, so the difference can be taken after the request has changed the
        // original. With 100 gold and 1 token before, and 70 gold and no token after, the result
        // is gold -30 and token -1: operator[] creates the missing token at 0 before 1 is
        // subtracted.
        const Purse::Goods before = ann.purse.All();
        ask();
        Purse::Goods change = ann.purse.All();
        for (const auto& [id, count] : before)
            change[id] -= count;
        // Goods that stayed the same are dropped, so an empty map means that nothing at all was
        // gained or lost.
        std::erase_if(change, [](const auto& each) { return each.second == 0; });
        return change;
    }
    // Also demands that the world answers with Reply. With LobbyRequestRes it therefore shows that
    // the request was refused and that the refusal cost nothing.
    template <class Request, class Reply>
    Purse::Goods Change(const typename Request::Data& request)
    {
        return Change([&] { Ask<Request, Reply>(request); });
    }
    // Builds what Change should return: goods count up, the price counts down. Rows that name the
    // same goods twice are added up, and goods that are both price and prize are netted. One piece
    // of goods 5 for 30 gold becomes {5: 1, gold: -30}. List may be whatever holds pairs of id and
    // count.
    template <class List>
    static Purse::Goods Promised(const List& goods, Purse::Goods price = {})
    {
        Purse::Goods all;
        for (auto& [id, count] : price)
            all[id] -= count;
        for (const auto& [id, count] : goods)
            all[id] += count;
        // Has to match what Change drops, or a row with a count of 0 would make equal trades
        // differ.
        std::erase_if(all, [](const auto& each) { return each.second == 0; });
        return all;
    }
    // Completes a login as the world does for a client and returns the filled reply. No message is
    // sent, so `heard` stays as it is.
    LobbyLoginRep::Data LogIn()
    {
        LobbyLoginRep::Data reply;
        world.CompleteLogin(ann, reply);
        return reply;
    }
    // One round of the client's regular poll. The world also does pending work here, such as
    // writing mails or starting matches, so several tests call it and ignore the reply.
    LobbySynPoolRep::Data Poll()
    {
        LobbySynPoolRep::Data reply;
        world.CompletePoll(ann, reply);
        return reply;
    }
    // Looks a task up in the role's activity list as a client would see it now. An id that no
    // activity lists gives a default TaskData instead of a failure, so compare with values that a
    // default can't have by chance.
    TaskData Task(int32_t id)
    {
        TaskData found;
        for (const auto& activity : Ask<LobbyRoleActivityListReq, LobbyRoleActivityListRep>({}).activityList)
            if (const auto* task = activity->taskMap.Get(id)) found = **task;
        return found;
    }
    // Reads the table anew at each call and returns it by value. Whoever keeps a pointer or
    // reference to a row has to keep the table in a variable first, or copy the row within the
    // same expression.
    template <class Table>
    Table Read(const char* name) const
    {
        return content.ReadTable<Table>(name);
    }

    // Keeps the last message of each type, so a second one of the same type replaces the first.
    void Send(int32_t pid, qvio::ByteView body) override { heard[pid] = qvio::Octets(body); }
    // The delay is ignored: tests see a late message at once and needn't wait for it.
    void SendAfter(double, int32_t pid, qvio::Octets body) override { heard[pid] = std::move(body); }
    void Close() override {}

    // Members are built in the order of their declaration: the world takes the content and the
    // thread, and `ann` comes from the world. They are destroyed in reverse, so the world goes
    // before what it was given.
    const standin::Published content{TestContent()};
    standin::ServerThread thread;
    // Expected numbers in the tests, such as 20 points in a tree, the fifth place on the ladder or
    // one battle won, rest on this start and the content. Changing either means going through them
    // again.
    standin::World world{content, thread, standin::Start(InSource("standin/starts/veteran.txt"))};
    standin::Role& ann = world.Make(1);
    std::map<int32_t, qvio::Octets> heard;
};

}

TEST_F(LobbyOffersTest, WhatIsSoldTakesItsPrice)
{
    // The list is fetched once for each type and kept by the loop, so the purchases within don't
    // disturb the iteration.
    for (const int32_t type : {1, 3, 4, 5})
        for (const auto& ware : Ask<LobbyShopListReq, LobbyShopListRep>({.type = type}).shopItemList) {
            // costType counts from 1: 1 is diamonds, 2 gold, 3 crystals, and 4 the goods that the
            // ware itself names. A costType of 2 reads currencies[1], which is gold.
            const int32_t currencies[] = {GT_DIAMOND, GT_GOLD, GT_CRYSTAL, ware->costGoodsId};
            const int32_t price = ware->isDiscount ? ware->specialPrice : ware->originalPrice;
            // The parentheses around the call are needed: the preprocessor would split the macro's
            // arguments at the commas between the template arguments.
            EXPECT_EQ((Change<LobbyPurchaseItemReq, LobbyPurchaseItemRep>({.itemId = ware->itemId, .purchaseCnt = 1})),
                      Promised(Purse::Goods{{ware->goodsId, 1}}, {{currencies[ware->costType - 1], price}}))
                << ware->itemId;
        }

    for (const OfficerInfoNew& row : Read<TOfficerInfoNew>("tofficer_info_new")._data) {
        // A row with both prices is bought for gold.
        const bool isForGold = row.gold > 0;
        // Officers who already serve can't be bought again, and a row without any price isn't for
        // sale.
        if (standin::Officers::Owns(ann, row.id) || (!isForGold && row.diamond <= 0)) continue;
        const int32_t type = isForGold ? LobbyBuyOfficerReq::gold : LobbyBuyOfficerReq::diamond;
        EXPECT_EQ((Change<LobbyBuyOfficerReq, LobbyBuyOfficerRep>({.buyType = type, .oid = row.id})),
                  Promised(Purse::Goods{{standin::Officers::ItemOf(row.id), 1}},
                           {{isForGold ? GT_GOLD : GT_DIAMOND, isForGold ? row.gold : row.diamond}}))
            << row.id;
    }

    // The price is read from the page before the first reset. The second reset has to be free, yet
    // still be answered with the regular reply and not with a refusal.
    const int32_t reset = Ask<LobbyShowPolicyTreeReq, LobbyShowPolicyTreeRep>({}).resetMoney;
    EXPECT_EQ((Change<LobbyResetPolicyReq, LobbyResetPolicyRep>({})), (Purse::Goods{{GT_DIAMOND, -reset}}));
    EXPECT_EQ((Change<LobbyResetPolicyReq, LobbyResetPolicyRep>({})), Purse::Goods()) << "one that is lent stays";

    constexpr int32_t Tech = 102;
    const auto trees = Ask<LobbyTechTreesReq, LobbyTechTreesRep>({});
    const auto costs = Read<TTechTreesCost>("ttech_trees_cost");
    // The hundreds of a technology's id name its tree, so 102 belongs to tree 1. What a step costs
    // depends on the points that the tree has already, not on the technology.
    const TechTreesCost& study = *costs.Next(*trees.techNum.Get(Tech / 100));
    EXPECT_EQ((Change<LobbyTechTreesUpLevelReq, LobbyTechTreesRep>({.techId = Tech})),
              (Purse::Goods{{GT_GOLD, -study.costGold}}));
    const int64_t left = Ask<LobbyTechTreesQuickReq, LobbyTechTreesRep>({.techId = Tech}).time1; // a minute is free
    // Of less than a second clients show nothing.
    ann.Kept<standin::StudyTime>().left = 999;
    // `left` is in milliseconds and the price is for seconds that have begun, so it is rounded up:
    // 60000 gives 60 and 60001 gives 61. The 999 put into StudyTime above must not lower the
    // price, or the client would show another one.
    EXPECT_EQ((Change<LobbyTechTreesQuickReq, LobbyTechTreesRep>({.techId = Tech})),
              (Purse::Goods{{GT_DIAMOND, -config::QuickFinishCost((left + 999) / 1000)}}));
    // Asked anew, because the finished study has to be in the tree's count, and the price of the
    // next slot is taken from this answer too.
    const auto finished = Ask<LobbyTechTreesReq, LobbyTechTreesRep>({});
    EXPECT_EQ(*finished.techNum.Get(Tech / 100), *trees.techNum.Get(Tech / 100) + 1) << "it counts before he is told";
    EXPECT_EQ((Change<LobbyTechTreesSlotReq, LobbyTechTreesRep>({})), (Purse::Goods{{GT_DIAMOND, -finished.openSlot}}));
}

// 105 needs the whole of another one, 106 more points than the tree has.
TEST_F(LobbyOffersTest, ALockedTechnologyTakesNoPoints)
{
    const auto trees = Ask<LobbyTechTreesReq, LobbyTechTreesRep>({});
    // The distributions below add up to just these 20 points, so their refusal can't come from
    // asking for too many.
    ASSERT_EQ(*trees.techNum.Get(1), 20);
    const Purse::Goods before = ann.purse.All();
    for (const int32_t locked : {105, 106}) {
        EXPECT_NE((Ask<LobbyTechTreesUpLevelReq, LobbyRequestRes>({.techId = locked}).ret), 0) << locked;
        // 10 points in 101 and 10 in a locked one use up the tree's 20, so only the lock is left
        // as a reason to refuse.
        EXPECT_NE((Ask<LobbyTechTreesResetReq, LobbyRequestRes>({.techId = {{101, 10}, {locked, 10}}}).ret), 0);
    }
    // Covers the four refusals at once: neither a step nor a reset may have charged anything.
    EXPECT_EQ(ann.purse.All(), before);
    // A permitted distribution of the same 20 points, listed with the later technology first, so
    // the order in the request mustn't matter.
    const auto anew = Ask<LobbyTechTreesResetReq, LobbyTechTreesRep>({.techId = {{104, 10}, {101, 10}}});
    EXPECT_EQ((*anew.techMap.Get(104))->level, 10);
    // The same distribution again, with a technology at 0 that adds nothing. As nothing moves, the
    // reset has to be free.
    EXPECT_EQ((Change<LobbyTechTreesResetReq, LobbyTechTreesRep>({.techId = {{104, 10}, {101, 10}, {102, 0}}})),
              Purse::Goods())
        << "all points are back where they were";
}

TEST_F(LobbyOffersTest, ASkinIsSoldUntilItIsOwned)
{
    // Asks for the list anew at each call, because what it offers depends on the bag and the
    // wardrobe at that moment.
    const auto offered = [this] {
        std::set<int32_t> goods;
        for (const auto& ware : Ask<LobbyShopListReq, LobbyShopListRep>({.type = 3}).shopItemList)
            goods.insert(ware->goodsId);
        return goods;
    };
    const auto all = Read<TGoods>("tgoods");
    Give(ann, {{GT_GOLD, 100'000}, {GT_DIAMOND, 10'000}});
    for (const auto& ware : Ask<LobbyShopListReq, LobbyShopListRep>({.type = 3}).shopItemList) {
        // What is still missing for one skin. If a skin takes 5 pieces and 2 are in the bag, 3 are
        // offered and a purchase of 4 has to be refused without a charge.
        const int32_t lacking = standin::NumberForSkin(*all.Get(ware->goodsId)) - ann.purse.Count(ware->goodsId);
        EXPECT_EQ(ware->remainSingleCnt, lacking) << "more would be useless";
        const LobbyPurchaseItemReq::Data tooMany{.itemId = ware->itemId, .purchaseCnt = lacking + 1};
        EXPECT_EQ((Change<LobbyPurchaseItemReq, LobbyRequestRes>(tooMany)), Purse::Goods()) << ware->goodsId;
    }
    for (const Goods& goods : all._data) {
        if (goods.vKey() != "skin") continue;
        // Start without pieces, as otherwise the skin might be missing from the list for what the
        // role already has.
        ann.purse.Set(goods.id, 0);
        EXPECT_TRUE(offered().contains(goods.id)) << goods.id;
        // Two are given so that one is left after the first is used: it serves for the second use
        // that is refused, and then for being taken apart.
        Give(ann, {{goods.id, 2}});
        EXPECT_FALSE(offered().contains(goods.id)) << goods.id << " is in the bag";
        const LobbyExchangeGoodsReq::Data use{.goodId = goods.id, .goodNum = 1};
        EXPECT_EQ((Change<LobbyExchangeGoodsReq, LobbyExchangeGoodsRep>(use)), (Purse::Goods{{goods.id, -1}}));
        // The skin is off the list for another reason now: it has been unlocked, whatever is left
        // in the bag.
        EXPECT_FALSE(offered().contains(goods.id)) << goods.id;
        EXPECT_EQ((Change<LobbyExchangeGoodsReq, LobbyRequestRes>(use)), Purse::Goods()) << "a second one is kept";
        const LobbyDismantleGoodsReq::Data takeApart{.orginalGoodsId = goods.id, .portionNum = 1};
        // Only the loss of the one piece is compared. What it brings is checked against the table
        // in WhatIsInTheBagIsWorthWhatItSays.
        EXPECT_EQ((Change<LobbyDismantleGoodsReq, LobbyDismantleGoodsRep>(takeApart)[goods.id]), -1);
    }
}

TEST_F(LobbyOffersTest, PartsArentUsedUpWhileTheSkinItselfIsInTheBag)
{
    constexpr int32_t Parts = 2005, Tank = 2006;
    Give(ann, {{Parts, 5}, {Tank, 1}});
    // Too few parts are reported as such even though the finished skin is in the bag, so the
    // number is looked at first.
    EXPECT_EQ((Ask<LobbyExchangeGoodsReq, LobbyRequestRes>({.goodId = Parts, .goodNum = 1}).ret), standin::TooFewParts);
    EXPECT_EQ((Change<LobbyExchangeGoodsReq, LobbyRequestRes>({.goodId = Parts, .goodNum = 5})), Purse::Goods());
    // The same request as before, now for its reason. That works because a refusal changes
    // nothing.
    EXPECT_EQ((Ask<LobbyExchangeGoodsReq, LobbyRequestRes>({.goodId = Parts, .goodNum = 5}).ret), standin::SkinIsInBag);
    // With the finished skin gone from the bag, the same five parts are accepted and used up.
    ann.purse.Set(Tank, 0);
    EXPECT_EQ((Change<LobbyExchangeGoodsReq, LobbyExchangeGoodsRep>({.goodId = Parts, .goodNum = 5})),
              (Purse::Goods{{Parts, -5}}));
}

// They can be traded and taken apart.
TEST_F(LobbyOffersTest, ACrateAlsoGivesPartsOfASkinThatIsOwned)
{
    constexpr int32_t Parts = 2005, Tank = 2006, Crate = 2008;
    Give(ann, {{Crate, 1}, {Tank, 1}});
    // Using the tank unlocks the skin, so it is owned when the crate is opened, and no longer
    // merely in the bag.
    Ask<LobbyExchangeGoodsReq, LobbyExchangeGoodsRep>({.goodId = Tank, .goodNum = 1});
    // The crate lets the player choose, so the request names the parts as well as the crate. Both
    // sides have to show in the purse.
    const LobbySelectExchangeGoodsReq::Data choice{.goodId = Crate, .goodNum = 1, .goods = {{Parts, 1}}};
    EXPECT_EQ((Change<LobbySelectExchangeGoodsReq, LobbySelectExchangeGoodsRep>(choice)),
              (Purse::Goods{{Crate, -1}, {Parts, 1}}));
}

TEST_F(LobbyOffersTest, AUnitWearsTheSkinThatWasChosenBeforeItWasUnlocked)
{
    constexpr int32_t Fighter = 1101, NightFighter = 41;
    // Put into the wardrobe directly, as the test is about wearing a skin and not about getting
    // one.
    ann.Kept<standin::Wardrobe>().skins[NightFighter] = standin::Wardrobe::ForEver;
    const LobbyChangeTechSkinReq::Data choice{.techId = Fighter, .skinId = NightFighter, .showSkinId = NightFighter};
    // The unit is still locked here. The choice has to be accepted and remembered all the same.
    EXPECT_EQ((Ask<LobbyChangeTechSkinReq, LobbyChangeTechSkinRep>(choice).curShowSkinId), NightFighter);
    // Unlocking takes both a rank and a price, so both are provided. The unit that comes back must
    // carry the earlier choice in both of its fields.
    ann.rank.level = 9;
    Give(ann, {{GT_GOLD, 9000}});
    const auto unlocked = Ask<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>({.techId = Fighter}).tech;
    EXPECT_EQ(unlocked.skinId, NightFighter);
    EXPECT_EQ(unlocked.showSkinId, NightFighter);
}

TEST_F(LobbyOffersTest, ASkinThatHasRunOutIsNoLongerWorn)
{
    constexpr int32_t Tank = 1003, Desert = 31, Winter = 32;
    auto& skins = ann.Kept<standin::Wardrobe>().skins;
    // The worn skin and the shown one are given different ends, so the test can tell which of the
    // two is taken off. `skins` refers to the role's own wardrobe, and changes to it take effect
    // at once.
    skins = {{Desert, standin::Now() + standin::Day}, {Winter, standin::Wardrobe::ForEver}};
    Ask<LobbyChangeTechSkinReq, LobbyChangeTechSkinRep>({.techId = Tank, .skinId = Desert, .showSkinId = Winter});
    const auto worn = [&] {
        const auto reply = Ask<LobbyTechSkinInfoReq, LobbyTechSkinInfoRep>({.techId = Tank});
        return std::pair(reply.curSkinId, reply.curShowSkinId);
    };
    EXPECT_EQ(worn(), std::pair(Desert, Winter));
    // Moves the end of the skin into the past instead of moving the clock. The next answer has to
    // give 0, the usual look, for the skin that has ended and leave the other one alone.
    skins[Desert] = standin::Now() - 1;
    EXPECT_EQ(worn(), std::pair(0, Winter));
}

TEST_F(LobbyOffersTest, UnitsNeedTheirRankAndTheirBlueprints)
{
    const auto levels = Read<TLobbyTechCost>("tlobby_tech_cost");
    for (const LobbyTechInfo& unit : Read<TLobbyTechInfo>("tlobby_tech_info")._data) {
        // The text holds goods separated by one sign and id and count by the other. Only the first
        // entry counts as the price here.
        const auto price = config::ReadGoods(unit.costGoods(), ';', '|').front();
        const Purse::Goods cost{{price.goodsId, price.count}};
        // One rank below what the unit needs: the unlock has to be answered and must take nothing.
        ann.rank.level = unit.rank - 1;
        // Units that are there from the beginning can't be unlocked, so only their look and their
        // next level are checked.
        if (!unit.isInit) {
            EXPECT_EQ((Change<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>({.techId = unit.weaponId})),
                      Purse::Goods())
                << unit.weaponId;
            ann.rank.level = unit.rank;
            // Given after the first attempt, so that the rank and the price are both there only
            // for the second one.
            Give(ann, cost);
            EXPECT_EQ((Change<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>({.techId = unit.weaponId})),
                      Promised(Purse::Goods(), cost))
                << unit.weaponId;
        }
        EXPECT_TRUE((Ask<LobbyTechSkinInfoReq, LobbyTechSkinInfoRep>({.techId = unit.weaponId}).skinMap.contains(0)))
            << "its usual look";
        const LobbyTechCost* next = levels.Get({.weaponId = unit.weaponId, .level = 2});
        const auto rise = next ? config::ReadGoods(next->costGoods(), ';', '|') : std::vector<config::GoodsCount>();
        // The table may have no row for level 2, or a row without a price. Such units have no rise
        // to test.
        if (rise.empty()) continue;
        EXPECT_EQ(config::ReadGoods(next->cost(), ';', '|')[0].count, rise[0].count)
            << "gold for the last blueprints and for all of them, one for one";
        Give(ann, {{rise[0].goodsId, rise[0].count}});
        EXPECT_EQ((Change<LobbyTechInfoLevelUpReq, LobbyTechInfoLevelUpRep>({.techId = unit.weaponId})),
                  Promised(Purse::Goods(), {{rise[0].goodsId, rise[0].count}}))
            << unit.weaponId;
    }
}

TEST_F(LobbyOffersTest, ANewRankRemindsOfTheUnitThatItBrings)
{
    constexpr int32_t GroundBlueprints = 2301, AirBlueprints = 2302, FighterRank = 4;
    // Each call polls anew, as the reminder comes with the reply to a poll.
    const auto isReminded = [this] {
        return *Poll().remindMap.Get(static_cast<int32_t>(standin::Reminder::UnitLevel)) != 0;
    };
    // Without ground blueprints and with plenty for the air, only the rank changes between the two
    // checks, so the reminder can only come from it.
    ann.purse.Set(GroundBlueprints, 0);
    Give(ann, {{AirBlueprints, 500}});
    ann.rank.level = FighterRank - 1;
    EXPECT_FALSE(isReminded());
    ann.rank.level = FighterRank;
    EXPECT_TRUE(isReminded());
}

TEST_F(LobbyOffersTest, OnlyTheCodeOfAFriendBringsWhatComradesGet)
{
    constexpr int32_t Comrades = 1113;
    // `ann` is role 1, and the code with a 1 is refused however it is written. The one with a 2
    // below is accepted in mixed case, so it is not the case of the letters that decides.
    for (const char* code : {"FRIEND1-1113", "friend1-1113", "WOLF-2048"})
        EXPECT_NE((Ask<LobbyUseActivityCodeReq, LobbyRequestRes>({.activityId = Comrades, ._ranCode = code}).ret), 0);
    EXPECT_FALSE(
        (Change<LobbyUseActivityCodeReq, LobbyUseActivityCodeRep>({.activityId = Comrades, ._ranCode = "Friend2-1113"}))
            .empty());
}

TEST_F(LobbyOffersTest, AGiftCodeIsKnownHoweverItIsWritten)
{
    world.Make(2);
    const auto use = [this](const char* code) {
        return Ask<LobbyUseCdkeyReq, LobbyUseCdkeyRep>({._cdkey = code}).code;
    };
    // The two are initialized one after the other, so the first use of the code gives the result
    // for success and the second, in other letters, the one for a code that has been used. Later
    // lines compare with these instead of fixed numbers.
    const int32_t given = use("WELCOME"), used = use("Welcome");
    EXPECT_EQ(use("wolf-2048"), standin::OwnCode);
    EXPECT_EQ(use("wolf-2049"), given);
    EXPECT_EQ(use("WOLF-2049"), used);
    // Without a difference between the two results, the comparisons above would prove nothing.
    EXPECT_NE(used, given);
}

TEST_F(LobbyOffersTest, WhatIsReachedBringsWhatItsRowsPromise)
{
    const auto tasks = Read<TActivityTask>("tactivity_task");
    const auto activities = Read<TActivityInfo>("tactivity_info");
    int claimed = 0;
    for (const auto& activity : Ask<LobbyRoleActivityListReq, LobbyRoleActivityListRep>({}).activityList) {
        constexpr int32_t Comeback = 13, Pass = 14, Fund = 21, Exchange = 216, Finished = 1, OnBothSides = 2;
        const int32_t type = activities.Get(activity->activityId)->type;
        // This kind of activity has to be marked for both sides of the page.
        if (type == Comeback) {
            EXPECT_EQ(activity->type, OnBothSides) << "else its window shows nothing of it as reached";
        }
        for (const auto& [id, task] : activity->taskMap) {
            if (task->state != Finished) continue;
            const ActivityTask& row = *tasks.Get(id);
            // Rows of this kind exchange goods: tValue1 is what is handed in and tValue2 how many.
            // With 5 and 3, the change has to contain -3 of goods 5. Other tasks cost nothing.
            const Purse::Goods price =
                row.tTaskLogicId == Exchange ? Purse::Goods{{row.tValue1, row.tValue2}} : Purse::Goods();
            // Passes and funds are claimed with a message of their own, the rest with the common
            // one. Both take the activity and a list of tasks, and either way the purse has to
            // show what the row promises.
            const Purse::Goods change = type == Pass || type == Fund
                                            ? Change<ActivityPassGetRewardReq, ActivityPassGetRewardRes>(
                                                  {.activityId = activity->activityId, .taskIds = {id}})
                                            : Change<LobbyRoleActivityGetRewardReq, LobbyRoleActivityRewardRep>(
                                                  {.activityId = activity->activityId, .taskIds = {id}});
            EXPECT_EQ(change, Promised(config::ReadGoods(row.reward(), '|', ','), price)) << id;
            claimed++;
        }
    }
    // The loop skips whatever isn't ready to be claimed, so without this the test would also pass
    // if nothing were ready.
    EXPECT_GT(claimed, 5);

    SeasonGetRewardRep::Data season;
    // The reply is carried out of the lambda, so that the purse can be compared with the rewards
    // that the same answer shows.
    const Purse::Goods gained = Change([&] {
        season = Ask<SeasonGetRewardReq, SeasonGetRewardRep>({.rewardId = {1, 2}});
    });
    // Two empty sides would be equal as well, so something has to have been gained.
    EXPECT_FALSE(gained.empty());
    EXPECT_EQ(gained, Promised(season.rewards));

    const auto offers = Read<TConditionGiftpackage>("tcondition_giftpackage");
    for (const auto& offer : Ask<LobbyConditionGiftReq, LobbyConditionGiftRes>({}).giftList) {
        const ConditionGiftpackage& row = *offers.Get(offer->id);
        // Counts differently from the shop: 1 is crystals and 2 diamonds. The 0 only fills the
        // first place, so that costType can be used as the index.
        const int32_t currencies[] = {0, GT_CRYSTAL, GT_DIAMOND};
        EXPECT_EQ((Change<LobbyConditionGiftBuyReq, LobbyConditionGiftBuyRes>({.id = offer->id})),
                  Promised(config::ReadGoods(row.reward(), '|', '_'), {{currencies[row.costType], row.costVaule}}))
            << offer->id;
    }

    const auto bags = Read<TLobbyGiftbag>("tlobby_giftbag");
    // Each free bag is asked for twice. The second time has to be answered too, but bring nothing.
    for (const auto& item : Ask<GetGemShopReq, GetGemShopRep>({}).gemItems)
        for (const bool isFirst : {true, false}) {
            if (item->price > 0) continue;
            EXPECT_EQ((Change<BuyFreeGiftBagReq, BuyFreeGiftBagRep>({.id = item->itemId})),
                      isFirst ? Promised(bags.Get(item->productId)->Goods()) : Purse::Goods());
        }
}

TEST_F(LobbyOffersTest, TheTasksOfASeasonLeadToTheLastRewardOfItsPass)
{
    constexpr int32_t Points = 27, Often = 100;
    ann.purse.Set(Points, 0); // as for whoever is new
    // Does a hundred of whatever any task counts, with the task's own tValue1, so that tasks of
    // the season can be claimed without playing.
    for (const ActivityTask& row : Read<TActivityTask>("tactivity_task")._data)
        ann.Kept<standin::Deeds>().Count(standin::DeedKind{row.tTaskLogicId}, row.tValue1, Often);
    const auto season = Ask<LobbyActivityPageInfoSeasonReq, LobbyActivityPageInfoSeasonRes>({}).activity;
    // Tell and not Ask: some tasks may be refused, and only the points gathered at the end matter
    // here.
    for (const auto& activity : season.activityList)
        for (const auto& [id, task] : activity->taskMap)
            Tell<LobbyRoleActivityGetRewardReq>({.activityId = activity->activityId, .taskIds = {id}});
    const auto levels = Read<TBattlepassReward>("tbattlepass_reward");
    // The rows are taken to rise, so the last one is the dearest reward. The points from the tasks
    // have to reach it.
    EXPECT_GE((Ask<SeasonRewardListReq, SeasonRewardListRep>({}).activityNum), levels._data.back().activityPoint);
}

TEST_F(LobbyOffersTest, AGiftBagEndsAtOneTimeInAllWindows)
{
    const auto bags = Read<TLobbyGiftbag>("tlobby_giftbag");
    int limited = 0;
    for (const auto& item : Ask<GetGemShopReq, GetGemShopRep>({}).gemItems) {
        const LobbyGiftbag* bag = bags.Get(item->productId);
        // Bags without a time limit, and items that aren't bags, have no end to compare.
        if (item->timeLeft <= 0 || !bag) continue;
        limited++;
        const auto end = UtilityTools::ReadDate(bag->limitTimeEndTime());
        ASSERT_TRUE(end);
        // The window tells the time that is left and the table the date of the end. The clock runs
        // on between the answer and this line, hence the five seconds of tolerance.
        EXPECT_NEAR(item->timeLeft, *end - Clock::DeviceTime(), 5000) << bag->id;
    }
    // At least one bag with an end has to be on sale, or the loop has compared nothing.
    EXPECT_GT(limited, 0);
}

TEST_F(LobbyOffersTest, ADealOfTheDayIsThereAgainOnTheNext)
{
    constexpr int32_t DealOfTheDay = 101, Day = 24 * 3600;
    const auto deal = [&] {
        const auto items = Ask<GetGemShopReq, GetGemShopRep>({}).gemItems;
        // The first star is for the iterator and the second for the shared pointer. The item is
        // returned as a copy, as the list ends with the lambda.
        return **std::ranges::find(items, DealOfTheDay, [](const auto& item) { return item->itemId; });
    };
    // Holds the clock at the present, so that midnight can't fall between the purchase and the
    // first look. Take wants milliseconds, while Pass below wants seconds.
    Clock::Take(Clock::DeviceTime());
    standin::Deliver(world, ann, *Read<TPayPrototype>("tpay_prototype").Get(DealOfTheDay));
    EXPECT_EQ(deal().todayCount, 1);
    Clock::Pass(Day);
    // Only the count of the day begins anew. The total below has to keep the purchase.
    EXPECT_EQ(deal().todayCount, 0);
    EXPECT_EQ(deal().buyCount, 1);
    // The clock outlives the fixture. Without this, the tests that follow would run at a time that
    // stands still.
    Clock::Release();
}

TEST_F(LobbyOffersTest, WhateverBringsGemsIsAFirstPurchaseOfGems)
{
    constexpr int32_t FirstPurchase = 111501, GemCard = 301, GoldCard = 302;
    const auto items = Read<TPayPrototype>("tpay_prototype");
    // Delivered first: a pack that brings gold must leave the task open. Only then can the second
    // delivery show that it is gems that count.
    standin::Deliver(world, ann, *items.Get(GoldCard));
    EXPECT_EQ(Task(FirstPurchase).state, 0);
    standin::Deliver(world, ann, *items.Get(GemCard));
    EXPECT_EQ(Task(FirstPurchase).state, 1);

    constexpr int32_t BattlePack = 303;
    // Another role, whose deeds aren't already counted by the two deliveries above.
    standin::Role& other = world.Make(2);
    standin::Deliver(world, other, *items.Get(BattlePack));
    EXPECT_EQ(other.Kept<standin::Deeds>().Ever(standin::DeedKind::BuyFromGameStore), 1) << "its levels bring them";
}

TEST_F(LobbyOffersTest, TheBattlePlanLeavesOutNoHourOfAnOpenBattle)
{
    // A date that can't be read becomes 0, which then doesn't fit its neighbours and fails the
    // comparison.
    const auto time = [](const std::string& text) { return UtilityTools::ReadDate(text).value_or(0); };
    std::map<int32_t, int64_t> ends;
    for (const auto& row : Read<TActivityBattlefieldCalendar>("tactivity_battlefield_calendar")._data) {
        // Remembers the end of the last row for each battlefield. The first row of a battlefield
        // only enters its end; each later one has to begin 1000 milliseconds after it. An end at
        // 23:59:59 asks for a start at 00:00:00. The rows of one battlefield therefore have to
        // stand in the order of time.
        const auto [last, isFirst] = ends.try_emplace(row.battlefieldId, time(row.endTime()));
        if (!isFirst) {
            EXPECT_EQ(time(row.startTime()), last->second + 1000) << row.startTime();
        }
        last->second = time(row.endTime());
    }
    EXPECT_FALSE(ends.empty());
}

TEST_F(LobbyOffersTest, TheBattlePlanAndTheAlliancesWarTellTheSameDays)
{
    constexpr int32_t AlliancesWar = 4;
    const auto plan = Read<TActivityBattlefieldCalendar>("tactivity_battlefield_calendar")._data;
    // The first row for this battlefield is compared with the first round of the war. The dates
    // are compared as texts, so both tables have to write them alike.
    const auto war = std::ranges::find(plan, AlliancesWar, &ActivityBattlefieldCalendar::battlefieldId);
    ASSERT_NE(war, plan.end());
    const auto round = Read<TLeagueMatchActive>("tleague_match_active")._data.front();
    EXPECT_EQ(war->startTime(), round.startRegisterTime());
    EXPECT_EQ(war->endTime(), round.endRegisterTime());
    // The month of that row has to begin after today, so the result depends on the date as well as
    // on the tables.
    EXPECT_GT((ServerDate{war->year, war->month, 1}), ServerDate::Today()) << "the plan goes on";
}

// They are new each midnight: "For ever" would stand beside rewards that are gone by then.
TEST_F(LobbyOffersTest, OrdersOfTheDaySayHowLongTheyLast)
{
    constexpr int32_t OrdersOfTheDay = 1102;
    // The row is copied, as the table that it comes from is gone after this line.
    const ActivityInfo row = *Read<TActivityInfo>("tactivity_info").Get(OrdersOfTheDay);
    const auto opens = UtilityTools::ReadDate(row.limitTimeOpenTime()),
               closes = UtilityTools::ReadDate(row.limitTimeCloseTime());
    ASSERT_TRUE(opens && closes);
    // IsForEver takes a duration. The span between opening and closing must be short enough that
    // the client shows a countdown.
    EXPECT_FALSE(UtilityTools::IsForEver(*closes - *opens));
    EXPECT_TRUE(standin::IsNow(row.limitTimeOpenTime(), row.limitTimeCloseTime()));
}

TEST_F(LobbyOffersTest, WhatWasReachedStaysReached)
{
    constexpr int32_t JoinAnAlliance = 111602, WinThreeBattles = 110102, FirstLevelOfThePass = 111401;
    EXPECT_EQ(Task(JoinAnAlliance).progress, 1);
    // Leaving the alliance must not undo the task: progress and state stay as they were when it
    // was reached.
    world.alliances.Leave(ann.id);
    EXPECT_EQ(Task(JoinAnAlliance).progress, 1) << "it can still be claimed";
    EXPECT_EQ(Task(JoinAnAlliance).state, 1);
    // With eight victories more, progress has to stop at the three that the task asks for.
    ann.Kept<standin::Deeds>().Count(standin::DeedKind::WinBattleTimes, 0, 8);
    EXPECT_EQ(Task(WinThreeBattles).progress, 3) << "it would say 8/3";
    // The task of the pass is the exception to that limit: its progress goes up by the whole 35,
    // whatever the level needs.
    const int32_t before = Task(FirstLevelOfThePass).progress;
    ann.Kept<standin::Deeds>().Count(standin::DeedKind::KillArmy, 0, 35);
    EXPECT_EQ(Task(FirstLevelOfThePass).progress, before + 35) << "the pass shows how far he is";
}

TEST_F(LobbyOffersTest, GamesOfChanceTakeTheirPriceAndBringWhatTheyShow)
{
    constexpr int32_t Wheel = 1119, OnlyOne = 1, Token = 2790;
    // Reads the first goods of a text. `one` separates the entries, `other` the id from the count.
    const auto first = [](const std::string& goods, char one, char other) {
        return config::ReadGoods(goods, one, other).front();
    };
    const auto spin = first(Read<TActivitySpinner>("tactivity_spinner").Get(OnlyOne)->costGood(), ';', '|');
    Give(ann, {{spin.goodsId, 9}});
    // The wheel has eight prizes and each can be won once. Every spin costs the same and brings
    // just what its answer shows.
    for (int i = 0; i < 8; i++) {
        SpinStartRep::Data won;
        const auto change = Change([&] { won = Ask<SpinStartReq, SpinStartRep>({.activityId = Wheel}); });
        const DrawRewardBean& prize = *won.drawRewardList.front();
        EXPECT_EQ(change, Promised(Purse::Goods{{prize.goodsId, prize.goodsNum}}, {{spin.goodsId, spin.count}}));
    }
    // The ninth spin is still answered with its regular reply, but takes no price.
    EXPECT_EQ((Change<SpinStartReq, SpinStartRep>({.activityId = Wheel})), Purse::Goods()) << "it is empty";

    // The board has four rows and four columns. Line in place of a row or a column asks for the
    // reward of a whole line: (2, Line) is the third row, (Line, 2) the third column, and (Line,
    // Line) the reward for the whole board.
    constexpr int32_t Side = 4, Line = -1;
    const ActivityFlipCard cards = *Read<TActivityFlipCard>("tactivity_flip_card").Get(OnlyOne);
    const auto card = first(cards.costGood(), ';', '|');
    Ask<ActivityFlipcardReq, ActivityFlipcardRes>({.flipcardId = OnlyOne}); // brings the first tokens
    const auto flip = [&](int32_t row, int32_t column, const Purse::Goods& price) {
        DoFlipcardRes::Data won;
        const auto change = Change(
            [&] { won = Ask<DoFlipcardReq, DoFlipcardRes>({.flipcardId = OnlyOne, .row = row, .column = column}); });
        const FlipcardBean& prize = *won.flipcardBeanMap.begin()->second;
        EXPECT_EQ(change, Promised(Purse::Goods{{prize.goodsId, prize.goodsNum}}, price)) << row << " " << column;
    };
    const auto isRed = [&] {
        return *Ask<LobbyActivityPageInfoReq, LobbyActivityPageInfoRes>({}).flipRedPoint.Get(OnlyOne) != 0;
    };
    EXPECT_TRUE(isRed()) << "cards can be flipped";
    // Walks over the board row by row: 6 is row 1, column 2. Each card costs one price.
    for (int32_t i = 0; i < Side * Side; i++)
        flip(i / Side, i % Side, {{card.goodsId, card.count}});
    // Without tokens no card could be paid for, so the red point can only stand for the rewards of
    // the lines.
    ann.purse.Set(Token, 0);
    EXPECT_TRUE(isRed()) << "rewards wait";
    // Rows and columns by turns. Their rewards are free, hence the empty price.
    for (int32_t i = 0; i < Side; i++)
        flip(i, Line, {}), flip(Line, i, {});
    flip(Line, Line, {});
    EXPECT_FALSE(isRed());

    const auto prizes = Read<TRandomGoods>("trandom_goods");
    const RandomActivity draw = *Read<TRandomActivity>("trandom_activity").Get(OnlyOne);
    const int32_t gems = Read<TLobbyShop>("tlobby_shop").Get(Token)->originalPrice;
    Give(ann, {{Token, 30}});
    // One draw of either type. The answer lists rows of prizes with how often each was drawn, so a
    // prize of 5 pieces that came 3 times adds 15. Different rows may bring the same goods, which
    // are added up before the comparison.
    const auto pull = [&](int32_t type, const Purse::Goods& price) {
        DoRandomdrawRes::Data won;
        const auto change =
            Change([&] { won = Ask<DoRandomdrawReq, DoRandomdrawRes>({.randomActivityId = OnlyOne, .type = type}); });
        Purse::Goods all;
        for (const auto& [id, times] : won.rewardMap) {
            const RandomGoods& prize = *std::ranges::find(prizes._data, id, &RandomGoods::id);
            all[prize.goodsId] += prize.goodsNum * times;
        }
        EXPECT_EQ(change, Promised(all, price));
    };
    pull(1, {{Token, draw.singleNum}});
    pull(2, {{Token, draw.multiNumoff}});
    // Leaves a single token, so that the next draw has to make up for the missing ones.
    EXPECT_EQ(Pay(ann, {{Token, ann.purse.Count(Token) - 1}}), 0);
    // Each missing token is paid for in diamonds at the price in the shop. If the draw takes 9
    // tokens, that is 1 token and 8 times the price.
    pull(2, {{Token, 1}, {GT_DIAMOND, (draw.multiNumoff - 1) * gems}});
    // Enough tokens again, so the refusal below can only come from the number of prizes that are
    // left.
    Give(ann, {{Token, 30}});
    pull(2, {{Token, draw.multiNumoff}});
    EXPECT_EQ((Ask<DoRandomdrawReq, LobbyRequestRes>({.randomActivityId = OnlyOne, .type = 2}).ret),
              standin::TooFewPrizes)
        << "nine are left";

    for (const ExchangeTask& row : Read<TExchangeTask>("texchange_task")._data) {
        Purse::Goods price;
        // Whatever the exchange demands is given first, so an exchange that is over isn't refused
        // for want of goods.
        for (const auto& [id, count] : config::ReadGoods(row.demand(), '|', ';'))
            price[id] = count;
        Give(ann, price);
        // Dates begin with the year, so comparing the texts is enough: "2025-12-31" is below
        // "2026", and "2026-01-01" is above it because it is longer.
        const bool isOver = row.conditionalEndTime() < "2026";
        // Sent without asking for a particular reply, as an exchange that is over may be answered
        // in another way. Only the purse counts.
        const auto change = Change([&] {
            const auto& type = *qvio::ProtocolConfig::Find(LobbyUseExchangeActivityReq::PROTOCOL_TYPE);
            const LobbyUseExchangeActivityReq::Data request{.taskId = row.id};
            world.Answer(type, type.Unmarshal(qvio::ToBytes(request).View()), &ann, *this);
        });
        EXPECT_EQ(change, isOver ? Purse::Goods() : Promised(config::ReadGoods(row.reward(), '|', ';'), price))
            << row.id;
    }
}

TEST_F(LobbyOffersTest, WhatIsInTheBagIsWorthWhatItSays)
{
    constexpr int32_t Letter = 18001;
    const auto goods = Read<TGoods>("tgoods");
    for (const auto& item : Ask<LobbyBagListReq, LobbyBagListRep>({}).itemList) {
        const Goods* row = goods.Get(item->itemId);
        // The bag may hold things that have no row among the goods. They have no price or use to
        // compare.
        if (!row) continue;
        // Enough for the sale of two, the use of one and the portion that is taken apart below, so
        // one check doesn't starve the next.
        Give(ann, {{row->id, 30}});
        if (row->price > 0) {
            EXPECT_EQ((Change<LobbySoldGoodsReq, LobbySoldGoodsRep>({.goodId = row->id, .goodNum = 2})),
                      Promised(Purse::Goods{{GT_GOLD, 2 * row->price}}, {{row->id, 2}}))
                << row->id;
        }
        if (row->canUse == 1 && !row->returnGoods().empty()) {
            EXPECT_EQ((Change<LobbyExchangeGoodsReq, LobbyExchangeGoodsRep>({.goodId = row->id, .goodNum = 1})),
                      Promised(config::ReadGoods(row->returnGoods(), '|', ';'), {{row->id, 1}}))
                << row->id;
        }
        // Three numbers: how many pieces one portion takes, what it brings, and how many of that.
        // "5;18001;1" would turn five pieces into one letter.
        if (const auto pieces = config::ReadInts(row->dismantleGoods(), ';'); pieces.size() == 3) {
            EXPECT_EQ(
                (Change<LobbyDismantleGoodsReq, LobbyDismantleGoodsRep>({.orginalGoodsId = row->id, .portionNum = 1})),
                Promised(Purse::Goods{{pieces[1], pieces[2]}}, {{row->id, pieces[0]}}))
                << row->id;
            // A blueprint spares one piece of gold, and a letter gems that would bring more than it sells for.
            const int32_t worth = pieces[1] == Letter ? 2000 : 1;
            // For five pieces that bring one letter, 2000 has to be at least five times the price
            // of a piece, so the piece may sell for 400 at most.
            EXPECT_GE(worth * pieces[2], pieces[0] * row->price) << row->id << " had better be sold";
        }
    }
}

TEST_F(LobbyOffersTest, AnAllianceHasOneScoreAndPlaceInAllLists)
{
    const auto won = [this] { return Ask<LobbyBadgeListReq, LobbyBadgeListRep>({}).specialBadgeMap.size(); };
    EXPECT_EQ(won(), 0u);
    // One battle won with 2500 points. Both lists, the page of the alliance, its flag and its
    // badges have to follow from this single record.
    standin::AllianceRecord::Of(world, *world.alliances.Of(ann.id)).CountBattle({.rank = 1, .score = 2500});
    // The lists differ in form: one carries the place in each entry, the other uses it as the key.
    // Both are brought to place and score by alliance, so that they can be compared as wholes.
    std::map<int64_t, std::pair<int32_t, int32_t>> open, ranked;
    for (const auto& alliance : Ask<LobbyGangRankReq, LobbyGangRankRep>({}).gangRanks)
        open[alliance->gangId] = {alliance->rankId, alliance->score};
    for (const auto& [place, alliance] : Ask<LobbyGangRanklistReq, LobbyGangRanklistRep>({}).gangRankListMap)
        ranked[alliance->gangId] = {place, alliance->battlescore};
    EXPECT_GT(open.size(), 1u);
    EXPECT_EQ(open, ranked);
    const auto own = Ask<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.roleId = ann.id});
    EXPECT_EQ(own.ranking, 1);
    EXPECT_EQ(own.gangFlagBean.scoreLevel, 4) << "the next one takes 3000 points";
    // The chat asks for the same flag by another message, which must not count on its own.
    const auto members = Ask<LobbySendBirdSearchRoleReq, LobbySendBirdSearchRoleRep>({.roleIds = {ann.id}}).gangRoles;
    EXPECT_EQ(members.at(ann.id)->gangFlagBean.scoreLevel, 4) << "also in the chat";
    EXPECT_GT(won(), 0u);
}

TEST_F(LobbyOffersTest, RankedBattlesLeadAVeteranUpTheLadder)
{
    constexpr int32_t River = 1, RankedIsles = 3;
    // The own entry is returned as a copy, so `before` keeps the old score while the ladder
    // changes.
    const auto onLadder = [this] {
        return Ask<LobbyRoleScoreIncreaseRanklistReq, LobbyRoleScoreIncreaseRanklistRep>({}).selfRankInfo;
    };
    const auto before = onLadder();
    EXPECT_EQ(before.rank, 5);
    // Many points from a battlefield that isn't ranked must leave the score as it was.
    ann.Kept<standin::Deeds>().Count(standin::DeedKind::BattleScore, 0, 500, River);
    EXPECT_EQ(onLadder().score, before.score) << "only ranked battles lead up";
    // Four points are enough to pass the two who stood just ahead, from the fifth place to the
    // third.
    ann.Kept<standin::Deeds>().Count(standin::DeedKind::BattleScore, 0, 4, RankedIsles);
    EXPECT_EQ(onLadder().score, before.score + 4);
    EXPECT_EQ(onLadder().rank, 3);
}

TEST_F(LobbyOffersTest, WhoeverIsPassedInARankingStandsBehind)
{
    const auto names = [this] {
        std::vector<std::string> names;
        const auto ranking = Ask<LobbyRoleScoreIncreaseRanklistReq, LobbyRoleScoreIncreaseRanklistRep>({});
        // The key of the map and the rank within the entry have to agree, also after places have
        // changed.
        for (int32_t place = 1; place <= 7; place++) {
            names.push_back(ranking.roleRankListMap.at(place)->_roleName);
            EXPECT_EQ(ranking.roleRankListMap.at(place)->rank, place);
        }
        return names;
    };
    auto expected = names();
    EXPECT_EQ(expected[4], ann.name);
    ann.Kept<standin::Deeds>().Count(standin::DeedKind::BattleScore, 0, 200, 3);
    // Moves the fifth name to the front and the first four down by one: A B C D E F G becomes E A
    // B C D F G. The sixth and seventh keep their places.
    std::rotate(expected.begin(), expected.begin() + 4, expected.begin() + 5);
    EXPECT_EQ(names(), expected);
}

// Whoever took it earlier would lose what a better place brings.
TEST_F(LobbyOffersTest, TheLaddersRewardWaitsForTheEndOfItsSeason)
{
    constexpr int32_t Waits = 1, Ladder = 4;
    const auto state = [this] {
        return Ask<LobbyRoleScoreIncreaseRanklistReq, LobbyRoleScoreIncreaseRanklistRep>({}).state;
    };
    // Too early or a second time, the request still gets its regular reply, so the purse alone
    // tells whether it brought something.
    const auto claim = [this] {
        return Change<LobbyRoleActivityRankRewardReq, LobbyRoleActivityRankRewardRep>({.rankType = Ladder});
    };
    EXPECT_EQ(state(), Waits) << "the window may be open when the season ends";
    EXPECT_EQ(claim(), Purse::Goods());
    // Eleven days lie beyond the end of this season. The state stays the same, only the claim now
    // brings a reward.
    Clock::Take(Clock::DeviceTime() + 11 * standin::Day);
    EXPECT_EQ(state(), Waits);
    EXPECT_NE(claim(), Purse::Goods());
    EXPECT_EQ(claim(), Purse::Goods()) << "once";
    Clock::Release();
}

TEST_F(LobbyOffersTest, TheRankingOfPlayersKnowsWhoHasJoinedAnAlliance)
{
    // Asks anew each time and copies the entry, so the second look shows the alliance that was
    // joined in between.
    const auto fourth = [this] { return *Ask<LobbyRoleRanklistReq, LobbyRoleRanklistRep>({}).roleRankListMap.at(4); };
    EXPECT_EQ(fourth().gangName(), "--");
    standin::Alliance& own = *world.alliances.Of(ann.id);
    world.alliances.Join(fourth().roleId, own);
    EXPECT_EQ(fourth().gangName(), own.name);
}

TEST_F(LobbyOffersTest, APromotionTakesNoExperienceFromTheRanking)
{
    // The ranking shows all experience ever earned, not what is left towards the next rank.
    const auto experience = [this] { return Ask<LobbyRoleRanklistReq, LobbyRoleRanklistRep>({}).selfRankInfo.exp; };
    const int32_t earned = experience(), level = ann.rank.level;
    // Enough to rise in rank, which the next line makes sure of: without a promotion the test
    // would show nothing.
    Give(ann, {{GT_EXP, 900}});
    EXPECT_GT(ann.rank.level, level);
    EXPECT_EQ(experience(), earned + 900);
}

TEST_F(LobbyOffersTest, HeadquartersWritesOnceOfANewRankAndOfTheNewcomersReward)
{
    LogIn();
    // The order matters for the titles below: this poll comes before the promotion, so the
    // newcomer's mail stands ahead of the one about the rank.
    Poll();
    Give(ann, {{GT_EXP, 900}});
    Poll();
    // The second poll after the promotion must not write the same mail again.
    Poll();
    std::vector<std::string> titles;
    for (const auto& mail : Ask<LobbyMailListReq, LobbyMailListRes>({}).mailList)
        titles.push_back(mail->_title);
    ASSERT_EQ(titles.size(), 3u) << "and the welcome";
    EXPECT_EQ(titles[1], "##MAIL_NEWCOMER");
    EXPECT_NE(titles[2].find("##RANK_" + std::to_string(ann.rank.level)), std::string::npos) << titles[2];
}

TEST_F(LobbyOffersTest, ADateStandsStillWhenItIsLookedAtAgain)
{
    // Gathers dates from several windows. They have to be fixed moments: a date that is worked out
    // from the present would differ at the second look.
    const auto dates = [this] {
        const auto heads = Ask<LobbyRoleOfficerHeadListReq, LobbyRoleOfficerHeadListRep>({});
        const auto newcomers = Ask<LobbyNoobRoleRanklistReq, LobbyRoleRanklistRep>({});
        return std::vector{Ask<LobbyBattlePlotRecordReq, LobbyBattlePlotRecordRep>({}).time,
                           heads.specialHeadMap.at("head_11"),
                           heads.headFrameList.at(0)->time,
                           Ask<LobbyChatFrameListReq, LobbyChatFrameListRes>({}).chatFrameList.at(1)->time,
                           newcomers.roleRankListMap.at(1)->createTime,
                           newcomers.selfRankInfo.createTime};
    };
    const auto before = dates();
    // Nine seconds later, long enough to show even in dates that are cut to whole seconds.
    Clock::Take(Clock::DeviceTime() + 9000);
    EXPECT_EQ(dates(), before);
    Clock::Release();
}

TEST_F(LobbyOffersTest, ARaceCountsTheVictoriesOfTheProfile)
{
    // The race has ended already, so its list stands still, while the profile counts on.
    const auto race = Ask<ActivityRanklistReq, ActivityRoleRanklistRep>({});
    const auto profile = Ask<LobbyRoleInfoReq, LobbyRoleInfoRep>({.targetRoleId = ann.id});
    EXPECT_EQ(race.selfRankInfo.battlescore, profile.dataStatistics.winCount - 1)
        << "it was over before his last victory";
    // Places rise along the map, so victories have to fall or stay equal.
    EXPECT_TRUE(std::ranges::is_sorted(race.roleRankListMap, std::greater(),
                                       [](const auto& each) { return each.second->battlescore; }));
    for (const int32_t place : {1, 4, 60}) {
        const auto& row = *race.roleRankListMap.at(place);
        // The name goes along with the id, as the world knows most of these players only from the
        // lists.
        const auto other =
            Ask<LobbyRoleInfoReq, LobbyRoleInfoRep>({.targetRoleId = row.roleId, ._targetRoleName = row._roleName});
        EXPECT_EQ(row.battlescore, other.dataStatistics.winCount) << row._roleName;
    }
}

// The point leads to both: the reward of today, and those for several days of the month.
TEST_F(LobbyOffersTest, TheSignInIsPointedAtUntilAllItsRewardsAreTaken)
{
    constexpr int64_t InJune = 1781956800000; // the 20th of 2026
    // The moment is noon UTC, so it is the 20th in nearly any time zone in which the test may run.
    Clock::Take(InJune);
    const auto isPointedAt = [this] {
        return *Ask<LobbyRedSignReq, LobbyRedSignRes>({}).sign.Get(LobbyRedSignRes::DAILYSIGNNEW) != 0;
    };
    EXPECT_TRUE(isPointedAt());
    // Takes the reward of today. The point has to stay for the rewards of the month that wait
    // beside it.
    Ask<LobbyDailySignNewReq, LobbyDailySignNewRes>({.day = 20});
    EXPECT_TRUE(isPointedAt());
    // Takes what the days of the month have earned. Only after both requests may the point go out.
    Ask<LobbyDailySignNewTotalReq, LobbyDailySignNewRes>({});
    EXPECT_FALSE(isPointedAt());
    Clock::Release();
}

// The red point at the race is all that tells of it.
TEST_F(LobbyOffersTest, APrizeOfARaceIsPointedAtUntilItIsTaken)
{
    const int32_t race = Read<TActivityRanking>("tactivity_ranking")._data.front().id;
    // Counts instead of searching, so that a race that is pointed at twice fails as well.
    const auto isPointedAt = [&] { return std::ranges::count(Poll().activityPointIds, race) == 1; };
    EXPECT_TRUE(isPointedAt());
    EXPECT_EQ((Ask<GetActivityRankRewardtReq, GetActivityRankRewardtRep>({.activityId = race}).code), 0);
    EXPECT_FALSE(isPointedAt());
}

TEST_F(LobbyOffersTest, VictoriesBringTheStarsOfTheSeason)
{
    struct {
        int32_t more, rating, stars;
    } const steps[] = {{0, 1, 1}, {3, 1, 4}, {1, 2, 0}, {10, 4, 0}, {9, 4, 5}}; // she has won one battle
    // The victories add up from step to step: 1, 4, 5, 15 and 24 in all. Every five bring the next
    // rating with no stars, so 15 is rating 4 with 0. The 24 would make nine stars there, but they
    // stop at five.
    for (const auto& [more, rating, stars] : steps) {
        ann.Kept<standin::Deeds>().Count(standin::DeedKind::WinBattleTimes, 0, more);
        const auto own = Ask<LobbyCompetitionRoleRanklistReq, LobbyRoleRanklistRep>({.seasonNum = 3}).selfRankInfo;
        EXPECT_EQ(std::pair(own.starId, own.star), std::pair(rating, stars));
    }
}

TEST_F(LobbyOffersTest, VictoriesEarnFrames)
{
    const auto frames = [this] {
        return std::pair(Ask<LobbyRoleOfficerHeadListReq, LobbyRoleOfficerHeadListRep>({}).headFrameList.size(),
                         Ask<LobbyChatFrameListReq, LobbyChatFrameListRes>({}).chatFrameList.size());
    };
    // Forgets the deeds of the veteran, so the lists shrink to the frames that need no victories.
    ann.Kept<standin::Deeds>() = {};
    EXPECT_EQ(frames(), (std::pair<size_t, size_t>(2, 2)));
    ann.Kept<standin::Deeds>().Count(standin::DeedKind::WinBattleTimes, 0, 10);
    EXPECT_EQ(frames(), (std::pair<size_t, size_t>(4, 3)));
}

// Most of them never were. The profile tells of whoever stands in a list, and knows nobody else by his id.
TEST_F(LobbyOffersTest, WhatAListSaysOfAPlayerStandsInHisProfile)
{
    // Compares an entry of a list with the profile that opens from it. The name is passed
    // separately, as the lists call that field differently. Returns the name of the merit, which
    // the callers compare where a list tells it.
    const auto compare = [this](const auto& row, const std::string& name) {
        const auto profile =
            Ask<LobbyRoleInfoReq, LobbyRoleInfoRep>({.targetRoleId = row.roleId, ._targetRoleName = name});
        EXPECT_EQ(profile._roleName, name);
        EXPECT_EQ(profile._headId, row._head) << name;
        // Lists write "--" where there is no alliance, the profile leaves the name empty. Both
        // mean the same.
        EXPECT_EQ(profile._gangName.empty() ? "--" : profile._gangName, row._gangName) << name;
        EXPECT_EQ(row.level > 0 ? profile.level : 0, row.level) << name; // seasons don't tell it
        return profile.honorInfo._name;
    };
    // Takes some places from the top and one from far below, where an entry is less likely to have
    // been written by hand.
    const auto compareAll = [&](const auto& ranking) {
        for (const int32_t place : {1, 2, 5, 60}) {
            const auto& row = *ranking.roleRankListMap.at(place);
            const std::string merit = compare(row, row._roleName);
            // Only some lists have this field. The check is left out at compile time for the
            // others, so one lambda serves them all.
            if constexpr (requires { row.battlescoreLevel; }) {
                EXPECT_TRUE(row.level == 0 || merit == "##MERIT_" + std::to_string(row.battlescoreLevel)) << merit;
            }
        }
    };
    for (const int32_t season : {1, 2}) {
        const auto ranking = Ask<LobbyCompetitionRoleRanklistReq, LobbyRoleRanklistRep>({.seasonNum = season});
        compareAll(ranking);
        // The places that a role had in past seasons, by season. They have to agree with the lists
        // of those seasons.
        const auto past = [this](int64_t role) {
            return Ask<LobbyCompetitionRoleRanklistHistoryReq, LobbyCompetitionRoleRanklistHistoryRep>({.roleId = role})
                .rankMap;
        };
        EXPECT_EQ(past(ranking.roleRankListMap.at(2)->roleId).at(season)->rank, 2);
        EXPECT_TRUE(past(ann.id).contains(season));
        // An id that stands in no list. It must not be given the history of whoever asks.
        constexpr int64_t Nobody = 99;
        EXPECT_TRUE(past(Nobody).empty()) << "also when a veteran asks";
    }
    compareAll(Ask<ActivityRanklistReq, ActivityRoleRanklistRep>({}));
    compareAll(Ask<LobbyRoleScoreIncreaseRanklistReq, LobbyRoleScoreIncreaseRanklistRep>({}));
    compareAll(Ask<LobbyNoobRoleRanklistReq, LobbyRoleRanklistRep>({}));
    compareAll(Ask<LobbyRoleRanklistReq, LobbyRoleRanklistRep>({}));
    // The lists of the best have entries of another type, so they are joined and compared here
    // instead of in compareAll.
    auto best = Ask<LobbySeasonAchievementRankReq, LobbySeasonAchievementRankRep>({}).rankList;
    std::ranges::copy(Ask<LobbySeasonAchievementKingReq, LobbySeasonAchievementKingRep>({}).seasonAchievementKings,
                      std::back_inserter(best));
    for (const auto& row : best)
        EXPECT_EQ(compare(*row, row->_name), "##MERIT_" + std::to_string(row->battleScore));
}

TEST_F(LobbyOffersTest, AFriendInTheAllianceIsThereInBothLists)
{
    Ask<LobbyAddFriendByPushReq, LobbyRequestRes>({._targetRoleName = "Ann Morgan"});
    Ask<LobbyAddFriendByPushReq, LobbyRequestRes>({._targetRoleName = "Bo"});
    const auto friends = Ask<LobbyFriendListReq, LobbyFriendListRes>({}).friendsList;
    // Both requests are accepted at once. Without the two friends the loop below would compare
    // nothing.
    ASSERT_EQ(friends.size(), 2u);
    for (const auto& each : friends) {
        // Brings the friend into the alliance, so that the same player stands in both lists and
        // can be compared.
        world.alliances.Join(each->roleId, *world.alliances.Of(ann.id));
        const auto members = Ask<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({}).memberList;
        const auto same = std::ranges::find(members, each->roleId, [](const auto& member) { return member->id; });
        ASSERT_NE(same, members.end());
        EXPECT_EQ((*same)->isOnline, each->online) << each->name();
    }
}

TEST_F(LobbyOffersTest, FriendsWhoAreThereStandFirst)
{
    Ask<LobbyAddFriendByPushReq, LobbyRequestRes>({._targetRoleName = "Bo"});
    // The first friend is remembered while he is the only one, before somebody who is there is
    // added.
    const int64_t away = Ask<LobbyFriendListReq, LobbyFriendListRes>({}).friendsList.front()->roleId;
    constexpr int64_t Cleo = 77;
    // A recent poll is what makes a role count as there.
    world.Make(Cleo).Kept<standin::Presence>().lastPoll = standin::Now();
    // Added at the end, so it can only come first in the answer if the friends who are there are
    // moved up.
    ann.Kept<standin::Acquaintances>().friends.push_back(Cleo);
    const auto friends = Ask<LobbyFriendListReq, LobbyFriendListRes>({}).friendsList;
    EXPECT_EQ(std::pair(friends[0]->roleId, friends[1]->roleId), std::pair(Cleo, away));
}

TEST_F(LobbyOffersTest, WhoeverIsRankedWithoutAnAllianceCanBeInvited)
{
    // Both rankings answer with the same type, so one loop serves for the two.
    for (const auto& ranking : {Ask<LobbyRoleRanklistReq, LobbyRoleRanklistRep>({}),
                                Ask<LobbyNoobRoleRanklistReq, LobbyRoleRanklistRep>({})}) {
        const auto& row = *ranking.roleRankListMap.at(6);
        ASSERT_EQ(row._gangName, "--");
        // The invited player joins at once, so he has to be among the members right after, with
        // the name and level that the ranking shows.
        EXPECT_EQ((Ask<LobbyGangInviteReq, LobbyRequestRes>({.targetRoleId = row.roleId}).ret), 0) << row._roleName;
        const auto members = Ask<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({}).memberList;
        const auto invited = std::ranges::find(members, row.roleId, [](const auto& member) { return member->id; });
        ASSERT_NE(invited, members.end());
        EXPECT_EQ((*invited)->_name, row._roleName);
        EXPECT_EQ((*invited)->level, row.level);
        // The entry at the fourth place is looked up by name in the search of the chat, which has
        // to find the same id.
        const auto& other = *ranking.roleRankListMap.at(4);
        EXPECT_TRUE((Ask<LobbySendBirdSearchRoleReq, LobbySendBirdSearchRoleRep>({._keyName = other._roleName})
                         .singleRole.contains(other.roleId)))
            << "nor to a group of the chat";
    }
}

TEST_F(LobbyOffersTest, NobodyLeavesAnotherAllianceForAnInvitation)
{
    const auto ranking = Ask<LobbyRoleRanklistReq, LobbyRoleRanklistRep>({});
    const auto& row = *ranking.roleRankListMap.at(1);
    // The test needs somebody who has an alliance, and stops here if the content changes that.
    ASSERT_NE(row._gangName, "--");
    EXPECT_EQ((Ask<LobbyGangInviteReq, LobbyRequestRes>({.targetRoleId = row.roleId}).ret), standin::HasAlliance);
}

TEST_F(LobbyOffersTest, AFullAllianceTakesNobodyInAndSaysSo)
{
    standin::Alliance& own = *world.alliances.Of(ann.id);
    // Each call makes a new role, so the invitations differ although the name is the same.
    const auto invite = [this](const char* name) {
        return Ask<LobbyGangInviteReq, LobbyRequestRes>({.targetRoleId = world.MakeAbsent(name).id}).ret;
    };
    const int64_t applicant = world.MakeAbsent("Late").id;
    // Written into the record directly: he has applied before the alliance is full.
    standin::AllianceRecord::Of(world, own).applicants = {applicant};
    const auto accept = [&] {
        return Ask<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>({.isAccept = true, .targetId = applicant}).retCode;
    };
    // Begins at 1 because the chief is a member already. With a limit of 50, 49 invitations
    // succeed and the next one is refused.
    for (int32_t members = 1; members < standin::AllianceRecord::MostMembers; members++)
        EXPECT_EQ(invite("Early"), 0);
    EXPECT_EQ(invite("Too late"), standin::AllianceIsFull);
    EXPECT_EQ(accept(), standin::AllianceIsFull);
    // The members are ordered by id, so the last one is somebody who was invited and not the
    // chief, whose id is 1.
    world.alliances.Leave(own.members.rbegin()->first);
    // The refusal above mustn't have used up the application: it is accepted as soon as there is
    // room.
    EXPECT_EQ(accept(), 0);
    EXPECT_TRUE(own.members.contains(applicant)) << "he has waited";
}

TEST_F(LobbyOffersTest, AChiefIsToldThatAMemberHasLeftAndNotThatHisDutyForbidsIt)
{
    standin::Alliance& own = *world.alliances.Of(ann.id);
    const int64_t bo = world.MakeAbsent("Bob").id;
    // Both lambdas return the code alone, so the same request can be compared before and after the
    // member is gone.
    const auto giveDuty = [&] {
        return Ask<LobbyChangeMemberDutyReq, LobbyChangeMemberDutyRep>(
                   {.targetId = bo, .duty = {GangDuty::DeputyChief}})
            .retCode;
    };
    const auto expel = [&] { return Ask<LobbyKickGangMemberReq, LobbyKickGangMemberRep>({.targetId = bo}).retCode; };
    world.alliances.Join(bo, own);
    EXPECT_EQ(giveDuty(), 0);
    EXPECT_EQ(expel(), 0);
    EXPECT_EQ(giveDuty(), standin::PlayerHasLeft);
    EXPECT_EQ(expel(), standin::PlayerHasLeft);
    // As a plain member she may not expel anyone. That is said even though the player has left
    // already, so the right is checked before the target.
    own.members[ann.id] = GangDuty::Member;
    EXPECT_EQ(expel(), standin::NotAllowed);
}

TEST_F(LobbyOffersTest, AnApplicationIsNewsForTheChiefAndItsRefusalForWhoeverHasApplied)
{
    standin::Alliance& own = *world.alliances.Of(ann.id);
    standin::AllianceRecord::Of(world, own).rule = standin::AllianceRecord::WaitsForApproval;
    standin::Role &bo = world.MakeAbsent("Bob"), &eve = world.MakeAbsent("Eve");
    const auto apply = [&](const standin::Role& role) { standin::AllianceRecord::Apply(world, own, role.id); };
    const auto refuse = [this](const standin::Role& role) {
        Ask<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>({.isAccept = false, .targetId = role.id});
    };
    // The senders of the messages of one kind, in the order of the inbox. Comparing whole lists
    // shows order, duplicates and leftovers at once.
    const auto newsOf = [](standin::Role& role, standin::Inbox::Kind kind) {
        std::vector<int64_t> from;
        for (const auto& each : role.Kept<standin::Inbox>().messages)
            if (each->type == kind) from.push_back(each->id);
        return from;
    };
    const auto applications = [&] { return newsOf(ann, standin::Inbox::Application); };
    const auto refusals = [&](standin::Role& role) { return newsOf(role, standin::Inbox::ApplicationRefused).size(); };
    const int32_t before = Poll().newPushNum;
    // The second application of the same player must not be counted again: three calls bring two
    // pieces of news.
    for (const standin::Role* role : {&bo, &eve, &bo})
        apply(*role);
    EXPECT_EQ(Poll().newPushNum, before + 2);
    EXPECT_EQ(applications(), (std::vector{bo.id, eve.id}));
    // An answer takes the application out of the chief's inbox and puts a refusal into that of the
    // applicant.
    refuse(bo);
    EXPECT_EQ(applications(), std::vector{eve.id});
    EXPECT_EQ(refusals(bo), 1u);
    apply(bo);
    Poll();
    // Whoever applies again after a refusal stands at the end, behind those who have waited.
    EXPECT_EQ(applications(), (std::vector{eve.id, bo.id}));

    // Empties his inbox, so the refusal from before isn't mistaken for a new one.
    bo.Kept<standin::Inbox>() = {};
    // He joins elsewhere while his application is still open, so the end of the first alliance no
    // longer concerns him.
    world.alliances.Join(bo.id, *world.alliances.Find("Iron Legion"));
    Ask<LobbyQuitGangReq, LobbyQuitGangRep>({}); // she was alone in it
    EXPECT_TRUE(applications().empty());
    EXPECT_EQ(refusals(eve), 1u) << "nobody is left who could answer";
    EXPECT_EQ(refusals(bo), 0u) << "he has found another one";
}

TEST_F(LobbyOffersTest, SomebodyAppliesOnceAnAllianceAsksForApproval)
{
    using standin::AllianceRecord;
    world.alliances.Leave(ann.id);
    // A new alliance that takes people in at once, so that no application is open when the rule
    // changes.
    AllianceRecord::Found(world, ann, "Otters", "", AllianceRecord::JoinsAtOnce, 1);
    // Sets the rule and then reads the open applications, so each call shows what the change of
    // the rule itself brings about.
    const auto applicants = [this](int32_t rule) {
        Ask<LobbyGangSetApplyStrategy, LobbyRequestRes>({.strategy = rule, .strategyLevel = 1});
        return Ask<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>({}).memberApplys;
    };
    EXPECT_TRUE(applicants(AllianceRecord::JoinsAtOnce).empty());
    // Changing to approval brings one applicant by itself. Setting the same rule again after his
    // refusal must not bring another.
    const auto first = applicants(AllianceRecord::WaitsForApproval);
    ASSERT_EQ(first.size(), 1u);
    Ask<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>({.isAccept = false, .targetId = first[0]->id});
    EXPECT_TRUE(applicants(AllianceRecord::WaitsForApproval).empty()) << "he has his answer";

    const int64_t bo = world.MakeAbsent("Bob").id;
    AllianceRecord::Apply(world, *world.alliances.Of(ann.id), bo);
    EXPECT_EQ(applicants(AllianceRecord::WaitsForApproval).size(), 1u);
    // Going back to joining at once settles what is open: the list is empty, and the applicant is
    // a member.
    EXPECT_TRUE(applicants(AllianceRecord::JoinsAtOnce).empty());
    EXPECT_EQ(world.alliances.Of(bo), world.alliances.Of(ann.id)) << "others come in at once";
}

TEST_F(LobbyOffersTest, WhoeverHasFoundAnAllianceWaitsForNoOther)
{
    const auto applicants = [this] { return Ask<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>({}).memberApplys; };
    standin::Alliance &own = *world.alliances.Of(ann.id), &legion = *world.alliances.Find("Iron Legion");
    standin::AllianceRecord::Of(world, own).rule = standin::AllianceRecord::WaitsForApproval;
    const int64_t bo = world.MakeAbsent("Bob").id;
    standin::AllianceRecord::Apply(world, own, bo);
    ASSERT_EQ(applicants().size(), 1u);
    // This alliance takes him at once, which has to withdraw the application that still waits at
    // the first one.
    standin::AllianceRecord::Apply(world, legion, bo);
    ASSERT_EQ(world.alliances.Of(bo), &legion);
    EXPECT_TRUE(applicants().empty());
    EXPECT_EQ((Ask<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>({.isAccept = true, .targetId = bo}).retCode),
              standin::HasAlliance)
        << "an open window still shows him";
}

TEST_F(LobbyOffersTest, NobodyIsTakenIntoAnAllianceThatHasEnded)
{
    world.alliances.Leave(ann.id);
    // A copy, because the members leave in the loop below, and the loop must not run over a list
    // that changes under it. Its id is needed after the alliance has gone, too.
    const standin::Alliance legion = *world.alliances.Find("Iron Legion");
    LogIn(); // it invites her
    for (const auto& [member, duty] : legion.members)
        world.alliances.Leave(member);
    EXPECT_EQ((Ask<LobbyHandleGangInviteReq, LobbyRequestRes>({.id = legion.id, .agree = true}).ret),
              standin::NoSuchAlliance);
    EXPECT_EQ((Ask<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>({.gangId = legion.id}).retCode),
              standin::NoSuchAlliance);
}

TEST_F(LobbyOffersTest, OnlyNewsPopUp)
{
    // Polls first for how many are new and asks for that many, as a client does. What has been
    // shown once is not new at the next call.
    const auto news = [this] {
        std::vector<std::string> texts;
        for (const auto& message :
             Ask<LobbyNewPushInfoReq, LobbyNewPushInfoRep>({.count = Poll().newPushNum}).lobbyPushInfoList)
            texts.push_back(message->content());
        return texts;
    };
    // There are older messages from the start, so the single one below shows that they don't pop
    // up again.
    EXPECT_FALSE(ann.Kept<standin::Inbox>().messages.empty());
    LogIn();
    EXPECT_EQ(news().size(), 1u) << "a challenge";
    // Both come from the same sender and are of the same kind, so the second replaces the first
    // instead of standing beside it.
    for (const char* raid : {"A raid", "Another raid"})
        ann.Kept<standin::Inbox>().Put(standin::Inbox::Tell(1, standin::Inbox::ArmyUnderAttack, raid));
    EXPECT_EQ(news(), std::vector<std::string>{"Another raid"}) << "in the place of the first";
    EXPECT_TRUE(news().empty());

    // Takes the list of switches from the answer, turns a single kind off and sends the whole list
    // back.
    auto switches = Ask<LobbyPushSettingsReq, LobbyPushSettingsRep>({}).innerSettingsList;
    for (const auto& each : switches)
        each->state = each->type != standin::Inbox::ArmyUnderAttack;
    Tell<LobbyPushSettingChangeReq>({.innerChangeList = switches});
    // Each message has the number of its kind as its text, so the text that pops up tells which of
    // the two has passed.
    for (const auto kind : {standin::Inbox::ArmyUnderAttack, standin::Inbox::BuildUnderAttack})
        ann.Kept<standin::Inbox>().Put(standin::Inbox::Tell(2, kind, std::to_string(kind)));
    EXPECT_EQ(news(), std::vector<std::string>{"27"}) << "those of troops are switched off";

    for (const char* told : {"first", "second"})
        ann.Kept<standin::Inbox>().Put(standin::Inbox::Tell(*told, standin::Inbox::FriendRequest, told));
    EXPECT_EQ(news(), (std::vector<std::string>{"second", "first"})) << "the client shows the last one first";
}

TEST_F(LobbyOffersTest, ACallRemindsUntilItIsAnswered)
{
    constexpr int32_t War = 7;
    standin::Inbox& inbox = ann.Kept<standin::Inbox>();
    auto call = standin::Inbox::Tell(1, standin::Inbox::JoinChallengedBattle, "Come");
    // Ties the call to its battle. TakeCall finds it by this number.
    call->_paramObj = standin::Inbox::ParamsOf(War);
    call->isNew = false; // she has read it
    inbox.Put(call);
    // The total counts a call that is read but not answered, unlike the number of what is new.
    EXPECT_EQ(Poll().totalPushNum, 1);
    inbox.TakeCall(War);
    EXPECT_EQ(Poll().totalPushNum, 0);
}

TEST_F(LobbyOffersTest, AnAllianceTakesTheRanksThatItSays)
{
    standin::Alliance& legion = *world.alliances.Find("Iron Legion");
    world.alliances.Leave(ann.id);
    // Sets the lowest level that the alliance takes and applies at once, so both sides of the
    // limit can be tried.
    const auto apply = [&](int32_t lowest) {
        standin::AllianceRecord::Of(world, legion).lowestLevel = lowest;
        return Ask<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>({.gangId = legion.id}).retCode;
    };
    EXPECT_EQ(apply(ann.rank.level + 1), standin::RankTooLow);
    // A rank equal to the limit is enough.
    EXPECT_EQ(apply(ann.rank.level), 0);
    EXPECT_TRUE(legion.members.contains(ann.id));
}

TEST_F(LobbyOffersTest, TheFirstAllianceIsRewardedAlsoWhenItDecidesLater)
{
    world.alliances.Leave(ann.id);
    // The first login happens without an alliance and must not use up the reward.
    LogIn();
    world.alliances.Join(ann.id, *world.alliances.Find("Iron Legion"));
    // Now with an alliance. The login and the poll together may write the mail only once.
    LogIn();
    Poll();
    const auto mails = Ask<LobbyMailListReq, LobbyMailListRes>({}).mailList;
    EXPECT_EQ(std::ranges::count(mails, "##MAIL_FIRST_ALLIANCE", [](const auto& mail) { return mail->title(); }), 1);
}

TEST_F(LobbyOffersTest, EachOfTheFirstSevenDaysBringsItsReward)
{
    constexpr int32_t Day = 24 * 3600, CanTake = 1;
    const auto rewards = Read<TActivitySevendaysLogin>("tactivity_sevendays_login");
    // Holds the clock, so that each turn of the loop is just one day after the last.
    Clock::Take(Clock::DeviceTime());
    for (const ActivitySevendaysLogin& row : rewards._data) {
        // Logs in twice on the same day. The second login must not open another day, which the
        // count of one below shows.
        LogIn();
        const auto days = LogIn().sevenLoginMap;
        EXPECT_EQ(std::ranges::count(days, CanTake, [](const auto& day) { return day.second; }), 1) << row.id;
        EXPECT_EQ((Change<LobbySevenLoginGetRewardReq, LobbySevenLoginGetRewarRes>({.day = row.id})),
                  (Purse::Goods{{row.rewardsId, row.rewardsNum}}));
        // Pass counts in seconds, so Day is 24 * 3600 here and not standin::Day.
        Clock::Pass(Day);
    }
    Clock::Release();
}

TEST_F(LobbyOffersTest, HeadquartersThankWithOneGiftAtATime)
{
    constexpr int32_t Thanks = 2;
    const auto count = [&] {
        return std::ranges::count(Ask<LobbyConditionGiftReq, LobbyConditionGiftRes>({}).giftList, Thanks,
                                  [](const auto& offer) { return offer->id; });
    };
    // Two different purchases, each with a message of its own, lead to the same gift. It may be on
    // the list only once.
    Ask<LobbyConditionGiftBuyReq, LobbyConditionGiftBuyRes>({.id = 1});
    Ask<LogicConditionGiftBuyReq, LogicConditionGiftBuyRes>({.id = 3});
    EXPECT_EQ(count(), 1) << "the client takes both out of its list at once";
    // After the gift is taken it has to be gone for good, and not come back for the second
    // purchase.
    Ask<LobbyConditionGiftBuyReq, LobbyConditionGiftBuyRes>({.id = Thanks});
    EXPECT_EQ(count(), 0);
}

TEST_F(LobbyOffersTest, AnOfficerWhomThePlayerHasComesAsFiles)
{
    constexpr int32_t GreatNames = 1120, TenDraws = 2, FilesOfAnother = 18212;
    const auto draws = [&] {
        return Ask<LobbyOpenDrawOfficerReq, LobbyOpenDrawOfficerRep>({.activityId = GreatNames}).curDrawCount;
    };
    const ActivityDrawOfficerFrequencyReward reward =
        *Read<TActivityDrawOfficerFrequencyReward>("tactivity_draw_officer_frequency_reward")
             .Get({.groupId = 1, .level = TenDraws});
    // The letters pay for the draws. The other piece is the officer himself, so the reward for ten
    // draws comes when he already serves.
    Give(ann, {{18001, 20}, {reward.rewardId, 1}});
    // Draws until the counter reaches what the reward asks for.
    while (draws() < reward.frequency)
        Ask<LobbyDoDrawOfficerReq, LobbyDoDrawOfficerRep>({.activityId = GreatNames, .drawType = 2});
    const auto claim = [this] {
        return Ask<LobbyDrawOfficerReceiveReq, LobbyDrawOfficerReceiveRep>({.activityId = GreatNames}).drawRewardList;
    };
    claim(); // for five
    std::vector<qvio::Shared<DrawRewardBean>> told;
    // The purse and the answer differ on purpose: the purse gets files, while the answer names the
    // officer and marks him as exchanged.
    const Purse::Goods got = Change([&] { told = claim(); });
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(got, (Purse::Goods{{FilesOfAnother, 10}})) << "his own unlock nobody any more";
    EXPECT_EQ(told[0]->goodsId, reward.rewardId);
    EXPECT_TRUE(told[0]->isExchange) << "the player hears why";
}

TEST_F(LobbyOffersTest, WhoeverPaysForAnOfficerWhoHasComeMeanwhileGetsHisFiles)
{
    const auto items = Read<TPayPrototype>("tpay_prototype");
    // The officer is looked up by the name of the ware and not by its number, and the item that he
    // comes as is worked out from the product.
    const auto sold = std::ranges::find(items._data, std::string("officer_999"), &PayPrototype::_waresId);
    ASSERT_NE(sold, items._data.end());
    const int32_t officer = standin::Officers::ItemOf(sold->productId);
    // Delivers the same paid item each time. The first time brings the officer, the second has to
    // bring a single kind of goods in his place.
    const auto deliver = [&] { return Change([&] { Deliver(world, ann, *sold); }); };
    EXPECT_EQ(deliver(), (Purse::Goods{{officer, 1}}));
    const Purse::Goods files = deliver();
    EXPECT_EQ(files.size(), 1u);
    EXPECT_FALSE(files.contains(officer)) << "a second one would do nothing";
}

TEST_F(LobbyOffersTest, FilesAreOfOfficersWhomNobodyBeginsWith)
{
    std::map<int32_t, int32_t> officers; // by their files
    // Turns the table round, so that the officer can be found from his files.
    for (const OfficerStarLv& star : Read<TOfficerStarLv>("tofficer_star_lv")._data)
        officers[star.goodsId] = star.officerId;
    // The first number of a reward is the files. The at() throws when they belong to no officer,
    // which fails the test as well.
    for (const OfficerReturn& row : Read<TOfficerReturn>("tofficer_return")._data)
        EXPECT_FALSE(standin::Officers::Owns(ann, officers.at(config::ReadInts(row.reward(), '|').at(0)))) << row.id;
}

// Also when all officers serve the player.
TEST_F(LobbyOffersTest, FilesTakenApartCallOfficers)
{
    constexpr int32_t Letter = 18001;
    for (const OfficerStarLv& star : Read<TOfficerStarLv>("tofficer_star_lv")._data) {
        // Gives just as many files as one portion takes, so each row is tested with its own
        // number.
        Give(ann, {{star.goodsId, star.num}});
        const auto change =
            Change<LobbyDismantleGoodsReq, LobbyDismantleGoodsRep>({.orginalGoodsId = star.goodsId, .portionNum = 1});
        EXPECT_TRUE(change.contains(Letter)) << star.officerId;
    }
}

TEST_F(LobbyOffersTest, TheLastPrizeForDrawsIsEarnedAgain)
{
    constexpr int32_t GreatNames = 1120;
    Give(ann, {{18001, 60}});
    const auto draw = [this](int32_t times) {
        // One draw of this type counts as five, so 30 takes six requests.
        for (int32_t i = 0; i < times; i += 5)
            Ask<LobbyDoDrawOfficerReq, LobbyDoDrawOfficerRep>({.activityId = GreatNames, .drawType = 2});
    };
    const auto claim = [this] {
        return Ask<LobbyDrawOfficerReceiveReq, LobbyDrawOfficerReceiveRep>({.activityId = GreatNames}).curDrawCount;
    };
    draw(30);
    EXPECT_EQ(claim(), 30);
    // The counter stays while a reward of this round is still open. The third claim takes the last
    // one, and that sets it back to 0.
    EXPECT_EQ(claim(), 30);
    EXPECT_EQ(claim(), 0) << "the page doesn't offer it any more";
    draw(30);
    // In the second round the first claim already sets the counter back, so only the last prize
    // was there to be earned again.
    EXPECT_EQ(claim(), 0);
}

TEST_F(LobbyOffersTest, AMatchBeginsAtItsHourForWhoeverIsStillRegistered)
{
    const auto poll = [this] { return Poll().isRefreshRoleActiveBattles; };
    // Type 1 registers for the match and type 2 withdraws. Both answer with the list of matches
    // that the player is registered for.
    const auto send = [this](int32_t type) {
        return Ask<LobbyFreeFightRegisterReq, LobbyFreeFightRegisterRes>({.registerType = type, .registerId = 1})
            .battleList;
    };
    // The result is dropped: it takes whatever is pending from the start, so the polls below tell
    // of this match alone.
    poll();
    EXPECT_EQ(send(1), std::vector{1});
    EXPECT_EQ(send(2), std::vector<int32_t>{});
    // Registered again after withdrawing, so the match has to begin for her.
    EXPECT_EQ(send(1), std::vector{1});
    const auto begins = UtilityTools::ReadDate(Read<TLeagueMatchTime>("tleague_match_time").Get(1)->startBattleTime());
    // Take counts in milliseconds and Pass in seconds: this is one second before the beginning,
    // and two seconds later it is one second past it.
    Clock::Take(*begins - 1000);
    EXPECT_FALSE(poll()) << "it was to begin later";
    Clock::Pass(2);
    EXPECT_TRUE(poll());
    EXPECT_EQ(ann.Kept<standin::Inbox>().messages.back()->type, standin::Inbox::CanEnterBattle)
        << "and is told, also in another battle";
    Clock::Release();
}

TEST_F(LobbyOffersTest, AMatchWaitsUntilTheRewardOfTheLastOneIsTaken)
{
    constexpr int32_t Rally = 5;
    auto& battles = ann.Kept<standin::RoleBattles>();
    // A battle that has ended on the same battlefield as the match. It stands there until its
    // reward is taken.
    battles.End({.id = 1, .battlefield = Rally});
    Ask<LobbyFreeFightRegisterReq, LobbyFreeFightRegisterRes>({.registerType = 1, .registerId = 1});
    Clock::Take(Clock::DeviceTime());
    // An hour later the match is due, yet the poll must not put it in the place of the ended
    // battle.
    Clock::Pass(3600);
    Poll();
    EXPECT_TRUE(battles.Has(Rally, LobbyBattlecopyBean::Ended)) << "only its button leads there";
    // Stands for taking the reward, which clears the battlefield. The next poll then has to begin
    // the match that has waited.
    battles.all.erase(Rally);
    Poll();
    EXPECT_TRUE(battles.Has(Rally, LobbyBattlecopyBean::Playing));
    Clock::Release();
}
