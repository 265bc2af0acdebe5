/*
 * Turns a recorded file into a timeline and answers what stood at a given time. Read fills a map
 * sorted by time, and the other methods search or walk that map. Read gives nothing when no moment
 * was found, because Start and End need at least one entry.
 */
#include "client/chat/replays/Replay.h"

#include "client/core/network/Inflate.h"
#include "engine/Log.h"
#include "protocol/codec/Frame.h"
#include "protocol/codec/Registry.h"
#include "protocol/messages/ls/common.h"

#include <algorithm>

std::shared_ptr<const Replay> Replay::Read(qvio::ByteView file)
{
    const auto replay = std::make_shared<Replay>();
    const auto take = [&](int32_t pid, qvio::ByteView bytes) {
        // A file could hold a login as well as a replay.
        if (pid != SynVideoGangData::PROTOCOL_TYPE && pid != SynVideoCommonData::PROTOCOL_TYPE) return;
        const qvio::Body body = qvio::ProtocolConfig::Find(pid)->Unmarshal(bytes);
        if (const auto gang = body.As<SynVideoGangData>()) replay->_moments[gang->time].push_back(gang);
        // A later ranking replaces an earlier one, while gang data adds up under its time.
        if (const auto common = body.As<SynVideoCommonData>()) replay->_ranking = common->gangRankInfoList;
    };
    const auto unpack = [&](int32_t pid, const std::vector<uint8_t>& bytes) {
        if (pid != LogicCompressDataRep::PROTOCOL_TYPE) return take(pid, bytes);
        const auto packed = qvio::ProtocolConfig::Find(pid)->Unmarshal(bytes).As<LogicCompressDataRep>();
        // The unpacked content goes to take and not back to unpack, so only one layer of packing
        // is opened.
        take(packed->protocolId, Utils::BrindleDecompressWithCache(packed->compressData.View()));
    };
    try {
        qvio::FrameReader().Read(file, unpack);
    } catch (const std::exception& failure) {
        // What was taken before the damage is kept, so such a file still plays up to there.
        engine::Log::Info("a replay is damaged: {}", failure.what());
    }
    if (replay->_moments.empty()) return nullptr;
    return replay;
}

int64_t Replay::MomentAt(int64_t time) const
{
    const auto later = _moments.upper_bound(time);
    // With moments at 1000 and 2000, the time 1500 gives 1000; a time before the start gives the
    // start.
    return later == _moments.begin() ? Start() : std::prev(later)->first;
}

std::optional<int64_t> Replay::WindowAfter(int64_t time) const
{
    for (auto at = _moments.upper_bound(time); at != _moments.end(); ++at)
        if ((at->first - Start()) % Window == 0) return at->first;
    return {};
}

std::vector<Replay::Gang> Replay::GangsAt(int64_t moment) const
{
    std::vector<Gang> gangs;
    std::map<int64_t, size_t> places;
    for (const auto& [time, told] : _moments) {
        if (time > moment) break;
        for (const Gang& gang : told) {
            const auto [place, isNew] = places.emplace(gang->gangId, gangs.size());
            // An alliance told of again overwrites its entry in place, which keeps the order of
            // first appearance.
            isNew ? gangs.push_back(gang) : void(gangs[place->second] = gang);
        }
    }
    return gangs;
}

std::map<int32_t, int64_t> Replay::LossesAt(int64_t moment) const
{
    std::map<int32_t, int64_t> losses;
    // Rounds down to the window's start: 700000 after the start, counting begins at 600000, so
    // losses add up within a window and begin anew with the next.
    const int64_t begin = moment - (moment - Start()) % Window;
    for (auto at = _moments.lower_bound(begin); at != _moments.end() && at->first <= moment; ++at)
        for (const Gang& gang : at->second)
            for (const auto& [territory, dead] : gang->terDead)
                losses[territory] += dead;
    std::erase_if(losses, [](const auto& each) { return each.second < 1; });
    return losses;
}
