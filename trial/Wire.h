#pragma once

#include "standin/net/TcpServer.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace engine {
class Download;
}

// What goes wrong with the next message of a kind. An answer can be lost, a refusal or late; what a server tells
// unasked can stay unheard.
struct Fault {
    enum Kind { None, Lost, Refused, Late, Unheard };

    Kind kind = None;
    int32_t message = 0;
};

// Between the client and the stand-in servers of the same process: everything passes on this thread and the test's
// clock. Make it before both.
class Wire {
public:
    Wire();

    // Hands over what has arrived by now.
    void Pass();

    Fault fault;
    // Hears of each request, and of what a server tells unasked.
    std::function<void(int32_t message, bool isRequest)> onMessage;

private:
    class Line;

    void After(double seconds, std::function<void()> call);
    void Post(const std::shared_ptr<engine::Download>& download);
    // What goes wrong with this one.
    Fault::Kind Take(int32_t message, bool isRequest);

    std::multimap<double, std::function<void()>> waiting;
    std::optional<Fault::Kind> answering; // while a server does: what goes wrong with all that it says
};
