/*
 * Registers the lobby's answers about the purse on a world. Money and goods lie in one purse under
 * their ids, so a sale takes some of one id and adds GT_MONEY. The list and the sale share one
 * goods table, read at registration.
 */
#include "config/tables/goods.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/ls/market.h"
#include "standin/Feature.h"
#include "standin/Refusals.h"

// What the lobby shows of a role's purse, and sells from it.

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int32_t FirstItem = 2001; // smaller ids are kinds of money

static const Feature bag([](World& world) {
    world.On<UpdateGemReq>([](const auto&, Role& role, Peer&) { role.purse.onChange(); });
    const auto goods = std::make_shared<const TGoods>(world.content.ReadTable<TGoods>("tgoods"));
    world.On<LobbyBagListReq>([goods](const auto&, Role& role, Peer& client) {
        LobbyBagListRep::Data reply;
        for (const auto& [id, number] : role.purse.All()) {
            const Goods* row = goods->Get(id);
            // An id without a row in the table is still listed, as it can't be told to be an
            // officer.
            const bool isOfficer = row && row->goodsType == GT_OFFICER;
            if (id >= FirstItem && !isOfficer)
                reply.itemList.push_back(Share(OfficerBagBean{.itemId = id, .itemNum = number}));
        }
        client.Send<LobbyBagListRep>(reply);
    });
    world.On<LobbySoldGoodsReq>([goods](const auto& request, Role& role, Peer& client) {
        const Goods* row = goods->Get(request.goodId);
        // Pay stands last, so that nothing is taken for goods without a price or for a count of
        // zero or less.
        if (!row || row->price <= 0 || request.goodNum <= 0 || !role.purse.Pay({{request.goodId, request.goodNum}}))
            return client.Send<LobbyRequestRes>({.reqType = LobbySoldGoodsReq::PROTOCOL_TYPE, .ret = NotForSale});
        // A price of 50 and a count of 3 earn 150.
        const int32_t earned = row->price * request.goodNum;
        role.purse.Add({{GT_MONEY, earned}});
        client.Send<LobbySoldGoodsRep>({.money = earned});
    });
});

}
