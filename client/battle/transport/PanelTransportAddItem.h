/*
 * One row of the loaded goods: it keeps a copy of its entry and leaves the removal to the page's
 * callback.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_transport.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// Goods that a new transport line takes along.
class PanelTransportAddItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GValueText, GWeightText;
    void OnDeleteClick(ui::Event& event);

    // The page's onErase unloads these goods and draws both lists again.
    void SetData(const TransportAddItem& info, std::function<void()> onErase);

protected:
    void UpdateView() override;

private:
    TransportAddItem _info;
    std::function<void()> _erase;
};
