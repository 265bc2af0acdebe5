#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

// On battlefields with special cities: the good that these produce for the player, and when they do so again.
class PanelSpecialProduct : public SkeinPanel {
public:
    Ref<ui::Loader> ProductIcon;
    Ref<ui::Text> ProductNum, ProductUpdateTime;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnProductClick(ui::Event& event);
    void OnLogicSpecialProductRes(const LogicSpecialProductRes::Data& reply);
    void UpdateProductTime();
    int64_t SecondsLeft() const;

    LogicSpecialProductRes::Data _data;
    Timer countdown;
};
