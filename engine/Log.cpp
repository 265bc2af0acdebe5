/*
 * Writes log lines to stderr and passes them to listeners, with a call trace for warnings and
 * worse. Write prints first, then Tell copies the list of listeners under the mutex and calls them
 * without it. Once puts a filter of messages already told before Write. The mutex guards the list,
 * the last number and the told messages, while a flag of each thread stops listeners from calling
 * themselves through the log.
 */
#include "engine/Log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <unwind.h>

#include <cstdint>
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
    // Shared, so that the copy in Tell keeps a function alive while it runs, even if Unlisten
    // takes it off the list meanwhile.
    std::vector<std::pair<int, std::shared_ptr<Log::Listener>>> list;
    std::set<std::string, std::less<>> told;
};

Listeners& GetListeners()
{
    // Allocated and not destroyed, so destructors of other statics can still log at exit.
    static Listeners& listeners = *new Listeners;
    return listeners;
}

// Where there is no name, the place in its file, from which the debugging tools find the line.
std::string NameOf(void* address)
{
    Dl_info info{};
    // An address in no loaded module is given as a bare number.
    if (!dladdr(address, &info)) return fmt::format("{}", address);
    const std::string_view file = info.dli_fname;
    if (!info.dli_sname)
        return fmt::format("{}+{:#x}", file.substr(file.rfind('/') + 1),
                           uintptr_t(address) - uintptr_t(info.dli_fbase));
    int status = 0;
    // The demangled name comes from malloc, hence std::free. Names that aren't mangled C++ give a
    // status other than 0 and are returned as they are.
    const std::unique_ptr<char, void (*)(void*)> plain(abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status),
                                                       std::free);
    return status == 0 ? plain.get() : info.dli_sname;
}

_Unwind_Reason_Code AddCall(_Unwind_Context* context, void* to)
{
    auto& calls = *static_cast<std::vector<void*>*>(to);
    calls.push_back(reinterpret_cast<void*>(_Unwind_GetIP(context)));
    // Stops the walk at 24 calls, which bounds the cost of a trace and its length in deep
    // recursion.
    return calls.size() < 24 ? _URC_NO_REASON : _URC_END_OF_STACK;
}

std::string Trace()
{
    std::vector<void*> calls;
    _Unwind_Backtrace(AddCall, &calls);
    std::string trace;
    // Without the log's own functions.
    for (size_t i = 3; i < calls.size(); i++)
        trace += NameOf(calls[i]) + '\n';
    return trace;
}

void Tell(LogLevel level, const std::string& message)
{
    Listeners& listeners = GetListeners();
    std::unique_lock lock(listeners.mutex);
    // A listener may end itself.
    const auto now = listeners.list;
    // The mutex isn't recursive: a listener that calls Listen, Unlisten or Once would lock itself
    // out if it were still held.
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
    // Indexed by the value of LogLevel, so both must keep the same order.
    static constexpr const char* Names[] = {"debug", "info", "warning", "error", "exception"};
    std::fprintf(stderr, "[%s] %s\n", Names[int(level)], message.c_str());

    // What a listener writes itself is not told again.
    thread_local bool telling = false;
    // The line has reached stderr by now; listeners on other threads are not affected, as the flag
    // is per thread.
    if (telling) return;
    telling = true;
    Tell(level, message);
    telling = false;
}

void Log::Once(LogLevel level, std::string message)
{
    // Outside input can make up new messages without end.
    constexpr size_t Most = 4096;
    Listeners& listeners = GetListeners();
    std::unique_lock lock(listeners.mutex);
    // When the set is full, further new messages are dropped, also from stderr, until Listen
    // clears it.
    if (listeners.told.size() >= Most || !listeners.told.insert(message).second) return;
    // Tell takes the same mutex inside Write, so it must be free by then.
    lock.unlock();
    Write(level, std::move(message));
}

int Log::Listen(Listener listener)
{
    Listeners& listeners = GetListeners();
    std::lock_guard lock(listeners.mutex);
    listeners.told.clear(); // nor has a new listener heard it
    // Numbers start at 1 and rise, so that of an ended listener doesn't come to mean another.
    listeners.list.emplace_back(++listeners.last, std::make_shared<Listener>(std::move(listener)));
    return listeners.last;
}

void Log::Unlisten(int number)
{
    Listeners& listeners = GetListeners();
    std::lock_guard lock(listeners.mutex);
    // An unknown number changes nothing. A Tell under way on another thread has its own copy and
    // may still call the listener after this returns.
    std::erase_if(listeners.list, [&](const auto& each) { return each.first == number; });
}

}
