/*
 * Draws one row of PanelSkinCombination: the name of the set, its state and a tile for each of its
 * skins. The state is worked out by the owner and only stored here, so a change needs a new
 * SetData. A click hands the set back to the owner, which then marks the rows through
 * SetSelectedState.
 */
#include "client/technology/skins/PanelSkinCombinationListItem.h"

#include "client/technology/skins/PanelSkinCombinationItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/Lists.h"
#include "config/tables/skin.h"
#include "toolkit/widgets/Button.h"

PANEL(PanelSkinCombinationListItem, nodes(GSkinCombinationName, GItemList), clicks(),
      controllers(Set_State, Reddot_Show));

void PanelSkinCombinationListItem::SetData(const SkinSet& skinSetConfig, ESkinCombinationState enabledState,
                                           std::function<void(const SkinSet&)> clicked)
{
    // Has to point at the table entry itself, since the owner finds the selected row by comparing
    // addresses.
    _skinSetConfig = &skinSetConfig;
    _enabledState = enabledState;
    _selectedClickCallback = std::move(clicked);
    SkeinPanel::SetData();
}

void PanelSkinCombinationListItem::Start()
{
    Panel->onClick.Add(this, &PanelSkinCombinationListItem::OnClick);
    SetStart();
}

void PanelSkinCombinationListItem::SetSelectedState(bool isSelected)
{
    Panel.As<ui::Button>()->SetSelected(isSelected);
}

void PanelSkinCombinationListItem::UpdateView()
{
    const bool canEnable = _enabledState == ESkinCombinationState::e_canEnable;
    GSkinCombinationName->SetText(_skinSetConfig->name());
    // The pages do not follow the enum values: e_canEnable is 0 but has page 1, e_enabled is 1 but
    // has page 2, and e_unEnable has page 0.
    SetPage("Set_State", canEnable ? 1 : _enabledState == ESkinCombinationState::e_enabled ? 2 : 0);
    SetPage("Reddot_Show", canEnable);
    SkeinTools::SetGListData<PanelSkinCombinationItem>(GItemList,
                                                       config::ReadInts(_skinSetConfig->includeSkinId(), '|'),
                                                       [](auto& item, int32_t skin, int32_t) { item.SetData(skin); });
}
