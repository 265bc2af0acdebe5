#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// Where the nuclear bomb falls. Once it is complete, the chief of the city chooses.
class PanelNuclearCityAttack : public SkeinPanel {
public:
    Ref<ui::ProgressBar> GNuclearSlider;
    Ref<ui::Node> GArrowSlider; // over it
    Ref<ui::Text> GDescLabel;
    Ref<ui::Loader> GMapLoaer;
    void OnAttackClick(ui::Event& event);
    void OnOpenDescClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;

private:
    void OnLogicNuclearOpenChooseRes(const LogicNuclearOpenChooseRes::Data& reply);
    void Select(int32_t area);
    void Strike(int32_t area);

    bool _mayChoose = false;
    int32_t _area = 0; // 0: none
};
