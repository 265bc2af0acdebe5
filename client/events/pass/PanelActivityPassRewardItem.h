#pragma once

#include "client/events/DeadlineMissionInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A level of an activity pass: how far it is from the one before, and its rewards.
class PanelActivityPassRewardItem : public SkeinPanel {
public:
    Ref<ui::ProgressBar> GProgress;
    Ref<ui::Text> GProgressTex;
    Ref<ui::Loader> GRewardLoader1;                 // for everybody
    Ref<ui::Loader> GRewardLoader2, GRewardLoader3; // with the pass
    void OnFreeItemClick(ui::Event& event);
    void OnPayItemClick(ui::Event& event);

    void SetData(Shared<DeadlineMissionInfo> level, bool isBought, int32_t preNum, std::function<void()> claim);

protected:
    void UpdateView() override;

private:
    enum Get { NotYet, Claimed, Claimable }; // pages of a reward's "get"

    Get GetFree() const;
    Get GetPaid() const;
    static void ShowReward(const Ref<ui::Loader>& loader, const std::vector<config::GoodsCount>& rewards, size_t index,
                           Get state);

    Shared<DeadlineMissionInfo> _deadlineMissionInfo;
    bool _isBought = false;
    int32_t _preNum = 0;
    std::function<void()> _receiveClickCallback;
};
