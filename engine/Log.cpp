#include "engine/Log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <memory>
#include <mutex>
#include <set>
#include <vector>

namespace engine {

namespace {

struct Listeners {
    std::mutex mutex;
    int last = 0;
    std::vector<std::pair<int, std::shared_ptr<Log::Listener>>> list;
    std::set<std::string, std::less<>> told;
};

Listeners& GetListeners()
{
    static Listeners& listeners = *new Listeners;
    return listeners;
}

std::string NameOf(void* address)
{
    Dl_info info{};
    if (!dladdr(address, &info) || !info.dli_sname) return fmt::format("{}", address);
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> plain(abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status),
                                                 std::free);
    return status == 0 ? plain.get() : info.dli_sname;
}

std::string Trace()
{
    void* calls[24];
    const int count = backtrace(calls, 24);
    std::string trace;
    // Without this function and the log's own.
    for (int i = 2; i < count; i++)
        trace += NameOf(calls[i]) + '\n';
    return trace;
}

void Tell(LogLevel level, const std::string& message)
{
    Listeners& listeners = GetListeners();
    std::unique_lock lock(listeners.mutex);
    // A listener may end itself.
    const auto now = listeners.list;
    lock.unlock();
    if (now.empty()) return;
    const std::string trace = level >= LogLevel::Warning ? Trace() : std::string();
    for (const auto& [number, listener] : now) {
        try {
            (*listener)(message, trace, level);
        } catch (const std::exception& failure) {
            std::fprintf(stderr, "[exception] a listener of the log: %s\n", failure.what());
        }
    }
}

}

void Log::Write(LogLevel level, std::string message)
{
    static constexpr const char* Names[] = {"debug", "info", "warning", "error", "exception"};
    std::fprintf(stderr, "[%s] %s\n", Names[int(level)], message.c_str());

    // What a listener writes itself is not told again.
    thread_local bool telling = false;
    if (telling) return;
    telling = true;
    Tell(level, message);
    telling = false;
}

void Log::Once(LogLevel level, std::string message)
{
    Listeners& listeners = GetListeners();
    std::unique_lock lock(listeners.mutex);
    if (!listeners.told.insert(message).second) return;
    lock.unlock();
    Write(level, std::move(message));
}

int Log::Listen(Listener listener)
{
    Listeners& listeners = GetListeners();
    std::lock_guard lock(listeners.mutex);
    listeners.list.emplace_back(++listeners.last, std::make_shared<Listener>(std::move(listener)));
    return listeners.last;
}

void Log::Unlisten(int number)
{
    Listeners& listeners = GetListeners();
    std::lock_guard lock(listeners.mutex);
    std::erase_if(listeners.list, [&](const auto& each) { return each.first == number; });
}

}
