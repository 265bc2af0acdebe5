/*
 * Lists all skin sets with their state and shows the selected one in detail. Turning to the page
 * asks the server for the skins and the opened sets, and the change events of TechDataManager lead
 * to a redraw. Each redraw sorts the sets anew and selects the first. Opening a set is only a
 * request here; the popup comes with the event OnGetSkinCombination.
 */
#include "client/technology/skins/PanelSkinCombination.h"

#include "client/core/ConfigSets.h"
#include "client/technology/TechDataManager.h"
#include "client/technology/skins/PanelGetCombinationShow.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "config/tables/skin.h"

#include <algorithm>

PANEL(PanelSkinCombination, nodes(GItemList, GSkinCombinationName, GCombinationConditionDesc, GCombinationEffectDesc),
      clicks(OnGetClick), controllers(Activation_State, Can_Enable));

// Each time the page is turned to.
void PanelSkinCombination::OnEnable()
{
    SetProtocol();
    SkeinPanel::SetData();
}

void PanelSkinCombination::Start()
{
    const auto collection = TechDataManager::Instance();
    // A state depends on both the skins held and the sets opened, so either change has the same
    // handler.
    collection->OnSkinAtlasChange.Add(this, &PanelSkinCombination::OnChanged);
    collection->OnSkinCombinationChange.Add(this, &PanelSkinCombination::OnChanged);
    collection->OnGetSkinCombination.Add(this, &PanelSkinCombination::OnGetSkinCombination);
    SetStart();
}

void PanelSkinCombination::SendProtocol()
{
    TechDataManager::Instance()->OnLobbySkinAtlasReq(*this);
    TechDataManager::Instance()->OnLobbySkinCombinationReq(*this);
}

bool PanelSkinCombination::IsHaveAllPermanentSkinAtlas(const SkinSet& set)
{
    // A value of 3|7 needs both skins 3 and 7. A set that lists no skins passes, as all_of is true
    // for an empty range.
    return std::ranges::all_of(config::ReadInts(set.includeSkinId(), '|'),
                               [](int32_t skin) { return TechDataManager::Instance()->IsHavePermanentSkin(skin); });
}

static ESkinCombinationState StateOf(const SkinSet& set)
{
    // Asked first, so an opened set counts as enabled whatever its skins say.
    if (TechDataManager::Instance()->IsOwnSkinCombination(set.id)) return ESkinCombinationState::e_enabled;
    return PanelSkinCombination::IsHaveAllPermanentSkinAtlas(set) ? ESkinCombinationState::e_canEnable
                                                                  : ESkinCombinationState::e_unEnable;
}

void PanelSkinCombination::UpdateView()
{
    std::vector<std::pair<ESkinCombinationState, const SkinSet*>> sets;
    for (const SkinSet& set : Config<TSkinSet>()._data)
        sets.emplace_back(StateOf(set), &set);
    // Goes by state in enum order, then by lower priority: a set that can be enabled with priority
    // 9 comes before an enabled one with priority 1. Equal pairs keep their order from the table.
    std::ranges::stable_sort(sets, {}, [](const auto& each) { return std::pair(each.first, each.second->priority); });
    // Must be emptied before the list is filled, because the callback below appends to it.
    _csItemList.clear();
    SkeinTools::SetGListData<PanelSkinCombinationListItem>(
        GItemList, sets, [this](auto& item, const auto& set, int32_t) {
            item.SetData(*set.second, set.first, [this](const SkinSet& clicked) { Select(clicked); });
            _csItemList.push_back(Ref(&item));
        });
    // Also fills the details, which would otherwise still show the state from before the change.
    if (!sets.empty()) Select(*sets.front().second);
}

void PanelSkinCombination::Select(const SkinSet& set)
{
    _selected = &set;
    for (const auto& item : _csItemList)
        item->SetSelectedState(&item->SkinSetConfig() == &set);
    GSkinCombinationName->SetText(set.name());
    GCombinationConditionDesc->SetText(set.desc());
    GCombinationEffectDesc->SetText(set.effectDesc());
    const ESkinCombinationState state = StateOf(set);
    SetPage("Activation_State", state == ESkinCombinationState::e_enabled);
    SetPage("Can_Enable", state == ESkinCombinationState::e_canEnable);
}

void PanelSkinCombination::OnGetClick(ui::Event&)
{
    // Nothing is selected while the table has no sets.
    if (_selected) TechDataManager::Instance()->OnLobbySkinCombinationOpenReq(_selected->id);
}

void PanelSkinCombination::OnGetSkinCombination(int32_t id)
{
    UIManager::Instance()->AddPopupPanel<PanelGetCombinationShow>()->SetData(id);
}
