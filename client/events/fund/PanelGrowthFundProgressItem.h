#pragma once

#include "client/events/DeadlineMissionInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/codec/Shared.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// A level at which the fund brings something, and the way from there to the next.
class PanelGrowthFundProgressItem : public SkeinPanel {
public:
    Ref<ui::Loader> GGoods;
    Ref<ui::Text> GPoint;
    Ref<ui::Label> GLevel;
    Ref<ui::ProgressBar> GProgress;
    void OnClickRewardGoods(ui::Event& event);

    // The role's level and experience, and whether this is what it reaches next. Below 0 there is no level behind it.
    void SetData(Shared<DeadlineMissionInfo> stage, int32_t curLevel, int32_t curExp, bool isBought, bool isNext,
                 int32_t nextTargetLevel, std::function<void()> claim);
    static bool IsClaimable(const DeadlineMissionInfo& stage, bool isBought);

protected:
    void UpdateView() override;

private:
    // The rest tells what it is when it is tapped.
    bool IsEarned() const;
    void ShowProgress();

    Shared<DeadlineMissionInfo> _deadlineMissionInfo;
    int32_t _curLevel = 0;
    int32_t _curExp = 0;
    bool _isBought = false;
    bool _isNext = false;
    int32_t _nextTargetLevel = -1;
    std::function<void()> _clickCallBack;
};
