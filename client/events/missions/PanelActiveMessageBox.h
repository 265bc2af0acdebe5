/*
 * Declares the box that asks for a count, and the Exchange that describes the offer. The buttons
 * pass on unchecked numbers and leave the limits to Choose.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/Lists.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Slider.h"
#include "toolkit/widgets/Text.h"

// How often the player exchanges goods for the reward of an activity's task.
class PanelActiveMessageBox : public SkeinPanel {
public:
    Ref<ui::Text> CostLb, ChangeLb;
    Ref<ui::Loader> GoodsLeft, GoodsRight;
    Ref<ui::Slider> Slider;
    void OnAddClick(ui::Event&) { Choose(_count + 1); }
    void OnReduceClick(ui::Event&) { Choose(_count - 1); }
    // The division needs a cost above zero. With 35 held at 10 each it asks for 3, and Choose
    // lowers that if the limit is smaller.
    void OnMaxClick(ui::Event&) { Choose(_offer.held / _offer.cost.count); }
    void OnCancelClick(ui::Event&) { Close(); }
    void OnConfirmClick(ui::Event& event);

    struct Exchange {
        config::GoodsCount cost; // of one
        int32_t held = 0;
        config::GoodsCount reward; // for one
        // Must not fall below 1, the lower end of the slider.
        int32_t most = 1;
    };
    void SetData(const Exchange& offer, std::function<void(int32_t count)> confirm);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnSlide();
    void Choose(int32_t wanted);

    Exchange _offer;
    std::function<void(int32_t)> _callback;
    int32_t _count = 1;
};
