#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Slider.h"
#include "toolkit/widgets/Text.h"

// Goods of the city from which a transport line starts. The player says how much of them it takes along.
class PanelTransportAddResItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GValueText;
    Ref<ui::Slider> GValueSlider;
    Ref<ui::Button> GConfirmBtn;
    void OnSubClick(ui::Event&) { Choose(_curValue - 1); }
    void OnAddClick(ui::Event&) { Choose(_curValue + 1); }
    void OnChangeNumCountClick(ui::Event& event);
    void OnConfirmClick(ui::Event& event);

    // `most` is what is not loaded yet. `add` tells whether it has room.
    void SetData(int32_t goodsId, int32_t count, int32_t most, std::function<bool(int32_t count)> add);

    int32_t GoodsId() const { return _goodsId; }
    // As the player has set it.
    int32_t Count() const { return _curValue; }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void Choose(int32_t count);

    int32_t _goodsId = 0;
    int32_t _curValue = 0, _maxValue = 0;
    std::function<bool(int32_t)> _add;
};
