/*
 * Keeps the board that the lobby sent and works out what is flipped, complete, claimable or
 * secret. Take replaces the board, Merge adds to it, and the queries combine it with the table row
 * of the same id. Cards and rewards share one map, so the same lookup tells whether a card is face
 * up and whether a reward was taken. Without a board it finds no bean, cost or reset.
 */
#include "client/events/cards/PanelFlipcardManager.h"

#include "client/core/ConfigSets.h"
#include "config/tables/activity.h"

#include <fmt/format.h>

using Place = PanelFlipcardManager::Place;

std::string Place::Key() const
{
    return fmt::format("{}|{}", row, column);
}

static std::optional<Place> ReadPlace(const std::string& key)
{
    // The key 1|-1 becomes row 1 and column -1. Any other number of parts, or a part that isn't a
    // number, gives none, and Merge skips that entry.
    const std::vector<std::string> parts = config::Split(key, '|');
    if (parts.size() != 2) return {};
    const auto row = config::ReadInt(parts[0]), column = config::ReadInt(parts[1]);
    if (!row || !column) return {};
    return Place{*row, *column};
}

// A place that is done stays done: only a new board takes it back.
std::vector<Place> PanelFlipcardManager::Merge(const DoFlipcardRes::Data& reply)
{
    std::vector<Place> changed;
    // An answer for another board changes nothing. After Forget the id is -1, so a late answer
    // with a real id is dropped here too, before _board is used.
    if (reply.flipcardId != GetCurFlipcardId()) return changed;
    for (const auto& [key, bean] : reply.flipcardBeanMap) {
        const auto place = ReadPlace(key);
        if (!place) continue;
        if (!_board->flipcardBeanMap.Get(key)) _board->flipcardBeanMap[key] = bean;
        // The count of goods is taken over when a card is flipped; an answer about rewards alone
        // leaves it as it was.
        if (place->IsCard()) _board->consumeGoodsMap = reply.consumeGoodsMap;
        changed.push_back(*place);
    }
    return changed;
}

const FlipcardBean* PanelFlipcardManager::GetFlipcardBeanByPos(Place place) const
{
    const auto* bean = _board ? _board->flipcardBeanMap.Get(place.Key()) : nullptr;
    // An entry can exist with rewardState 0; it is treated like a missing one.
    return bean && (*bean)->rewardState != 0 ? bean->get() : nullptr;
}

bool PanelFlipcardManager::IsAchievedRewardCondition(Place place) const
{
    if (place.IsCard()) return true;
    const auto isDone = [this](Place each) { return GetFlipcardBeanByPos(each) != nullptr; };
    for (int32_t i = 0; i < ROW_COUNT; i++) {
        // The final reward needs all eight line rewards to be taken, not just their cards flipped.
        // The reward of column 2, {-1, 2}, checks the cards {0, 2} to {3, 2}, and that of row 1,
        // {1, -1}, the cards {1, 0} to {1, 3}.
        if (place.IsFinal() ? !isDone({-1, i}) || !isDone({i, -1})
                            : !isDone(place.row < 0 ? Place{i, place.column} : Place{place.row, i}))
            return false;
    }
    return true;
}

const ActivityFlipCard* PanelFlipcardManager::GetRow() const
{
    return Config<TActivityFlipCard>().Get(GetCurFlipcardId());
}

static config::GoodsCount ReadOne(const std::string& text)
{
    const auto goods = config::ReadGoods(text, ';', '|');
    // Only the first goods of a text count; none at all gives the default, which HasReward takes
    // as no reward.
    return goods.empty() ? config::GoodsCount() : goods.front();
}

// An empty entry is a line without a reward, and keeps its place.
config::GoodsCount PanelFlipcardManager::GetRewardByPos(Place place) const
{
    const ActivityFlipCard* row = GetRow();
    if (!row || place.IsCard()) return {};
    if (place.IsFinal()) return ReadOne(row->finalReward());
    // A place without a row is the reward of a column, and those stand in lineRowReward.
    const auto lines = config::Split(place.row < 0 ? row->lineRowReward() : row->lineColumnReward(), ';');
    // One of the two is negative, so the larger is the index of the line: {-1, 2} and {2, -1} both
    // give 2. The final reward has returned above, so the cast never meets -1.
    const auto line = static_cast<size_t>(std::max(place.row, place.column));
    return line < lines.size() ? ReadOne(lines[line]) : config::GoodsCount();
}

bool PanelFlipcardManager::IsSecret(Place place) const
{
    const ActivityFlipCard* row = GetRow();
    // Type 1 hides the rewards of rows and columns; the final one is always open.
    return row && row->type == 1 && !place.IsFinal();
}

config::GoodsCount PanelFlipcardManager::GetConsumeGoods() const
{
    if (!_board || _board->consumeGoodsMap.empty()) return {};
    const auto& [id, count] = *_board->consumeGoodsMap.begin();
    return {id, count};
}

int32_t PanelFlipcardManager::GetResetsLeft() const
{
    const ActivityFlipCard* row = GetRow();
    // With 3 resets in the table and 1 used, 2 are left.
    return row && _board ? row->reset - _board->resetNum : 0;
}

bool PanelFlipcardManager::HasSomethingToDo() const
{
    if (!_board) return false;
    for (int32_t i = 0; i < ROW_COUNT; i++)
        if (IsClaimable({i, -1}) || IsClaimable({-1, i})) return true;
    const bool isDone = GetFlipcardBeanByPos({});
    if (IsClaimable({})) return true;
    // One piece is enough here, as the price isn't known on this side. Once the final reward is
    // taken, goods count only while a reset is left; claimable rewards were found above and need
    // no goods.
    return GetConsumeGoods().count >= 1 && (!isDone || GetResetsLeft() > 0);
}
