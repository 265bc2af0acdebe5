/*
 * Row that holds a count between 0 and the owned amount; whatever the player does to it goes
 * through Choose, so the range and the listener are handled in one place.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Slider.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// How much of something the player gives.
class PanelLeaderImprovementResItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GValueText;
    Ref<ui::Slider> GValueSlider;
    void OnSubClick(ui::Event&) { Choose(_curValue - 1); }
    void OnAddClick(ui::Event&) { Choose(_curValue + 1); }
    void OnChangeNumCountClick(ui::Event& event);

    // Begins with nothing. Each change is told.
    void SetData(int32_t goodsId, int32_t owned, std::function<void(int32_t count)> changed);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void Choose(int32_t count);
    void SetValue();

    int32_t _goodsId = 0, _curValue = 0, _maxValue = 0;
    // Must hold a function before the first Choose, which calls it unchecked.
    std::function<void(int32_t)> _changed;
};
