/*
 * Plays a store and a pay server at once, so that a purchase can be followed from payment to
 * goods. The client calls the store's methods, whose answers come later through the loop, and
 * shows the receipt to Serve over HTTP, which books it to an order and delivers its goods once.
 * Both sides count their steps in Ends, so a test can stop the client at a chosen one. The mutex
 * guards the orders and what was delivered. PaymentsTest points a logged-in session at this server
 * before PayManager starts.
 */
#pragma once

#include "client/core/Session.h"
#include "client/session/player/SessionPlayer.h"
#include "client/shop/PayManager.h"
#include "client/shop/pay/IStore.h"
#include "engine/Loop.h"
#include "standin/net/Form.h"
#include "standin/net/HttpServer.h"
#include "tests/fixtures/ClientTest.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <atomic>
#include <chrono>
#include <mutex>
#include <thread>

// The store and the pay server in a test's hand. Each purchase is counted when it is paid for, and when its goods are
// given out.
class Payments : public IStore {
public:
    Payments() : server(thread, [this](const auto& request) { return Serve(request); }) { IStore::Set(this); }
    ~Payments() override { IStore::Set(nullptr); }

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(server.Port()); }

    // What the store does with the next purchases.
    enum Mood { Sells, SellsTwice, Refuses, Cancels, TakesAndFails, RepeatsTheFirst } mood = Sells;
    // While this is false, requests get status 500 and count as no step.
    std::atomic<bool> isPayServerThere = true;
    // Sent back as state_code. Serve treats just the receiptState values 500 and Maintenance
    // apart; an orderState of 500 would go out as it is.
    std::atomic<int> orderState = 1, receiptState = 1; // 500: no answer
    static constexpr int Maintenance = 503;            // a proxy answers instead
    std::atomic<int> receiptsShown = 0;

    // Includes what TakesAndFails has taken, though the client hears of a failure there.
    int Paid() const { return static_cast<int>(purchases.size()); }
    int Confirmed() const { return static_cast<int>(std::ranges::count(purchases, true, &Sold::isConfirmed)); }
    // By order, the role and the item.
    std::vector<std::pair<std::string, int>> Delivered() const
    {
        std::lock_guard lock(mutex);
        return delivered;
    }

    // The client ends at that step of its way, counted from 1: nothing passes any more. Runs when it has come.
    int endsAt = 0;
    std::function<void()> ended;
    std::atomic<bool> isEnded = false;
    void Begin(int endsAtStep)
    {
        // With 0 nothing ends, as the count starts at 1. Raising run makes void whatever the run
        // before has posted and not yet received.
        endsAt = endsAtStep;
        steps = 0;
        isEnded = false;
        run++;
    }

    void Connect(Connected done) override
    {
        Answer([this, done] {
            // Purchases that were paid for and not confirmed are handed over again at each
            // connection, which is how goods survive a client that ended halfway.
            for (const Sold& each : std::vector(purchases))
                if (!each.isConfirmed) HandOver(each);
            Tell([done] { done(""); });
        });
    }
    void FetchProducts(const std::vector<std::string>& ids, Fetched done) override
    {
        std::vector<Product> products;
        for (const std::string& id : ids)
            if (id != "unknown") products.push_back({id, 4.99, "EUR"});
        Answer([done, products] { done(products, ""); });
    }
    // Connects nobody, names no products and hands nothing over for as long as it is slow.
    bool isSlow = false;
    bool IsAsked() const { return !held.empty(); }
    void AnswerAtLast()
    {
        // If isSlow is still set when a held Connect is told, the purchases it hands over land in
        // held again.
        for (const auto& answer : std::exchange(held, {}))
            Tell(answer);
    }
    void PurchaseProduct(const std::string& productId) override
    {
        if (Ends()) return;
        if (mood == Refuses || mood == Cancels)
            return Tell(
                [this, productId] { onPurchaseFailed.Raise(productId, mood == Cancels ? UserCancelled : 5, ""); });
        purchases.push_back({fmt::format("P{}", purchases.size() + 1), productId});
        if (mood == TakesAndFails)
            return Tell([this, productId] { onPurchaseFailed.Raise(productId, 7, "no connection"); });
        // The step between payment and hand-over: a client that ends here has paid and holds
        // nothing until it connects again.
        if (Ends()) return;
        if (mood == RepeatsTheFirst) HandOver(purchases.front());
        for (int i = 0; i < (mood == SellsTwice ? 2 : 1); i++)
            HandOver(purchases.back());
    }
    void ConfirmPurchase(const std::string& purchaseId) override
    {
        if (Ends()) return;
        for (Sold& each : purchases)
            if (each.id == purchaseId) each.isConfirmed = true;
        // Ending here leaves the purchase confirmed in the store while the client never hears of
        // it.
        if (Ends()) return;
        Tell([this, purchaseId] { onPurchaseConfirmed.Raise(purchaseId); });
    }

private:
    struct Sold {
        std::string id, product;
        bool isConfirmed = false;
    };

    void Tell(std::function<void()> call)
    {
        // The run is noted when the call is posted and compared when it arrives, so a call can't
        // reach a client that was started after it.
        Loop::Post([this, call = std::move(call), of = run] {
            if (of == run && !isEnded) call();
        });
    }
    void Answer(std::function<void()> answer)
    {
        if (isSlow)
            held.push_back(std::move(answer));
        else
            Tell(std::move(answer));
    }
    void HandOver(const Sold& sold)
    {
        const nlohmann::json receipt{{"json", sold.id}, {"signature", "S"}};
        Answer([this, purchase = Purchase{sold.id, sold.product, receipt.dump()}] {
            if (!Ends()) onPurchasePending.Raise(purchase);
        });
    }
    // With endsAt 3, two calls return false, the third runs ended and returns true, and so do all
    // later ones until Begin. Both the loop and the server count here, hence the atomics.
    bool Ends()
    {
        if (isEnded) return true;
        if (++steps != endsAt) return false;
        if (ended) ended();
        return isEnded = true;
    }

    standin::HttpReply Serve(const standin::HttpRequest& request)
    {
        using nlohmann::json;
        std::lock_guard lock(mutex);
        if (!isPayServerThere || Ends()) return {.status = 500};
        json answer;
        if (request.path == "/order/register") {
            const json order = json::parse(request.body);
            const std::string id = fmt::format("A{}", orders.size() + 1);
            orders[id] = {fmt::format("{} {}", order["role_id"].get<std::string>(), order["item_id"].get<int>())};
            answer = {{"state_code", orderState.load()}, {"order_id", id}, {"message", nullptr}};
        } else {
            // JSON within JSON: the form's protocol field holds verify_data, a string that has to
            // be parsed once more to reach the purchase's id.
            const json shown = json::parse(standin::ReadForm(request.body).at("protocol"));
            const json receipt = json::parse(shown["verify_data"].get<std::string>());
            receiptsShown++;
            if (receiptState == 500) return {.status = 500};
            if (receiptState == Maintenance) return {.body = R"({"error":"maintenance"})"};
            Order& order = orders.at(shown["orderId"]);
            const std::string purchase = receipt["originalJson"];
            // A purchase booked to another order is answered with -1. The same order shown twice
            // is answered as before, but its purchase is no longer empty, so nothing is delivered
            // again.
            const bool isUsed = std::ranges::any_of(orders, [&](const auto& other) {
                return &other.second != &order && other.second.purchase == purchase;
            });
            if (receiptState == 1 && !isUsed && order.purchase.empty()) {
                order.purchase = purchase;
                delivered.emplace_back(order.what, 1);
            }
            answer = {{"state_code", isUsed ? -1 : receiptState.load()}, {"transaction_id", purchase}};
        }
        // Ending here means that the goods are out and the client doesn't know it.
        if (Ends()) return {.status = 500};
        return {.body = answer.dump()};
    }

    struct Order {
        std::string what, purchase{};
    };
    mutable std::mutex mutex;
    std::map<std::string, Order> orders;
    std::vector<std::pair<std::string, int>> delivered;
    std::vector<Sold> purchases;
    std::vector<std::function<void()>> held;
    int run = 0;
    std::atomic<int> steps = 0;
    standin::ServerThread thread;
    // Declared after all that Serve uses, so it starts last and is destroyed first.
    standin::HttpServer server;
};

// A role that is logged in and can buy.
class PaymentsTest : public ClientTest {
protected:
    static constexpr int64_t Role = 7;

    Payments payments;

    PaymentsTest()
    {
        Object::Make("SessionPlayer")->Add<SessionPlayer>();
        server.Answer<GetGemShopReq>(GetGemShopRep::Data{});
        LogIn();
    }

    void LogIn(int64_t role = Role)
    {
        Session::SessionId = "S";
        Session::EnterBattleData =
            Share(EnterBattleFromLobbyReq::Data{._userName = "Ann", .userId = 3, .roleId = role});
        Session::RoleData = Share(LobbyLoginRep::Data{._payServer = payments.Address()});
        PayManager::Instance()->Init();
        // The condition holds at once, so this just runs five frames.
        Wait([] { return true; });
    }

    // For what comes over HTTP. The clock stands still.
    static bool Wait(const std::function<bool()>& condition)
    {
        using namespace std::chrono;
        // Bounded by real time, since the game's clock doesn't move here.
        for (const auto end = steady_clock::now() + 10s; steady_clock::now() < end;) {
            for (int i = 0; i < 5; i++)
                Loop::Frame();
            if (condition()) return true;
            std::this_thread::sleep_for(1ms);
        }
        return false;
    }
};
