#include "standin/StandIn.h"

#include <fmt/format.h>

namespace standin {

StandIn::StandIn(const std::filesystem::path& folder, Start start)
    : content(folder), world(content, thread, std::move(start)), battles(thread, world, [this] { return Files(); }),
      lobby(world,
            [this] {
                return Lobby::Addresses{Host(), battles.Address()};
            }),
      http(std::make_unique<HttpServer>(thread, MakeHandler()))
{
}

void StandIn::TeachNewRoles()
{
    thread.Run([this] { lobby.teachesNewRoles = true; });
}

void StandIn::EndSessions()
{
    thread.Run([this] { lobby.EndSessions(); });
}

HttpServer::Handler StandIn::MakeHandler()
{
    return [this,
            lobby = HttpServer::Frames(lobby.MakeAnswers())](const HttpRequest& request) -> std::optional<HttpReply> {
        if (request.path == "/gateway")
            return HttpReply{.body = fmt::format("login|127.0.0.1|{}|{}/|#{{}}|", http->Port(), Files())};
        if (request.method == "POST") return lobby(request);
        auto file = content.File(request.path);
        return file ? HttpReply{.body = std::move(*file)} : HttpReply{.status = 404};
    };
}

}
