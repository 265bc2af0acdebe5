#pragma once

#include "standin/net/TcpServer.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace engine {
class Download;
}

// What goes wrong with the next request of a kind.
struct Fault {
    enum Kind { None, Lost, Refused };

    Kind kind = None;
    int32_t request = 0;
};

// Between the client and the stand-in servers of the same process: everything passes on this thread and the test's
// clock. Make it before both.
class Wire {
public:
    Wire();

    // Hands over what has arrived by now.
    void Pass();

    Fault fault;
    std::function<void(int32_t request)> onRequest;

private:
    class Line;

    void After(double seconds, std::function<void()> call);
    void Post(const std::shared_ptr<engine::Download>& download);
    // What goes wrong with this one.
    Fault::Kind Take(int32_t request);

    std::multimap<double, std::function<void()>> waiting;
    bool isLosing = false;
};
