/*
 * Invents a recorded battle for each battlefield. Answer tells clients where recordings and maps
 * are and which scenes there are; File makes a recording when its path is asked for, and stores
 * nothing. Record goes through the battle moment by moment, asks HolderOf who has each territory,
 * and writes what each gang holds, then the final ranking. Nothing is random, so the same map
 * gives the same recording each time.
 */
#include "standin/people/Replays.h"

#include "config/tables/battlefield.h"
#include "config/tables/map.h"
#include "protocol/codec/Frame.h"
#include "protocol/messages/ls/facilities_video.h"
#include "protocol/messages/video/common.h"
#include "tools/content/Bundles.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

// Answer announces this prefix and File expects it, so both have to use the same.
constexpr const char* Folder = "/replays/";
constexpr int32_t FirstScene = 900;
constexpr int Moments = 48;
constexpr int64_t FiveMinutes = 300000;

// The place in the list below identifies a gang: it indexes the scores, and its id is that place
// plus 1.
struct Gang {
    const char *name, *leader;
    float x, y;  // where it comes from, as shares of the map
    float speed; // of the map's width, in a moment
};
// The first wins.
constexpr Gang Gangs[] = {{"Night Herons", "Captain Moss", 0.1f, 0.1f, 0.036f},
                          {"Iron Legion", "Dirk", 0.9f, 0.8f, 0.018f},
                          {"Northern Lights", "Eve", 0.2f, 0.9f, 0.016f},
                          {"Dust", "Reyes", 0.8f, 0.2f, 0.012f}};

// Who has come to a territory first; none: -1.
int HolderOf(int32_t territory, int moment, float width)
{
    // A territory's number holds its column in the lowest 14 bits and its row in the next 14:
    // 32773 is 2 * 16384 + 5, so column 5, row 2. Both are divided by the width, which keeps
    // distances true on maps that aren't square.
    const float x = float(territory & 0x3fff) / width, y = float(territory >> 14 & 0x3fff) / width;
    int holder = -1;
    // Whoever would arrive later than now doesn't count, so at moment 0 nobody holds anything.
    float earliest = float(moment);
    for (int i = 0; i < int(std::size(Gangs)); i++) {
        // Their strength comes and goes.
        const float speed = Gangs[i].speed * (1 + 0.4f * std::sin(float(moment) / 6 + float(2 * i)));
        const float arrival = std::hypot(x - Gangs[i].x, y - Gangs[i].y) / speed;
        if (arrival < earliest) earliest = arrival, holder = i;
    }
    return holder;
}

// A recording is a row of such frames, one after the other.
template <class Message>
std::string Frame(const typename Message::Data& data)
{
    return qvio::ToFrame(Message::PROTOCOL_TYPE, qvio::ToBytes(data).View());
}

std::string Record(const MapDataSet& map)
{
    // At least 1, as HolderOf divides by it.
    const auto width = float(std::max(map._map._width, 1));
    std::map<int32_t, int> holders;
    std::vector<int32_t> scores(std::size(Gangs));
    std::string frames;
    for (int moment = 0; moment < Moments; moment++) {
        std::vector<SynVideoGangData::Data> told(std::size(Gangs));
        for (const auto& [territory, cut] : map._subarea.cuts) {
            const int holder = HolderOf(territory, moment, width);
            // Has to be read before the new holder is written. Without the check, a territory not
            // seen yet would read as 0, which is the first gang.
            const int before = holders.contains(territory) ? holders[territory] : -1;
            holders[territory] = holder;
            if (holder < 0) continue;
            told[holder].terIdList.push_back(territory);
            if (before >= 0 && before != holder) told[before].terDead.insert(territory, 30 * moment);
        }
        for (size_t i = 0; i < told.size(); i++) {
            // Every territory brings 60 points in each moment it is held: 10 of them over 3
            // moments make 1800. The score runs on, while the list of territories starts empty
            // each time.
            scores[i] += int32_t(60 * told[i].terIdList.size());
            told[i].gangId = int64_t(i) + 1;
            told[i]._gangName = Gangs[i].name;
            told[i].score = scores[i];
            told[i].time = FiveMinutes * (moment + 1);
            frames += Frame<SynVideoGangData>(told[i]);
        }
    }
    // Counts what is held after the last moment. Territories without a holder are -1 and match no
    // gang.
    const auto citiesOf = [&](int gang) {
        return int32_t(std::ranges::count(holders, gang, [](const auto& each) { return each.second; }));
    };
    SynVideoCommonData::Data common;
    for (size_t i = 0; i < scores.size(); i++)
        common.gangRankInfoList.push_back(Share(LogicGangRankInfo{.gangId = int64_t(i) + 1,
                                                                  ._name = Gangs[i].name,
                                                                  ._leader = Gangs[i].leader,
                                                                  .score = scores[i],
                                                                  .battleNum = 12,
                                                                  .battleMax = 30,
                                                                  .cityNum = citiesOf(int(i))}));
    // Ids were given before sorting, so they still fit the frames above; just the ranks follow the
    // order.
    std::ranges::sort(common.gangRankInfoList, std::greater(), &LogicGangRankInfo::score);
    for (int32_t rank = 0; const auto& gang : common.gangRankInfoList)
        gang->rank = ++rank;
    return frames + Frame<SynVideoCommonData>(common);
}

}

void Replays::Answer(Answers& answers) const
{
    // The handlers keep `this`, so this object must live as long as they can be called. The
    // address is asked for at each request and may change meanwhile.
    answers.On<VideoDataURLReq>([this](const auto&, Peer& client) {
        VideoDataURLRep::Data reply{._videoUrlPrefix = files() + Folder};
        for (const Battlefield& battlefield : content.ReadTable<TBattlefield>("tbattlefield")._data)
            reply.scenes.insert(FirstScene + battlefield.id,
                                Share(BattleBean{.battleId = battlefield.id,
                                                 ._gangName = Gangs[0].name,
                                                 .startTime = begun - battlefield.id * 86400000}));
        client.Send<VideoDataURLRep>(reply);
    });
    answers.On<VideoMapDataURLReq>([this](const auto&, Peer& client) {
        client.Send<VideoMapDataURLRep>({._urlPrefix = files() + "/maps/" + content.MapVersion() + "/"});
    });
}

std::optional<std::string> Replays::File(const std::string& path) const
{
    if (!path.starts_with(Folder)) return {};
    const auto battlefields = content.ReadTable<TBattlefield>("tbattlefield");
    // Reads the digits after the folder: "/replays/3.zip" gives battlefield 3. This is its own id,
    // without FirstScene. Text without digits gives 0, which finds something only if a battlefield
    // has that id.
    const Battlefield* battlefield = battlefields.Get(std::atoi(path.c_str() + std::string_view(Folder).size()));
    if (!battlefield) return {};
    return content::Zip({{"replay", Record(content.ReadMap<MapDataSet>(battlefield->_mapFile))}});
}

}
