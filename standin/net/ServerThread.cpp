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
    asio::executor_work_guard<asio::io_context::executor_type> work{context.get_executor()};
    std::thread thread{[this] { context.run(); }};
};

ServerThread::ServerThread() : running(std::make_unique<Running>()) {}

ServerThread::~ServerThread()
{
    running->context.stop();
    running->thread.join();
}

void ServerThread::After(double seconds, std::function<void()> call)
{
    auto timer = std::make_shared<asio::steady_timer>(Context(), std::chrono::microseconds(int64_t(seconds * 1e6)));
    timer->async_wait([timer, call = std::move(call)](auto) { call(); });
}

void ServerThread::Run(const std::function<void()>& call)
{
    std::packaged_task<void()> task(call);
    asio::post(Context(), [&task] { task(); });
    task.get_future().get();
}

asio::io_context& ServerThread::Context()
{
    return running->context;
}

}
