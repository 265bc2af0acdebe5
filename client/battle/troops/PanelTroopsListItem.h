#pragma once

#include "client/names.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "protocol/messages/ls/army_stock.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// The card of a troop in a base or aboard a carrier. The player ticks it.
class PanelTroopsListItem : public Component, public ISkeinPanel {
public:
    Ref<ui::Text> NameText, RoleNameText, LevelText, GToExpandLevelText, CurSliderValueText, MaxSliderValueText,
        CapacityText;
    Ref<ui::Loader> IconLoader;
    Ref<ui::ProgressBar> ProcessSlider;
    Ref<ui::List> DetailInfoList;

    // `toExpandLevel` is the level to which it can be expanded now; 0 for none.
    void SetData(const Shared<StockBean>& troop, bool isGangTroops, std::function<void()> selected,
                 int32_t toExpandLevel = 0);
    const Shared<StockBean>& Bean() const { return _stockBean; }
    bool Selected() const { return _selected; }
    // Tells nobody.
    void SetSelected(bool isSelected);

protected:
    void Start() override;
    void OnDisable() override { SetSelected(false); }

private:
    void ShowStrength();
    void ShowSupplies();

    Shared<StockBean> _stockBean;
    bool _selected = false;
    std::function<void()> _selectCallback;
};
