/*
 * Builds the content, the world, the battles, the lobby and the replays, and puts one HTTP server
 * in front of them. A request is tried as the gateway path, then as a POST for the lobby's and
 * replays' answers, then as a content file, then as a replay, and ends in 404. The parts get
 * callbacks instead of addresses, because the port is known only when the HTTP server exists.
 */
#include "standin/StandIn.h"

#include "standin/people/AllianceRecords.h"
#include "standin/world/Payments.h"

#include <fmt/format.h>

#include <system_error>

namespace standin {

static std::unique_ptr<HttpServer> Serve(ServerThread& thread, const HttpServer::Handler& handler, uint16_t wantedPort)
{
    try {
        return std::make_unique<HttpServer>(thread, handler, wantedPort);
    } catch (const std::system_error&) {
        return std::make_unique<HttpServer>(thread, handler);
    }
}

// Members are made in the order of StandIn.h, whatever the order here. http has to be last, since
// MakeHandler already calls lobby and replays.
StandIn::StandIn(const std::filesystem::path& folder, Start start, uint16_t wantedPort)
    : content(folder), world(content, thread, std::move(start)), battles(thread, world, [this] { return Files(); }),
      lobby(world,
            [this] {
                return Lobby::Addresses{Host(), battles.Address()};
            }),
      replays(content, [this] { return Files(); }), http(Serve(thread, MakeHandler(), wantedPort))
{
    // Asked of the server, because it can differ from wantedPort after the second try in Serve.
    port = http->Port();
}

void StandIn::EndSessions()
{
    thread.Run([this] { lobby.EndSessions(); });
}

// Whoever has the beginning of a file already gets the rest.
static HttpReply Hand(const HttpRequest& request, std::string file)
{
    const auto range = request.headers.find("range");
    const size_t begin = range == request.headers.end() ? 0 : std::strtoul(range->second.c_str() + 6, nullptr, 10);
    if (begin == 0) return {.body = std::move(file)};
    // Of 800 bytes, a beginning at 500 sends the last 300 with status 206; a beginning at 800 or
    // later gets 416.
    return begin < file.size() ? HttpReply{.status = 206, .body = file.substr(begin)} : HttpReply{.status = 416};
}

// With them the servers steer the client.
std::string StandIn::Switches()
{
    return fmt::format(R"({{"videoServer":"{}","storeServer":"{}"}})", Host(), world.Kept<StoreAddress>());
}

HttpServer::Handler StandIn::MakeHandler()
{
    Answers answers = lobby.MakeAnswers();
    replays.Answer(answers);
    return [this,
            answer = HttpServer::Frames(std::move(answers))](const HttpRequest& request) -> std::optional<HttpReply> {
        if (request.path == "/gateway")
            return HttpReply{.body = fmt::format("login|127.0.0.1|{}|{}/|#{}|", port, Files(), Switches())};
        if (request.method == "POST") return answer(request);
        std::optional<std::string> file = content.File(request.path);
        if (!file) file = replays.File(request.path);
        return file ? Hand(request, std::move(*file)) : HttpReply{.status = 404};
    };
}

}
