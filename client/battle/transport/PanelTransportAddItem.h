#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/ls/army_transport.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

// Goods that a new transport line takes along.
class PanelTransportAddItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GValueText, GWeightText;
    void OnDeleteClick(ui::Event& event);

    void SetData(const TransportAddItem& info, std::function<void()> onErase);

protected:
    void UpdateView() override;

private:
    TransportAddItem _info;
    std::function<void()> erase;
};
