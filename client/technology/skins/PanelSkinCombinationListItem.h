/*
 * Declares a row for one skin set and the states a set can be in. The order of the enum matters,
 * as PanelSkinCombination sorts its rows by it.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

#include <functional>

namespace qv {
struct SkinSet;
}

// In the order in which players see them.
enum class ESkinCombinationState { e_canEnable, e_enabled, e_unEnable };

// A set with its skins.
class PanelSkinCombinationListItem : public SkeinPanel {
public:
    Ref<ui::Node> GSkinCombinationName;
    Ref<ui::List> GItemList;

    void SetData(const SkinSet& skinSetConfig, ESkinCombinationState enabledState,
                 std::function<void(const SkinSet& set)> clicked);
    void SetSelectedState(bool isSelected);
    // Follows a pointer that is null until SetData, so it may be asked only of filled rows.
    const SkinSet& SkinSetConfig() const { return *_skinSetConfig; }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClick(ui::Event&) { _selectedClickCallback(*_skinSetConfig); }

    const SkinSet* _skinSetConfig = nullptr;
    // A snapshot from the last SetData, not asked for again at a redraw.
    ESkinCombinationState _enabledState = ESkinCombinationState::e_unEnable;
    std::function<void(const SkinSet&)> _selectedClickCallback;
};
