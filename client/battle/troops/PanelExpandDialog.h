/*
 * Declares the dialog for expanding a troop. SetData fills the stock, the troop and the callback;
 * from then on each input only moves the chosen level, and the callback is given the army and that
 * level when the player confirms.
 */
#pragma once

#include "client/battle/troops/TroopWndManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/supplyArmy.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Slider.h"
#include "toolkit/widgets/Text.h"

// The player says to which level a troop shall be expanded, and sees what that takes.
class PanelExpandDialog : public SkeinPanel {
public:
    Ref<ui::Loader> GPreIconLoader, GNextIconLoader;
    Ref<ui::Text> GPreLevelText, GPreNameText, GNextLevelText, GNextNameText, GTimeText, GSelectedExpandLevelText;
    Ref<ui::List> GConsumeList;
    Ref<ui::Slider> GSelectedExpandSlider;
    void OnSubClick(ui::Event&) { Choose(_toExpandLevel - 1); }
    void OnAddClick(ui::Event&) { Choose(_toExpandLevel + 1); }
    void OnExpandClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    using Answer = std::function<void(const MapObjId& army, int32_t level)>;
    void SetData(int32_t totalMoney, int32_t totalPeople, const SupplyBean& supplyBean, Answer expand);

protected:
    void Start() override;
    void UpdateView() override;

private:
    int32_t MostAffordable() const;
    bool CanExpand() const;
    void Choose(int32_t level);
    void ChangeSliderRefresh();
    void InitConsume(const char* icon, float price, int32_t owned);

    // A copy, so the dialog doesn't depend on the list it was opened from.
    SupplyBean _supplyBean;
    // Money and people come from the caller, materials from the troop's own bean.
    TroopWndManager::Stock _stock;
    Answer _expandCallback;
    // The second is the limit set by the battle and not what can be paid for, so the chosen level
    // may be too dear.
    int32_t _toExpandLevel = 0, _maxExpandLevel = 0;
};
