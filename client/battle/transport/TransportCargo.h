#pragma once

#include "client/names.h"
#include "protocol/messages/ls/army_transport.h"

#include <vector>

// What a new transport line shall carry, out of what its city has. Weights are hundredths, so that a load which fills
// the line exactly is not refused for the noise of fractions.
class TransportCargo {
public:
    using Goods = std::vector<Shared<TransportGoodsInfo>>;

    // Of a city. Nothing is loaded.
    void Begin(const Goods& available);
    void SetLimit(int32_t weight) { _limit = int64_t{weight} * Parts; }

    const Goods& Available() const { return _goods; }
    // Not loaded yet.
    int32_t Free(int32_t goodsId) const;
    const std::vector<Shared<TransportAddItem>>& Loaded() const { return _loaded; }

    bool Fits(int32_t goodsId, int32_t count) const { return Weight() + WeightOf(goodsId, count) <= _limit; }
    void Load(int32_t goodsId, int32_t count);
    void Unload(int32_t goodsId);

    // As the player reads them.
    std::string WeightText() const { return TextOf(Weight()); }
    std::string LimitText() const { return TextOf(_limit); }
    static std::string WeightText(const TransportAddItem& item) { return TextOf(WeightOf(item.goodsId, item.num)); }

private:
    static constexpr int64_t Parts = 100;
    static int64_t WeightOf(int32_t goodsId, int32_t count);
    static std::string TextOf(int64_t weight);
    int64_t Weight() const;

    Goods _goods;
    std::vector<Shared<TransportAddItem>> _loaded;
    int64_t _limit = 0;
};
