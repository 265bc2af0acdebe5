#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A purchase at the store, from before the store is asked. It is known for a while after its end: the store may hand
// over the same one again.
struct PayOrder {
    std::string orderId; // the pay server's number
    std::string roleId;  // who gets the goods, whoever plays by then
    std::string productId;
    int64_t time = 0; // of the device, in milliseconds since 1970

    // Once it is paid for: the store's number, and what the pay server wants to see.
    std::string purchaseId, verify_data;
    bool hasFailed = false; // so the store says: it has probably not been paid for
    int32_t refusals = 0;   // by the pay server
    bool isAccepted = false;
    bool isConfirmed = false; // the store knows that the goods are there

    bool IsPaid() const { return !purchaseId.empty(); }
    bool IsOpen() const { return IsPaid() && !isAccepted; }
};

// The device keeps them: an order is on the disk before the next step is taken, so the client can end at any moment.
class PayOrders {
public:
    void Load();

    // The newest, or none.
    PayOrder* Find(const std::string& orderId);
    PayOrder* FindPurchase(const std::string& purchaseId);
    PayOrder* FindUnpaid(const std::string& productId); // one that has failed only when there is no other
    PayOrder* FindOpen(const std::string& productId);
    const std::vector<PayOrder>& All() const { return _orders; }

    // False when it could not be written: then nothing has changed.
    [[nodiscard]] bool Add(PayOrder order);
    void Remove(const std::string& orderId);
    void Save();

private:
    void TakeLastPurchase();
    bool Write() const;

    std::vector<PayOrder> _orders;
};
