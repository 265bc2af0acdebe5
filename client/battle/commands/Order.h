#pragma once

#include "client/battle/select/CommandId.h"
#include "client/battle/select/ICommand.h"
#include "client/battle/select/PickInfo.h"
#include "client/core/network/SocketWorker.h"
#include "engine/object/Class.h"
#include "protocol/messages/client/order_queue.h"

#include <functional>
#include <vector>

// What the orders on the battlefield share. Each order is a class in a file of its own, and the command table names it;
// CommandManager makes one of each, and runs one at a time for the selected units that can carry it out:
//
//     class CmdSalute : public Order {
//         void Run() override
//         {
//             for (const PickInfo& unit : Executors())
//                 Send<SaluteReq>({.id = unit._id});
//             Finish();
//         }
//     };
//     COMPONENT(CmdSalute);
//
// One that needs a tap on the map is a PickOrder.
class Order : public Component, public ICommand {
public:
    bool CanRun() override { return true; }
    void Stop() override {}

protected:
    static const std::vector<PickInfo>& Executors();
    template <class Message>
    static void Send(const typename Message::Data& body)
    {
        SocketWorker::Instance()->SendProtocol<Message>(body);
    }
    // The last thing that an order does. It is stopped inside the call.
    void Finish();
    // A window that it has opened may answer when it has ended: the unit died, or the player did something else.
    bool IsRunning() const;

    // Those of the selected units that can. The player is told when the state of others forbids it.
    static std::vector<PickInfo> Movers(); // troops alone
    static std::vector<PickInfo> Attackers();

    // The player lines up orders: this one goes behind those that the unit has.
    static bool IsQueued();
    // The last of them, or none.
    static const ExecuteListBean* LastQueued(const PickInfo& unit);
    // Where the unit will be when it begins with a new one.
    static Vector2D QueueStart(const PickInfo& unit);
    // Puts one behind them; the caller tells what is special about it.
    static void Queue(int32_t order, const PickInfo& unit, AddExecuteListReq::Data entry);

    // A new order makes engineers forget what they were told to build: asks first, when there is something to forget.
    void ConfirmClearQueue(std::function<void()> goOn);
};
