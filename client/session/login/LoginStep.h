#pragma once

#include "client/core/network/SocketWorker.h"

// One of the questions that lead to the lobby, one after the other. The player waits for it, and whoever listens for
// the reply goes on. Without one he is told with the text of the key, and the client starts anew.
class LoginStep {
public:
    template <class Request, class Reply>
    static void Ask(const typename Request::Data& body, const std::string& key)
    {
        SocketWorker::Instance()->Ask<Request>(
            body, NetChannelType::Lobby, Reply::PROTOCOL_TYPE,
            [step = Begin(key), key](const qvio::Body& answer) { End(step, key, bool(answer.As<Reply>())); });
    }
    // Whatever is under way is for nothing.
    static void End();

private:
    static int32_t Begin(const std::string& key);
    static void End(int32_t step, const std::string& key, bool isAnswered);
};
