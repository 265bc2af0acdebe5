#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/supply.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A troop, its spirit, and what raising it gives.
class PanelMoraleItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GRoleNameText, GLevelText, GCurMoraleText, GAddMoraleText;
    Ref<ui::Loader> GIconLoader;

    void SetData(const Shared<ArmyMoraleBean>& troop);

    // Of the most that there can be.
    static int32_t PercentOf(const ArmyMoraleBean& troop, int32_t morale);

protected:
    void UpdateView() override;

private:
    Shared<ArmyMoraleBean> _moraleBean;
};
