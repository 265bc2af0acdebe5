/*
 * Runs the servers' asio context on a thread of its own. Once Take has been given a function, new
 * objects start no thread, After passes its calls to that function, and Run calls directly. Take
 * therefore has to come before the constructor, which decides about the thread.
 */
#include "standin/net/ServerThread.h"

#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>

#include <future>
#include <thread>

namespace standin {

struct ServerThread::Running {
    asio::io_context context{1};
    // Without this guard run() would return as soon as nothing is pending.
    asio::executor_work_guard<asio::io_context::executor_type> work{context.get_executor()};
    std::thread thread;
};

static ServerThread::Later taken;

void ServerThread::Take(Later later)
{
    taken = std::move(later);
}

ServerThread::ServerThread() : running(std::make_unique<Running>())
{
    if (!taken) running->thread = std::thread([this] { running->context.run(); });
}

ServerThread::~ServerThread()
{
    running->context.stop();
    if (running->thread.joinable()) running->thread.join();
}

void ServerThread::After(double seconds, std::function<void()> call)
{
    if (taken) return taken(seconds, std::move(call));
    auto timer = std::make_shared<asio::steady_timer>(Context(), std::chrono::microseconds(int64_t(seconds * 1e6)));
    timer->async_wait([timer, call = std::move(call)](auto) { call(); });
}

void ServerThread::Run(const std::function<void()>& call)
{
    if (taken) return call();
    std::packaged_task<void()> task(call);
    asio::post(Context(), [&task] { task(); });
    // Waiting here keeps `task` alive for the posted reference, and get() rethrows what the call
    // threw.
    task.get_future().get();
}

asio::io_context& ServerThread::Context()
{
    return running->context;
}

}
