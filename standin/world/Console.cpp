/*
 * Answers queries and commands that come in separate messages for lobby and battle. A query goes
 * through Look, which turns the world into text, and Pack, which compresses that and cuts it into
 * pieces. The lobby keeps the pieces with the role and sends one for each request, while the
 * battle sends them all at once. Commands go through Run, which can change the role's purse.
 */
#include "protocol/messages/lobby/debug.h"
#include "protocol/messages/lobby/gametest.h"
#include "protocol/messages/ls/debug.h"
#include "protocol/messages/ls/gametest.h"
#include "standin/world/Feature.h"

#include <fmt/chrono.h>
#include <zlib.h>

#include <sstream>

// For the developers' console: who is in this world, what he owns, and gems out of nothing.

namespace standin {

using namespace qv;

namespace {

// Lobby and battle have their own names for the same.
std::map<std::string, std::string> Table(World& world, const std::string& name)
{
    // Stays empty for an unknown table. The keys are texts, so "10" comes before "9".
    std::map<std::string, std::string> rows;
    if (name == "lobbyRoleInfos" || name == "roleInfos")
        for (const auto& [id, role] : world.Roles()) {
            // A reference into the map, so the goods appended below end up in the row.
            std::string& row = rows[std::to_string(id)] = fmt::format("name: {}\ngoods:", role.name);
            for (const auto& [goods, count] : role.purse.All())
                row += fmt::format("\n    {}: {}", goods, count);
        }
    if (name == "lobbyGangs" || name == "gangs")
        for (const auto& [id, alliance] : world.alliances.All())
            rows[std::to_string(id)] =
                fmt::format("name: {}\nbadge: {}\nmembers: {}", alliance.name, alliance.badge, alliance.members.size());
    return rows;
}

std::string Look(World& world, const std::string& command)
{
    std::istringstream words(command);
    std::string verb, table, key, text;
    // Words that are missing stay empty, so "tables" and "ft" need nothing behind them.
    words >> verb >> table >> key;
    if (verb == "tables") return "gangs\nlobbyGangs\nlobbyRoleInfos\nroleInfos\n";
    // Now() counts milliseconds and gmtime wants seconds; the time shown is UTC.
    if (verb == "ft") return fmt::format("The time is {:%Y/%m/%d %H:%M:%S}.", fmt::gmtime(Now() / 1000));
    const auto rows = Table(world, table);
    // An unknown key gives an empty text, just like an unknown table.
    if (verb == "values") return rows.contains(key) ? rows.at(key) : "";
    if (verb != "keys") return "This server can only be looked at.";
    for (const auto& [id, row] : rows)
        text += id + "\n";
    return text;
}

template <class Reply>
std::vector<typename Reply::Data> Pack(const std::string& text)
{
    constexpr size_t PieceSize = 500;
    // compressBound is the most that compress can need for this length. `size` goes in as the room
    // there is and comes back as the bytes used, to which the buffer is then cut.
    std::vector<uint8_t> packed(compressBound(text.size()));
    uLongf size = packed.size();
    compress(packed.data(), &size, reinterpret_cast<const Bytef*>(text.data()), text.size());
    packed.resize(size);
    // Rounded up: 1200 bytes make (1200 + 499) / 500 = 3 pieces of 500, 500 and 200. Even an empty
    // text has a few bytes once compressed, so there is at least one piece.
    std::vector<typename Reply::Data> pieces((size + PieceSize - 1) / PieceSize);
    for (size_t i = 0; i < pieces.size(); i++) {
        const size_t begin = i * PieceSize;
        // Each piece repeats the totals and has its own index, counted from 0.
        pieces[i] = {.data = qvio::Octets({packed.data() + begin, std::min(PieceSize, size - begin)}),
                     .totalSize = static_cast<int32_t>(size),
                     .splitMsgSize = PieceSize,
                     .totalMsgCount = static_cast<int32_t>(pieces.size()),
                     .curMsgIndex = static_cast<int32_t>(i)};
    }
    return pieces;
}

std::string Run(Role& role, const std::string& command)
{
    std::istringstream words(command);
    std::string verb;
    int32_t count = 0;
    // The number is required: "adddiamond" alone is answered as unknown.
    if (!(words >> verb >> count) || verb != "adddiamond") return "This server doesn't know " + command;
    Give(role, {{GT_DIAMOND, count}});
    return fmt::format("{} has {} diamonds.", role.name, role.purse.Count(GT_DIAMOND));
}

// What the lobby has still to tell a role.
struct Rest {
    std::vector<LobbyDataQueryRep::Data> pieces;
};

}

static const Feature console([](World& world) {
    world.On<LobbyDataQueryReq>([&world](const auto& request, Role& role, Peer& client) {
        // A reference to what the role keeps, so the pieces last from one request to the next.
        auto& pieces = role.Kept<Rest>().pieces;
        // Id 0 begins a new query. Later ids go on with the stored pieces and ignore the command,
        // so all pieces come from the same moment.
        if (request.nextQueryId == 0) pieces = Pack<LobbyDataQueryRep>(Look(world, request._querycmd));
        // A negative id becomes a huge number here and, like one past the end, gets no answer.
        const auto next = static_cast<size_t>(request.nextQueryId);
        if (next >= pieces.size()) return;
        // Copied, so that the stored piece stays as it was packed. With three pieces, the answers
        // to 0 and 1 name 1 and 2 as the next id, and the last one names none of its own.
        auto piece = pieces[next];
        if (next + 1 < pieces.size()) piece.nextQueryId = request.nextQueryId + 1;
        client.Send<LobbyDataQueryRep>(piece);
    });
    // Nothing is kept for the role here, as the client needn't ask for further pieces.
    world.On<LogicDataQueryReq>([&world](const auto& request, Role&, Peer& client) {
        for (const auto& piece : Pack<LogicDataQueryRep>(Look(world, request._querycmd)))
            client.Send<LogicDataQueryRep>(piece);
    });
    world.On<LobbyTestCommand>([](const auto& request, Role& role, Peer& client) {
        client.Send<LobbyTestCommandRes>({._content = Run(role, request._command)});
    });
    world.On<TestCommand>([](const auto& request, Role& role, Peer& client) {
        client.Send<TestCommandRes>({._content = Run(role, request._command)});
    });
});

}
