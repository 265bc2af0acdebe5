#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error, Exception };

// May be called on any thread.
class Log {
public:
    static void Write(LogLevel level, std::string message);
    template <class... Args>
    static void Info(fmt::format_string<Args...> format, Args&&... args)
    {
        Write(LogLevel::Info, fmt::format(format, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void Warning(fmt::format_string<Args...> format, Args&&... args)
    {
        Write(LogLevel::Warning, fmt::format(format, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void Error(fmt::format_string<Args...> format, Args&&... args)
    {
        Write(LogLevel::Error, fmt::format(format, std::forward<Args>(args)...));
    }
    // For what is missing and would otherwise be told in every frame.
    static void Once(LogLevel level, std::string message);

    // Gets every line with the calls that led to it, on the thread that writes it. The trace is made only for warnings
    // and worse. Gives a number that ends it.
    using Listener = std::function<void(std::string_view message, std::string_view trace, LogLevel level)>;
    static int Listen(Listener listener);
    static void Unlisten(int number);
};

}
