#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/daily.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// Pages of "State_Change".
enum class e_SumSigninRewardState { e_cannotReceive, e_canReceive, e_received };

// The reward for a number of signed days, at the end of its stretch of the month's track.
class PanelSumSignInRewardItem : public SkeinPanel {
public:
    Ref<ui::ProgressBar> GProgress;
    Ref<ui::Loader> GItemLoader;
    Ref<ui::Text> GSumNumText;
    void OnClick(ui::Event& event);

    void SetData(const DailySignTotal& reward, int32_t curProgress, int32_t maxProgress, e_SumSigninRewardState state,
                 std::function<void()> clickCallback);

protected:
    void UpdateView() override;

private:
    const DailySignTotal* _dailySignTotalConfig = nullptr;
    int32_t _curProgress = 0, _maxProgress = 0;
    e_SumSigninRewardState _state = e_SumSigninRewardState::e_cannotReceive;
    std::function<void()> _clickCallback;
};

// The last one of the month.
class PanelSumSignInRewardBigItem : public PanelSumSignInRewardItem {};
