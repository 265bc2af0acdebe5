/*
 * Holds what one exchange row needs between SetData and drawing. The parsed needs and the held
 * counts lie side by side, and the button's state is worked out from them, the exchanges left and
 * the current time. The two static readers need no row, so the owner can also use them to show
 * what an exchange brought.
 */
#pragma once

#include "client/events/Span.h"
#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/Lists.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

#include <functional>

namespace qv {
struct ExchangeTask;
}

// An exchange: what it takes, what it gives, and how often it can still be done.
class PanelExchangeMultipleItem : public SkeinPanel {
public:
    Ref<ui::Text> GDescText, ExchangeNumText;
    Ref<ui::List> NeedGoodsList, RewardGoodsList;
    void OnGetRewardClick(ui::Event& event);

    void SetData(const ExchangeTask& exchange, const LobbyGetExchangeActivityRep::Data& data,
                 std::function<void()> confirmed);

    static std::vector<config::GoodsCount> GetNeedGoods(const ExchangeTask& exchange);
    static std::vector<config::GoodsCount> GetRewardGoods(const ExchangeTask& exchange);

protected:
    void UpdateView() override;

private:
    // The values go to SetPage as numbers, so reordering them would show the wrong page.
    enum State { Lacking, Closed, Possible, UsedUp }; // pages of "MissionButton_State"

    State GetState() const;
    Span GetSpan() const;
    bool IsValidity() const { return GetSpan().GetState() == Span::Running; }

    // Borrowed, so the exchange must outlive its use here.
    const ExchangeTask* _exchange = nullptr;
    std::vector<config::GoodsCount> _needGoods;
    std::vector<int32_t> _held; // of each of these
    bool _hasAll = false;
    int32_t _left = 0;
    std::function<void()> _confirmed;
};
