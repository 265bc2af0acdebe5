#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// On battlefields with special cities: the good that these produce for the player, and when they do so again.
class PanelSpecialProduct : public SkeinPanel {
public:
    Ref<ui::Loader> ProductIcon;
    Ref<ui::Text> ProductNum, ProductUpdateTime;

    // For windows that show the good too: what the player holds of it, and the time until there is more. They keep what
    // they show until the server has told.
    static void ShowHeld(const Ref<ui::Loader>& goods, const Ref<ui::Text>& number, bool hasFrame);
    static std::string TimeLeft();

protected:
    void OnCreate() override { _instance = this; }
    void Start() override;
    void UpdateView() override;

private:
    void OnProductClick(ui::Event& event);
    void OnLogicSpecialProductRes(const LogicSpecialProductRes::Data& reply);
    void UpdateProductTime();
    int64_t SecondsLeft() const;

    static Ref<PanelSpecialProduct> _instance;
    bool _hasData = false;
    LogicSpecialProductRes::Data _data;
    Timer _countdown;
};
