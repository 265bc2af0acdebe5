#pragma once

#include "engine/object/Ref.h"
#include "standin/net/TcpServer.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace engine {
class Download;
}

namespace standin {

// What goes wrong with the next request of a kind: its answer is lost, or the server refuses it.
struct Fault {
    enum Kind { None, Lost, Refused };

    Kind kind = None;
    int32_t request = 0;
};

// Between the client and the servers of the same process: everything passes on this thread, on the clock that the test
// has in its hand, and arrives with the messages of a frame. It begins before the client and the servers, and ends after
// them.
class Wire : public engine::Tracked {
public:
    // The seconds that a message takes. Without any its answer can be there in the same frame.
    explicit Wire(double way = 0);
    ~Wire();

    Fault fault;
    static constexpr int32_t NotNow = 1305; // the reason of a refusal
    // Hears of each request.
    std::function<void(int32_t request)> onRequest;

private:
    class Line;

    void After(double seconds, std::function<void()> call);
    void HandOver();
    void Post(const std::shared_ptr<engine::Download>& download);
    // What goes wrong with this one.
    Fault::Kind Take(int32_t request);

    const double way;
    std::multimap<double, std::function<void()>> waiting;
    bool isAnswerLost = false; // while a server answers
};

}
