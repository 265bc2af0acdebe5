/*
 * Keeps the orders as a list in memory and as one JSON file in the data folder. Load fills the
 * list, drops old orders that are not open and takes over a receipt left in the preferences. The
 * finders hand out pointers into the list, so an order can be changed in place and is kept once
 * Save is called. Adding or removing an order can move the others, so such a pointer must not be
 * used after that. Add, Remove and Save each write the whole list anew.
 */
#include "client/shop/pay/PayOrders.h"

#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <ranges>

#include <fcntl.h>
#include <unistd.h>

using nlohmann::json;

// A field that an older client didn't write keeps its default.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PayOrder, orderId, roleId, productId, time, hasFailed, purchaseId,
                                                verify_data, refusals, isAccepted, isConfirmed)

static std::filesystem::path File()
{
    return engine::Files::DataFolder() / "orders";
}

void PayOrders::Load()
{
    _orders.clear();
    try {
        // The list is assigned only after the whole text has been parsed, so a broken file leaves
        // it empty and not half filled.
        if (const auto text = engine::Files::Read(File())) _orders = json::parse(*text).get<std::vector<PayOrder>>();
    } catch (const json::exception& failure) {
        engine::Log::Error("The orders can't be read: {}", failure.what());
    }
    // Nobody pays for it any more, or it ended long ago.
    constexpr int64_t Kept = int64_t{30} * 24 * 3600 * 1000;
    // Thirty days are 2,592,000,000 ms, more than a signed 32-bit number holds, hence the int64_t
    // in the first factor.
    const int64_t first = engine::Clock::DeviceTime() - Kept;
    // A paid order that is not accepted yet stays, however old it is. What is dropped here leaves
    // the file with the next write.
    std::erase_if(_orders, [first](const PayOrder& each) { return !each.IsOpen() && each.time < first; });
    TakeLastPurchase();
}

// Clients used to keep the one receipt that the pay server had not accepted yet among the preferences. The store has
// heard that these goods are there.
void PayOrders::TakeLastPurchase()
{
    constexpr const char* Key = "last_purchase_result";
    const std::string receipt = engine::Preferences::GetText(Key);
    if (receipt.empty()) return;
    try {
        const json read = json::parse(receipt);
        const std::string order = read.at("orderId");
        // The one number serves as orderId and purchaseId, so the order counts as paid and, not
        // being accepted, as open. If it can't be written, the preference stays and the next Load
        // tries again.
        if (!Add({.orderId = order,
                  .productId = read.at("productId"),
                  .time = engine::Clock::DeviceTime(),
                  .purchaseId = order,
                  .verify_data = receipt,
                  .isConfirmed = true}))
            return;
    } catch (const json::exception& failure) {
        engine::Log::Error("CheckLastOrder error: {}", failure.what());
    }
    // Reached also when the receipt can't be read: it would fail again at each start.
    engine::Preferences::Remove(Key);
}

template <class Condition>
static PayOrder* FindNewest(std::vector<PayOrder>& orders, Condition condition)
{
    // Add appends, so the search runs from the back. The pointer is to the element in the vector
    // itself, not to a copy.
    auto newestFirst = std::views::reverse(orders);
    const auto found = std::ranges::find_if(newestFirst, condition);
    return found == newestFirst.end() ? nullptr : &*found;
}

PayOrder* PayOrders::Find(const std::string& orderId)
{
    return FindNewest(_orders, [&](const PayOrder& each) { return each.orderId == orderId; });
}

PayOrder* PayOrders::FindPurchase(const std::string& purchaseId)
{
    return FindNewest(_orders, [&](const PayOrder& each) { return each.IsPaid() && each.purchaseId == purchaseId; });
}

PayOrder* PayOrders::FindUnpaid(const std::string& productId)
{
    const auto isUnpaid = [&](const PayOrder& each) { return !each.IsPaid() && each.productId == productId; };
    // Given an older order that has not failed and a newer one that has, this finds the older.
    PayOrder* order = FindNewest(_orders, [&](const PayOrder& each) { return isUnpaid(each) && !each.hasFailed; });
    return order ? order : FindNewest(_orders, isUnpaid);
}

PayOrder* PayOrders::FindOpen(const std::string& productId)
{
    return FindNewest(_orders, [&](const PayOrder& each) { return each.IsOpen() && each.productId == productId; });
}

bool PayOrders::Add(PayOrder order)
{
    _orders.push_back(std::move(order));
    if (Write()) return true;
    // The new order is still the last one, so this restores the list exactly.
    _orders.pop_back();
    return false;
}

void PayOrders::Remove(const std::string& orderId)
{
    std::erase_if(_orders, [&](const PayOrder& each) { return each.orderId == orderId; });
    Save();
}

void PayOrders::Save()
{
    if (!Write()) engine::Log::Error("The orders can't be kept: the next start finds them as they were");
}

static bool Sync(const std::filesystem::path& path)
{
    const int opened = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isSure = opened >= 0 && fsync(opened) == 0;
    if (opened >= 0) close(opened);
    return isSure;
}

// It is on the disk when the call returns, also when the device's power fails right after.
bool PayOrders::Write() const
{
    const std::string text = json(_orders).dump(-1, ' ', false, json::error_handler_t::replace);
    // The folder is synced too: a new or replaced name in it survives a power failure only then.
    return engine::Files::Write(File(), text, true) && Sync(File().parent_path());
}
