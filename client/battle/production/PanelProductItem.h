#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_production.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

class PanelProductMain;

// A weapon that the factory makes, with its price, or with what is missing. A tap orders one.
class PanelProductItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GConditionText, GOwnNumberText;
    Ref<ui::Loader> GIconLoader;
    Ref<ui::List> GCostList;
    void OnShowDetailClick(ui::Event& event);
    void OnBtTechClick(ui::Event& event);

    void SetData(const Shared<CreateUnitInfo>& info, const Ref<PanelProductMain>& parent);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnItemClick(ui::Event& event);
    void RefreshCost();

    Ref<PanelProductMain> _csProductMain;
    Shared<CreateUnitInfo> _info;
    bool _canBuild = false;
    bool _canUnlock = false;
};
