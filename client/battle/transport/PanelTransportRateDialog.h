#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// Whether a transport line runs once, or again and again. A step button that is held goes on stepping.
class PanelTransportRateDialog : public SkeinPanel {
public:
    Ref<ui::Text> GTimeText;
    Ref<ui::Container> GSubBtn, GAddBtn;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    static constexpr int32_t Once = -1;
    // `rate` and the answer: Once, or the interval.
    void SetData(std::function<void(int32_t rate)> confirm, int32_t rate);

    void Update() override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnRateChanged();
    void Hold(int32_t direction);
    void Step();

    std::function<void(int32_t)> _confirmCallback;
    int32_t _resourceSetValue = Once, _cacheSetValue = Once;
    int32_t _held = 0; // direction of the step button under the finger; 0 for none
    double _heldSince = 0;
    int32_t _frames = 0;
};
