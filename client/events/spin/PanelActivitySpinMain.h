#pragma once

#include "client/events/ActivityPage.h"
#include "engine/object/Tween.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"

#include <optional>

namespace qv {
struct ActivitySpinner;
}
class PanelActivitySpinRewardItem;

// A wheel of prizes that turns for goods. The lobby draws the prize; the wheel turns for a while until it has, and then
// to it.
class PanelActivitySpinMain : public ActivityPage {
public:
    Ref<ui::Loader> GBgLoader, GSpinnerBgLoader, GConsumeItemLoader;
    Ref<ui::Text> GTitleText, GLeftTimeText, GCurItemCountText, GConsumeCountText, GLeftResetCountText,
        GMaxResetCountText;
    Ref<ui::Button> GTipsBtn, GSkipBtn;
    Ref<ui::Container> GSpinnerItemCom;
    void OnSpinClick(ui::Event& event);
    void OnResetClick(ui::Event& event);
    void OnSkipClick(ui::Event& event);

    void SetData(Shared<DeadlineActiveInfo> info) override;

protected:
    void UpdateView() override;
    void OnDisable() override;

private:
    const ActivitySpinner* GetConfig() const;
    void RequestWheel();
    void OnSpinOpenRep(const SpinOpenRep::Data& reply);
    void ShowNothing();
    void RemovePrizes();
    void ShowPrizes(const ActivitySpinner& config);
    void ShowCost(const ActivitySpinner& config);
    void ShowResets(const ActivitySpinner& config);
    bool HasAll() const;

    // From the tap to the prize.
    Routine Spin();
    double Turn(float turns, bool slowsDown);
    void OnSpinStartRep(const SpinStartRep::Data& reply);
    void StopWheel();
    void ShowResult();

    std::optional<SpinOpenRep::Data> _data;
    std::vector<Ref<PanelActivitySpinRewardItem>> _csItemList; // by place; none where the wheel is empty
    std::optional<SpinStartRep::Data> _result;                 // until the wheel has come to it
    int32_t _addRound = 1;                                     // the next one in which this page waits for an answer
    Routine _spinning;
    Tween _turning;
};
