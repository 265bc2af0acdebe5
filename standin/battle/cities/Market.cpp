/*
 * Keeps an offer of wares for a player and answers the requests to see it, to buy from it and to
 * change it early. No timer runs: the offer is renewed when the player looks at it after its end,
 * and a paid refresh works by setting that end to zero and looking again. The wares are shared
 * objects, so a purchase marks the same ware that later replies show. Before the first look there
 * are no wares, and a purchase is refused as sold out.
 */
#include "protocol/messages/ls/market.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// The market of a battlefield: four wares, and four others some minutes later. The first come back after a while.

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int64_t Lasts = 300'000; // milliseconds
constexpr int32_t Token = 2002, TokenPrice = 2, TokensInDiamonds = 20;

struct MarketOffer {
    int64_t end = 0;
    // Counts the changes so far; it picks the rows and numbers the wares of the next offer.
    int32_t number = 0;
    std::vector<qvio::Shared<TradingMarketWare>> wares;

    void Change()
    {
        // Each battle begins with 20000 of its money: what stays after it has to be dear. A blueprint spares one gold.
        constexpr int32_t goods[][4] = {
            {2001, 1, GT_MONEY, 6000},   {2003, 1, GT_DIAMOND, 30},   {2004, 1, GT_DIAMOND, 60},
            {2002, 2, GT_MONEY, 1500},   {2005, 3, GT_DIAMOND, 45},   {2001, 3, GT_MONEY, 16000},
            {2003, 2, GT_MONEY, 30000},  {2002, 1, GT_DIAMOND, 5},    {8086, 1, GT_MONEY, 5000},
            {2301, 200, GT_MONEY, 2000}, {2004, 1, GT_MONEY, 25000},  {18001, 1, GT_DIAMOND, 60},
            {8017, 2, GT_MONEY, 1500},   {2302, 200, GT_MONEY, 2500}, {8087, 1, GT_DIAMOND, 50},
            {2003, 1, GT_MONEY, 15000},  {2303, 200, GT_MONEY, 2500}, {2202, 1, GT_MONEY, 18000},
            {8086, 1, GT_DIAMOND, 18},   {2005, 1, GT_MONEY, 9000}};
        constexpr int32_t Shown = 4;
        end = Now() + Lasts;
        wares.clear();
        for (int32_t i = 0; i < Shown; i++) {
            // Four rows in turn from twenty: number 0 shows rows 0 to 3, number 4 rows 16 to 19,
            // and number 5 begins again at row 0, as 20 % 20 is 0.
            const auto& [id, count, cost, price] = goods[(number * Shown + i) % std::size(goods)];
            // A purchase that was on its way when the offer changed is for none of the new ones.
            wares.push_back(Share(TradingMarketWare{.instanceId = number * Shown + i + 1,
                                                    .goodsId = id,
                                                    .goodsNumber = count,
                                                    .costId = cost,
                                                    .costNumber = price,
                                                    .mark = i == 1}));
        }
        number++;
    }
};

static const BattleFeature market([](BattleServer& server) {
    static const auto tell = [](const MapObjId& id, Player& player, Peer& client) {
        MarketOffer& offer = player.Kept<MarketOffer>();
        // A new offer has its end at 0, so the first look fills it. What is sent below as
        // nextRefreshTime is the time left, not a point in time.
        if (Now() >= offer.end) offer.Change();
        client.Send<TradingMarketInfoRes>({.id = id,
                                           .nextRefreshTime = offer.end - Now(),
                                           .wares = offer.wares,
                                           .goodsId = Token,
                                           .costNum = TokenPrice,
                                           .maxNum = std::min(TokenPrice, player.role.purse.Count(Token))});
    };
    server.On<TradingMarketInfoReq>(
        [](const auto& request, Player& player, Peer& client) { tell(request.id, player, client); });
    server.On<TradingMarketBuyReq>([](const auto& request, Player& player, Peer& client) {
        auto& wares = player.Kept<MarketOffer>().wares;
        const auto ware = std::ranges::find(wares, request.wareId, [](const auto& each) { return each->instanceId; });
        // The test for the end comes first, and Pay runs only if the ware is there: otherwise the
        // iterator would be dereferenced past the last ware.
        const bool isThere = ware != wares.end() && !(*ware)->wasBought;
        const int32_t refusal = isThere ? Pay(player, {{(*ware)->costId, (*ware)->costNumber}}) : int32_t{SoldOut};
        if (refusal == 0) {
            (*ware)->wasBought = true;
            Give(player, {{(*ware)->goodsId, (*ware)->goodsNumber}});
        }
        client.Send<TradingMarketBuyRes>({.retCode = refusal, .id = request.id, .wareId = request.wareId});
    });
    server.On<TradingMarketRefreshDiamondReq>([](const auto& request, Player&, Peer& client) {
        client.Send<TradingMarketRefreshDiamondRes>({.id = request.id, .diamond = TokensInDiamonds});
    });
    server.On<TradingMarketRefreshReq>([](const auto& request, Player& player, Peer& client) {
        // Gems take the place of tokens that are missing.
        const int32_t tokens = std::min(TokenPrice, player.role.purse.Count(Token));
        // With no token this is 2 * 20 / 2 = 20 gems, with one token 10, with two none.
        const int32_t gems = (TokenPrice - tokens) * TokensInDiamonds / TokenPrice;
        if (const int32_t refusal = Pay(player, {{Token, tokens}, {GT_DIAMOND, gems}}))
            return Refuse<TradingMarketRefreshReq>(client, refusal);
        // After the payment, so that a refusal leaves the offer as it was. An end in the past
        // makes tell change it.
        player.Kept<MarketOffer>().end = 0;
        tell(request.id, player, client);
    });
});

}
