#pragma once

#include "config/tables/shop.h"
#include "protocol/messages/lobby/pay.h"
#include "standin/world/World.h"

#include <functional>
#include <map>
#include <vector>

namespace standin {

// What a purchase at the store brings, by the type of its item. Gems and gift bags are known; a feature that sells
// something else says so:
//
//     world.Kept<Deliveries>()[8] = [](Role& role, const qv::PayPrototype& item) { role.Kept<MonthCards>()... };
struct Deliveries : std::map<int32_t, std::function<void(Role&, const qv::PayPrototype&)>> {};

// Of the store that the gateway names to devices which have none.
struct StoreAddress : std::string {};

// How often a role has bought each item, also with BuyFreeGiftBagReq.
struct BoughtItems : std::map<int32_t, int32_t> {};

// What the role has paid for since the lobby last told it.
constexpr int32_t NothingPaid = -1;
int32_t TakePaidItem(Role& role);

// That troops remember in battles; the extra queue makes room for more.
int32_t CountOrdersInMind(Role& role);

// What is sold, with how often the role has bought it.
std::vector<qvio::Shared<qv::GemItemBean>> ListItems(World& world, Role& role);

void Deliver(World& world, Role& role, const qv::PayPrototype& item);

}
