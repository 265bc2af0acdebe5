#pragma once

#include "standin/net/Answers.h"
#include "standin/net/ServerThread.h"

#include <map>
#include <optional>
#include <string>

namespace standin {

struct HttpRequest {
    std::string method;
    std::string path; // without escapes
    std::string query;
    std::map<std::string, std::string> headers; // by name in small letters
    std::string body;
};

struct HttpReply {
    int status = 200;
    std::string body;
    std::string type = "application/octet-stream";
    std::map<std::string, std::string> headers;
    double after = 0; // seconds, as when the server is slow
};

// Keeps connections open, as most servers do.
class HttpServer {
public:
    // None leaves the client waiting.
    using Handler = std::function<std::optional<HttpReply>(const HttpRequest&)>;

    // Port 0 takes any that is free.
    HttpServer(ServerThread& thread, Handler handler, uint16_t port = 0);
    ~HttpServer();

    uint16_t Port() const;

    // What the server at that port of this process answers, without a socket; see ServerThread::Take.
    static std::optional<HttpReply> Ask(uint16_t port, const HttpRequest& request);

    // Answers one frame with one frame, in which several messages may be packed. What has no answer gets
    // HttpNoResponse: every request needs a reply.
    static Handler Frames(Answers answers);

private:
    class Client;
    struct State;
    static void Accept(const std::shared_ptr<State>& state);
    static std::weak_ptr<State>& At(uint16_t port);

    ServerThread& thread;
    std::shared_ptr<State> state;
};

}
