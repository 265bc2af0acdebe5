#pragma once

#include "client/names.h"
#include "protocol/codec/Octets.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/facilities_video.h"

#include <map>
#include <memory>
#include <optional>
#include <vector>

// A recorded battle: what every alliance held and lost at each moment.
class Replay {
public:
    using Gang = Shared<SynVideoGangData::Data>;

    // Of a file's bytes, frames in a row, packed or not. None when it tells of no moment. Only what belongs
    // to a replay is read.
    static std::shared_ptr<const Replay> Read(qvio::ByteView file);

    // Moments in milliseconds, as the servers count them.
    int64_t Start() const { return _moments.begin()->first; }
    int64_t End() const { return _moments.rbegin()->first; }
    // The last one up to this time.
    int64_t MomentAt(int64_t time) const;
    // The next one that lies whole windows after the start, if there is one.
    std::optional<int64_t> WindowAfter(int64_t time) const;

    // Each alliance as it was last told up to this moment, in the order in which they appeared.
    std::vector<Gang> GangsAt(int64_t moment) const;
    // What was lost in each territory within the last five minutes that were told.
    static constexpr int64_t Window = 300000;
    std::map<int32_t, int64_t> LossesAt(int64_t moment) const;
    // As the battle ranked the alliances when it was recorded; the best first.
    const std::vector<Shared<LogicGangRankInfo>>& Ranking() const { return _ranking; }

private:
    std::map<int64_t, std::vector<Gang>> _moments;
    std::vector<Shared<LogicGangRankInfo>> _ranking;
};
