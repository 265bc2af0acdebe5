#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/TextInput.h"

// Lets the player type how much of something a window shall take.
class PanelChangeNumDialog : public SkeinPanel {
public:
    Ref<ui::TextInput> GCountInput;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // The number that comes back is never negative. Whoever asks knows the most there is.
    void SetData(int32_t defaultCount, std::function<void(int32_t)> confirm);

protected:
    void Start() override;
    void UpdateView() override;

private:
    int32_t _defaultCount = 0;
    std::function<void(int32_t)> _confirmCallback;
};
