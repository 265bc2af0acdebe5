/*
 * Sends one command to the battle or lobby server and puts its packed answer together from pieces.
 * Send stores the callback and asks; replies of both kinds go through Take, which copies a piece
 * to its place and calls Finish once none is lacking. The stored callback marks a query as in
 * progress, so it must be cleared, along with the buffers, before another can be sent.
 */
#include "client/settings/console/DataQuery.h"

#include "client/core/network/Inflate.h"
#include "client/ui/PlayerState.h"
#include "client/ui/waiting/Ask.h"
#include "engine/Log.h"

#include <algorithm>

void DataQuery::OnCreate()
{
    SocketWorker::AddProtListener<LobbyDataQueryRep>(this, &DataQuery::OnLobbyDataQueryRep);
    SocketWorker::AddProtListener<LogicDataQueryRep>(this, &DataQuery::OnLogicDataQueryRep);
}

void DataQuery::Send(const std::string& command, Answered then)
{
    if (_answered) return Log::Warning("Previous query is still in progress: {}", Progress());
    _answered = std::move(then);
    Ask(command, 0);
}

void DataQuery::Ask(const std::string& command, int32_t next)
{
    if (GameUtils::IsInBattle())
        SocketWorker::Instance()->SendProtocol<LogicDataQueryReq>({._querycmd = command});
    else
        LobbyRequest<LobbyDataQueryReq>({._querycmd = command, .nextQueryId = next});
}

void DataQuery::Clear()
{
    _answered = nullptr;
    _bytes.clear();
    _there.clear();
}

std::string DataQuery::Progress() const
{
    return fmt::format("total:{}, {}/{}", _bytes.size(), std::ranges::count(_there, true), _there.size());
}

void DataQuery::OnLobbyDataQueryRep(const LobbyDataQueryRep::Data& piece)
{
    Take(piece);
    // Take clears _answered on the last piece. The command is empty here, which leaves nextQueryId
    // to name what follows.
    if (_answered && piece.nextQueryId != 0) Ask({}, piece.nextQueryId);
}

template <class Piece>
void DataQuery::Take(const Piece& piece)
{
    constexpr int32_t MostBytes = 32 << 20, MostPieces = 1 << 16;
    if (!_answered) return Log::Error("Unknown query type: None");
    // The first piece sizes both buffers, and its totals are bounded before any memory is taken.
    if (_there.empty()) {
        if (piece.totalSize < 0 || piece.totalSize > MostBytes || piece.totalMsgCount < 1 ||
            piece.totalMsgCount > MostPieces)
            return Log::Error("An answer of {} bytes in {} pieces", piece.totalSize, piece.totalMsgCount);
        _bytes.resize(static_cast<size_t>(piece.totalSize));
        _there.resize(static_cast<size_t>(piece.totalMsgCount));
    }
    const auto index = static_cast<size_t>(piece.curMsgIndex);
    if (piece.curMsgIndex < 0 || index >= _there.size())
        return Log::Error("Received more splits than expected: {} >= {}", piece.curMsgIndex, _there.size());
    // Widened before multiplying, as the product may exceed 32 bits. With a splitMsgSize of 1000,
    // piece 3 starts at byte 3000.
    const int64_t begin = int64_t{piece.splitMsgSize} * piece.curMsgIndex;
    const auto data = piece.data.View();
    if (begin < 0 || begin + std::ssize(data) > std::ssize(_bytes))
        return Log::Error("Piece {} does not fit into the answer", piece.curMsgIndex);
    std::ranges::copy(data, _bytes.begin() + begin);
    // A piece that comes twice is marked once, so it cannot complete the answer early.
    _there[index] = true;
    if (std::ranges::count(_there, false) == 0) Finish();
}

void DataQuery::Finish()
{
    // Moved out and cleared before the callback runs, so that the callback may Send the next
    // command.
    const std::string packed = std::move(_bytes);
    const Answered then = std::move(_answered);
    Clear();
    const auto text =
        Utils::BrindleDecompressWithCache({reinterpret_cast<const uint8_t*>(packed.data()), packed.size()});
    then(std::string(reinterpret_cast<const char*>(text.data()), text.size()));
}
