/*
 * Declares the dialog that asks before an unlock; the caller supplies the numbers and does the
 * unlocking in its callback.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <functional>

// What it takes to open another plan of officers.
class PanelUnlockedDialog : public SkeinPanel {
public:
    Ref<ui::Loader> GGoodLoader;
    Ref<ui::Text> GNameText;
    Ref<ui::RichText> GNeedNumText, GCurNumText;
    void OnCloseClick(ui::Event&) { Close(); }
    void OnConfirmClick(ui::Event& event);

    void SetData(int32_t goodId, int32_t needNum, int32_t curNum, std::function<void()> unlockedCallback);

private:
    // Must hold a function by the time the player confirms, as it is called without a test.
    std::function<void()> _unlockedCallback;
};
