#pragma once

#include <cstdint>

// What happens now in a ranking that runs in seasons: scores count, then there are rewards, then nothing.
class RankActiveStateItem {
public:
    enum SelectType { SeaSonRank = 4 }; // the ladder
    enum MonthRankOpenState { OpenState, RewardState, CloseState };

    explicit RankActiveStateItem(SelectType type) : _SelectType(type) { UpData(); }

    void UpData();
    MonthRankOpenState CurrState() const { return _CurrState; }
    // When the state ends, for a countdown. 0 when there is none.
    int64_t End() const;

private:
    SelectType _SelectType;
    MonthRankOpenState _CurrState = CloseState;
    int64_t _end = 0; // on the servers' calendar
};
