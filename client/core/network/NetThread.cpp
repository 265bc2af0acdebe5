/*
 * Starts one thread that runs the sockets' io_context, and stops and joins it when static objects
 * are destroyed.
 */
#include "client/core/network/NetThread.h"

#include <asio/executor_work_guard.hpp>

#include <thread>

namespace {

struct Running {
    explicit Running(asio::io_context& context)
        : context(context), work(context.get_executor()), thread([&context] { context.run(); })
    {
    }
    ~Running()
    {
        context.stop();
        thread.join();
    }

    asio::io_context& context;
    // Without this guard, run() would return as soon as no operation is pending.
    asio::executor_work_guard<asio::io_context::executor_type> work;
    // Declared last: the thread starts when the guard already exists.
    std::thread thread;
};

}

asio::io_context& NetThread()
{
    // Never destroyed: sockets may go later than the thread.
    static asio::io_context& context = *new asio::io_context(1);
    static Running running(context);
    return context;
}
