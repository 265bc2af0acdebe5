#pragma once

#include "config/GoodType.h"
#include "protocol/codec/Shared.h"
#include "standin/world/Deeds.h"
#include "standin/world/Purse.h"

#include <cstdint>
#include <map>
#include <string>
#include <type_traits>
#include <vector>

namespace standin {

class Published;

// How a battle ended for a role: as the battle server says, or as somebody might have fought before the game began.
struct Outcome {
    enum Result { Champion = 1, Won, Lost };

    int32_t duration = 2 * 3600 + 1234; // seconds
    std::string cause = "time";
    std::vector<std::string> names{}; // in the description of the cause
    int32_t result = Won;
    int32_t level = 9, rank = 2, score = 870, victories = 31, lost = 14, produced = 26;
    int32_t troops = 12, mostTroops = 40, leadership = 12, mostLeadership = 60;
    std::map<int32_t, int32_t> centres{{2005, 2}}; // by weapon
    std::map<int32_t, int32_t> lostCentres{};      // of the most that the role has held at a time
    std::map<int32_t, int32_t> resources{{qv::GT_MONEY, 8400}, {qv::GT_STEEL, 1100}, {qv::GT_OIL, 640}}; // at its end
    std::map<int32_t, int32_t> spent{};
    struct Gang {
        std::string name{}, badge{};
        int32_t rank = 0, score = 0, experience = 0, cities = 0;
    };
    Gang own{}, champion{}; // no name: none

    // What waits in the lobby for it, experience too.
    Purse::Goods reward{};
    int32_t firstWin = 0;   // the row that has made it more
    Purse::Goods without{}; // as much as it was without that
    Purse::Goods ofDay{};   // in both: the reward of the day
    static Purse::Goods RewardFor(const Published& content, int32_t battlefield, int32_t rank);

    // From S to E: first the result counts, then whether more troops were beaten than lost.
    int32_t Grade() const;
    // The deeds that count when the battle ends.
    std::vector<Deed> Ended() const
    {
        std::vector<Deed> deeds{{DeedKind::FinishBattleTimes},
                                {DeedKind::PersonalPVPRank, rank},
                                {DeedKind::BattleScore, 0, score},
                                {DeedKind::WaitMinutes, 0, duration / 60}};
        if (result != Lost) deeds.push_back({DeedKind::WinBattleTimes});
        return deeds;
    }
    // Those that count on the way there.
    std::vector<Deed> Fought() const
    {
        return {{DeedKind::JoinBattleTimes},
                {DeedKind::KillArmy, 0, victories},
                {DeedKind::LostArmy, 0, lost},
                {DeedKind::TrainArmy, 0, produced}};
    }

    // Lobby and battle tell it in the same words.
    template <class Message>
    void WriteInto(Message& message) const;

private:
    template <class Income>
    static void Write(Income& income, int32_t earned, int32_t forWin = 0, int32_t ofDay = 0)
    {
        income.privateScore = earned - forWin;
        income.campWinIncome = forWin;
        income.campWinAddition = forWin > 0 ? 100 * forWin / (earned - forWin - ofDay) : 0;
        income.totalIncome = earned;
    }
    template <class Detail>
    static void Write(Detail& detail, const Gang& gang)
    {
        detail._gangName = gang.name;
        detail._gangBadgeId = detail.gangFlag._gangIcon = gang.badge;
        detail.rank = gang.rank;
        detail.gangScore = gang.score;
    }
    template <class Records>
    static void Write(Records& records, const std::map<int32_t, int32_t>& counts, std::map<int32_t, int32_t> gone = {})
    {
        for (const auto& [id, count] : counts) {
            using Record = std::remove_reference_t<decltype(*records[id])>;
            records[id] = qvio::Share(Record{.total = count + gone[id], .curr = count});
        }
    }
};

template <class Message>
void Outcome::WriteInto(Message& message) const
{
    message.duration = duration;
    message.progress = 1;
    message._closeCauseId = cause;
    message.parames = names;
    message.level = level;
    message.kill = victories;
    message.personalRank = rank;
    message.gangRank = own.rank;
    message.reward.grade = Grade();
    Purse::Goods goods = reward;
    const int32_t money = goods[qv::GT_GOLD], earned = goods[qv::GT_CHARACTEREXP];
    message.reward.lobbyMoney = money;
    for (const auto& [id, count] : goods)
        if (id != qv::GT_GOLD && id != qv::GT_CHARACTEREXP) message.reward.goods[id] = count;
    message.lost = lost;
    message.produce = produced;
    Write(message.builds, centres, lostCentres);
    Write(message.resources, resources, spent);
    message.privateScore = score;
    message.result = result;
    Write(message.selfGangVPointDetail, own);
    Write(message.otherGangVPointDetail, champion);
    Purse::Goods usual = firstWin > 0 ? without : reward, today = ofDay;
    Write(message.privateIncome.money, money, money - usual[qv::GT_GOLD], today[qv::GT_GOLD]);
    Write(message.privateIncome.exp, earned, earned - usual[qv::GT_CHARACTEREXP], today[qv::GT_CHARACTEREXP]);
    Write(message.privateIncome.battleScore, score);
    message.gangIncome.exp.gangRankIncome = message.gangIncome.exp.totalIncome = own.experience;
    message.gangIncome.battleScore.gangRankIncome = message.gangIncome.battleScore.totalIncome = own.score;
}

}
