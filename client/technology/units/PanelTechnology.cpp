/*
 * Fills a window with a tree of tabs, the lists of unit types and the pages of skins. SendProtocol
 * asks for the player's units, the reply lands in _data, and UpdateView draws the page that
 * _showPageIndex names. Later replies, skin changes and a switch of the list's state lead to a new
 * request or a new drawing, while a change of reminders only marks the tabs again. UpdateView and
 * SortData dereference _data and need the first reply; MarkTabs doesn't.
 */
#include "client/technology/units/PanelTechnology.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/Reminders.h"
#include "client/technology/TroopSkinManager.h"
#include "client/technology/skins/PanelSkinCombination.h"
#include "client/technology/skins/PanelTechSkinAtlas.h"
#include "client/technology/units/PanelTechnologyItem0.h"
#include "client/technology/units/PanelTechnologyItem1.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/army.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "toolkit/widgets/Button.h"

#include <algorithm>

PANEL(PanelTechnology,
      nodes(ItemList0, ItemList1, TabTreeList, ArmamentPageCom, TitleResourceCom, TechSkinAtlas, TechSkinCombination),
      clicks(OnCloseClick), controllers(Page));

void PanelTechnology::SetData(int32_t tabIndex)
{
    _showPageIndex = tabIndex;
    SkeinPanel::SetData();
}

void PanelTechnology::Start()
{
    // A raised level or a changed skin asks for the whole list anew; a confirmed unlock only draws
    // again from _data.
    Listen<LobbyTechInfoTreeRep>(&PanelTechnology::OnLobbyTechInfoTreeRep);
    Listen<LobbyChangeTechSkinRep>(&PanelTechnology::OnLobbyChangeTechSkinRep);
    Listen<LobbyTechInfoLevelUpRep>(&PanelTechnology::OnLobbyTechInfoLevelUpRep);
    Listen<LobbyTechInfoUnLockConfirmRep>(&PanelTechnology::OnLobbyTechInfoUnLockConfirmRep);
    TroopSkinManager::Instance()->OnTroopSkinChangeCallback.Add(this, &PanelTechnology::OnTroopSkinChange);
    Reminders::OnRemindMapChange.Add(this, &PanelTechnology::OnRemindMapChange);
    ArmamentPageCom->GetController("List_State")->onChange.Add(this, &PanelTechnology::OnListStateChanged);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    MakeTabs();
    SetProtocol();
    SetStart();
}

void PanelTechnology::OnDestroy()
{
    GameUtils::SynPlayerGem();
}

void PanelTechnology::SendProtocol()
{
    AskToShow<LobbyTechInfoTreeReq, LobbyTechInfoTreeRep>(this);
}

// The items are handed _data itself by ShowUnits, so a new pointer would leave their holders with
// the old list.
void PanelTechnology::OnLobbyTechInfoTreeRep(const Shared<UnitTechs::List>& reply)
{
    // The windows of single units go on with the same body.
    if (_data)
        *_data = *reply;
    else
        _data = reply;
    UpdateAfterProtocol();
}

void PanelTechnology::UpdateView()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)
        ->SetData({.tianti = UnitTechs::CountOfGoods(*_data, GT_TIANTICOIN)});
    // The four unit tabs share page 0 and differ only in what UnitsOfPage picks for them.
    SetPage("Page", _showPageIndex == e_skinAtlas ? 1 : _showPageIndex == e_skinCombination ? 2 : 0);
    if (_showPageIndex < e_folderSkin) ShowUnits();
    if (_showPageIndex == e_skinAtlas) SkeinManager::AddComponentScript<PanelTechSkinAtlas>(TechSkinAtlas);
    if (_showPageIndex == e_skinCombination)
        SkeinManager::AddComponentScript<PanelSkinCombination>(TechSkinCombination);
    MarkTabs();
}

// --- Tabs

void PanelTechnology::MakeTabs()
{
    TabTreeList->draw = [this](const ui::Tree::Branch& branch, const ui::Container& row) { DrawTab(branch, row); };
    TabTreeList->onItemClick.Add(this, &PanelTechnology::OnTabChanged);
    ui::Tree::Branch* folder = nullptr;
    // The enum's order builds the tree: a tab goes under the folder added last, so a new skin tab
    // has to stand between e_folderSkin and e_maxNum.
    for (int32_t tab = e_folderArmament; tab < e_maxNum; tab++) {
        const bool isFolder = tab == e_folderArmament || tab == e_folderSkin;
        if (!isFolder) {
            TabTreeList->Add(folder, false, tab);
            continue;
        }
        folder = &TabTreeList->Add(nullptr, true, tab, "ui://科研/PanelTechnologyFolder");
        TabTreeList->SetOpen(*folder, true);
    }
}

void PanelTechnology::DrawTab(const ui::Tree::Branch& branch, const ui::Container& row)
{
    // Indexed by tab, so the titles must keep the order of e_TechnologyTabType, folders included.
    static constexpr const char* titles[] = {"TECHNOLOGY_UNITS", "TECHNOLOGY_ALL",  "TECHNOLOGY_GROUND",
                                             "TECHNOLOGY_AIR",   "TECHNOLOGY_NAVY", "TECHNOLOGY_SKINS",
                                             "TECHNOLOGY_ATLAS", "TECHNOLOGY_SETS"};
    const auto tab = std::any_cast<int32_t>(branch.data);
    row.GetChild("title")->SetText(Localization::Get(titles[tab]));
    if (branch.IsFolder())
        row.GetController("tree_open")->SetSelectedIndex(branch.IsOpen());
    else
        branch.GetRow().As<ui::Button>()->SetSelected(tab == _showPageIndex);
}

void PanelTechnology::OnTabChanged(ui::Event& event)
{
    const ui::Tree::Branch* branch = TabTreeList->GetBranch(event.origin);
    if (!branch) return;
    // A click on a folder keeps the page and only draws again, which also marks the rows anew
    // through MarkTabs.
    if (branch->IsFolder()) return TryUpdateView();
    _showPageIndex = std::any_cast<int32_t>(branch->data);
    TryUpdateView();
    // A new tab starts at the top, even if the one before was scrolled down.
    for (const auto& list : {ItemList0, ItemList1})
        list->GetScroll()->ScrollToTop();
}

// The folder of the units tells of levels that can be paid, the page of the sets of one that can be opened.
void PanelTechnology::MarkTabs()
{
    const auto& units = Config<TLobbyTechInfo>()._data;
    // Reminders can change before the first reply has come; without _data no unit is marked.
    const bool canLearn = _data && std::ranges::any_of(units, [this](const LobbyTechInfo& unit) {
                              return UnitTechs::IsShowRedPoint(*_data, unit);
                          });
    const bool hasSet = Reminders::Has(RemindType::SkinCombinationTab);
    for (int i = 0; i < TabTreeList->CountChildren(); i++) {
        const Ref<ui::Node> row = TabTreeList->GetChild(i);
        // The tab is read from the row's branch, because a row's place in the list need not equal
        // its tab.
        const auto tab = std::any_cast<int32_t>(TabTreeList->GetBranch(row)->data);
        const bool isNew = tab == e_folderArmament ? canLearn : tab == e_skinCombination && hasSet;
        row.As<ui::Container>()->GetController("red")->SetSelectedIndex(isNew);
    }
}

// --- Units

int32_t PanelTechnology::GetDefenseTypeId(int32_t weaponId)
{
    const CombatArmyType* army = UnitTechs::ArmyOf(weaponId);
    return army ? army->defenceType : 1;
}

PanelTechnology::Units PanelTechnology::UnitsOfPage() const
{
    // Turns the page into a serviceType of the army table: ground is 1, air 3 and navy 2. The
    // array ends at e_navy, so the method may only be called for pages before e_folderSkin, as
    // UpdateView does.
    static constexpr int32_t services[] = {0, 0, 1, 3, 2}; // by page
    Units units;
    for (const LobbyTechInfo& unit : Config<TLobbyTechInfo>()._data) {
        const CombatArmyType* army = UnitTechs::ArmyOf(unit.weaponId);
        // A unit without an army row shows only on the page of all units.
        if (_showPageIndex == e_all || (army && army->serviceType == services[_showPageIndex])) units.push_back(&unit);
    }
    return units;
}

// First what can be unlocked now, then what the player has, then what needs a higher rank.
void PanelTechnology::SortData(Units& units) const
{
    std::ranges::stable_sort(units, {}, [&](const LobbyTechInfo* unit) {
        // Find is asked first, so a unit that the player has stays in group 1 even if its rank is
        // lacking. The group outweighs sortNum: (0, 90) comes before (1, 5). The stable sort keeps
        // the table's order for equal pairs.
        const int32_t group = UnitTechs::Find(*_data, unit->weaponId) ? 1 : UnitTechs::IsRankLacking(*unit) ? 2 : 0;
        return std::pair(group, unit->sortNum);
    });
}

void PanelTechnology::ShowUnits()
{
    Units units = UnitsOfPage();
    SortData(units);
    if (ArmamentPageCom->GetController("List_State")->GetSelectedIndex() == 0)
        return SkeinTools::SetGListData<PanelTechnologyItem0>(
            ItemList0, units,
            [&](auto& item, const LobbyTechInfo* unit, int32_t) { item.SetData(_data, *unit, units); });
    // The map orders the groups by defence type, and each group keeps the order of SortData.
    // Sorted units of the types 2, 1, 2 give group 1 with one unit, then group 2 with two.
    std::map<int32_t, Units> groups;
    for (const LobbyTechInfo* unit : units)
        groups[GetDefenseTypeId(unit->weaponId)].push_back(unit);
    SkeinTools::SetGListData<PanelTechnologyItem1>(ItemList1, groups, [&](auto& item, const auto& group, int32_t) {
        item.SetData(_data, group.first, group.second);
    });
}
