#pragma once

#include "client/names.h"
#include "config/tables/goods.h"
#include "protocol/messages/lobby/officer_activity.h"

#include <vector>

namespace qv {
struct RandomActivity;
}

// What is left of the prizes that a random draw gives away, as the lobby has told it.
class RandomdrawPool {
public:
    // Prizes that can be won, in the order of the table.
    void SetActivity(const RandomActivity& row);
    const std::vector<const RandomGoods*>& GetPrizes() const { return _prizes; }
    const RandomGoods* Find(int32_t prizeId) const;

    void Take(const ActivityRandomdrawRes::Data& reply);
    void Take(const DoRandomdrawRes::Data& reply);
    bool IsKnown() const { return _isKnown; }
    void Forget() { _isKnown = false; }

    int32_t GetLeftCount(const RandomGoods& prize) const;
    int32_t GetLeftCount() const;
    int32_t GetFullCount() const;
    bool IsHaveGrandprize() const;
    bool IsHaveResetNum() const;
    int32_t GetHeld(int32_t goodsId) const;

private:
    const RandomActivity* _activity = nullptr;
    std::vector<const RandomGoods*> _prizes;
    Map<int32_t, int32_t> _drawn, _held;
    int32_t _resets = 0;
    bool _isKnown = false;
};
