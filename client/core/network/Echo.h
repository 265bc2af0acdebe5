#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

// One ICMP echo to a server. A routine can wait for it: co_await echo.
class Echo {
public:
    enum Result { Answered, TimedOut, Failed };

    static std::shared_ptr<Echo> Send(const std::string& host, double timeout);
    // A test takes the place of the network: it makes what is sent.
    using Sender = std::function<std::shared_ptr<Echo>(const std::string& host)>;
    static void Take(Sender sender) { _taken = std::move(sender); }

    bool IsDone() const { return _done; }
    // What follows is there once it is done.
    Result GetResult() const { return _result; }
    int32_t Milliseconds() const { return _milliseconds; }
    const std::string& Address() const { return _address; }
    const std::string& Error() const { return _error; }

protected:
    void End(Result how, std::string why = {});

    Result _result = Failed;
    int32_t _milliseconds = 0;
    std::string _address;
    std::string _error;

private:
    static inline Sender _taken;
    std::atomic<bool> _done = false;
};
