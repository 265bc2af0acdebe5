#pragma once

#include "client/names.h"
#include "config/tables/Lists.h"
#include "protocol/messages/lobby/officer_activity.h"

#include <string>
#include <vector>

namespace qv {
struct ActivityFlipCard;
}

// A board of cards as the lobby has told it. A full row or column has a reward of its own, and all of these together
// lead to the last one. A place is a row and a column, from 0. Rewards have places too: {-1, 2} is that of column 2,
// {1, -1} that of row 1, and {-1, -1} the last one.
class PanelFlipcardManager {
public:
    static constexpr int32_t ROW_COUNT = 4, COLUMN_COUNT = 4;

    struct Place {
        int32_t row = -1;
        int32_t column = -1;

        bool operator==(const Place&) const = default;
        bool IsCard() const { return row >= 0 && column >= 0; }
        bool IsFinal() const { return row < 0 && column < 0; }
        std::string Key() const; // as the lobby names it: "1|-1"
    };

    // None before the lobby has told one.
    int32_t GetCurFlipcardId() const { return _board ? _board->flipcardId : -1; }
    void Take(Shared<ActivityFlipcardRes::Data> newBoard) { _board = std::move(newBoard); }
    void Forget() { _board = nullptr; }
    // What the player has flipped or taken. Gives the places that have changed.
    std::vector<Place> Merge(const DoFlipcardRes::Data& reply);

    // Of a card that is face up, or a reward that was taken; else none.
    const FlipcardBean* GetFlipcardBeanByPos(Place place) const;
    // The reward can be taken, or was. Always true for a card.
    bool IsAchievedRewardCondition(Place place) const;
    // Some lines have none. The last one always is.
    bool HasReward(Place place) const { return place.IsFinal() || GetRewardByPos(place).goodsId > 0; }
    bool IsClaimable(Place place) const
    {
        return HasReward(place) && !GetFlipcardBeanByPos(place) && IsAchievedRewardCondition(place);
    }
    // As the tables say; 0 goods for a card and where there is none.
    config::GoodsCount GetRewardByPos(Place place) const;
    // It shows only once it is taken.
    bool IsSecret(Place place) const;
    // What a card takes, and how many of it the role has. The lobby knows the price.
    config::GoodsCount GetConsumeGoods() const;
    int32_t GetResetsLeft() const;

    // Something can be claimed or flipped.
    bool HasSomethingToDo() const;

private:
    const ActivityFlipCard* GetRow() const;

    Shared<ActivityFlipcardRes::Data> _board;
};
