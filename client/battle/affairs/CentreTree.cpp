/*
 * Shows areas and their centres as a tree of two levels and keeps one centre selected. A city list
 * from the server is sorted, kept in _cityData and made into branches by UpdateTab, which also
 * picks the selection: the remembered centre if it is still listed, else the first one. A click
 * and a changed selection both go through Select, which stores the choice in CommonInfoManager and
 * then raises OnSelect.
 */
#include "client/battle/affairs/CentreTree.h"

#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/affairs/PanelAffarisBuildTab1Item.h"
#include "client/battle/affairs/PanelAffarisBuildTab2Item.h"
#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/weapon.h"

#include <algorithm>
#include <limits>

// The city comes first; what no table knows last.
static int64_t PlaceOf(const Shared<CityAreaCenter>& centre)
{
    constexpr std::pair<int32_t, int64_t> offsets[] = {{302, 500000}, {304, 1000000}, {305, 1500000}, {303, 2000000}};
    const auto* kind = Config<TCombatWeaponInfo>().Get(centre->weapType);
    if (!kind) return std::numeric_limits<int64_t>::max();
    const auto* offset = std::ranges::find(offsets, kind->armyType, &std::pair<int32_t, int64_t>::first);
    // The offsets keep the kinds apart as long as instances stay below 500000: instance 900 of
    // kind 302 gives 500900 and comes before instance 700 of kind 304 with 1000700. A kind that is
    // not in the list gets no offset and so leads.
    return centre->id.instance + (offset == std::end(offsets) ? 0 : offset->second);
}

// The capital's area comes first, then one kind after the other.
static int64_t PlaceOfArea(const Shared<CityList>& area)
{
    constexpr int64_t Kind = 50000;
    const auto isCentre = [](const Shared<CityAreaCenter>& centre) {
        const auto* kind = Config<TCombatWeaponInfo>().Get(centre->weapType);
        return kind && ActorKind::IsCenterBuildingTp(kind->armyType);
    };
    const auto first = std::ranges::find_if(area->centers, isCentre);
    if (first == area->centers.end()) return area->type * Kind;
    // An area of type 2 whose first centre building has instance 300 gets 100300; a capital gets 0
    // whatever its type.
    return (*first)->isCapital ? 0 : area->type * Kind + (*first)->id.instance;
}

void CentreTree::OnCreate()
{
    TabTree = Owner().Get<ui::Tree>();
    TabTree->draw = [this](const ui::Tree::Branch& branch, ui::Container& row) { RenderTabTreeNode(branch, row); };
    TabTree->onItemClick.Add(this, &CentreTree::OnTabClick);
    SocketWorker::AddProtListener<BuildCityListRep>(this, &CentreTree::OnCityList);
}

void CentreTree::OnCityList(const Shared<BuildCityListRep::Data>& reply)
{
    // The centres must be sorted before the areas, because PlaceOfArea goes by the first centre
    // building it meets in each.
    for (const auto& area : reply->citys)
        std::ranges::stable_sort(area->centers, {}, PlaceOf);
    std::ranges::stable_sort(reply->citys, {}, PlaceOfArea);
    _cityData = reply;
    UpdateTab();
}

void CentreTree::UpdateTab()
{
    const MapObjId remembered = CommonInfoManager::Instance()->GetAutoSaveInfo()._centre;
    const Centre before = std::exchange(_selectTab2, {});
    Centre first{};
    std::vector<std::pair<Shared<CityList>, std::vector<Centre>>> areas;
    for (const auto& area : _cityData->citys) {
        // An area without centres gets no folder, since its first centre gives the land and the
        // key for its open state.
        if (area->centers.empty()) continue;
        auto& centres = areas.emplace_back(area, std::vector<Centre>()).second;
        for (const auto& info : area->centers) {
            centres.push_back({info, area->type == CityList::SpecialGangArea, area->centers.front()->pos});
            if (!first.info) first = centres.back();
            if (info->id == remembered) _selectTab2 = centres.back();
        }
    }
    // The selection is settled before any branch is added, because drawing a row compares its
    // centre with it.
    if (!_selectTab2.info) _selectTab2 = first;

    TabTree->Clear();
    for (const auto& [area, centres] : areas) {
        // Read before the folder is added, as drawing the folder writes to the same map. A folder
        // that is not known yet starts open.
        const uint8_t* known = _treeExpandedStateDic.Get(area->centers.front()->id);
        const bool isOpen = !known || *known;
        ui::Tree::Branch& folder = TabTree->Add(nullptr, true, area, "ui://内政/PanelAffarisBuildTab1Item");
        for (const Centre& centre : centres)
            TabTree->Add(&folder, false, centre);
        TabTree->SetOpen(folder, isOpen);
    }
    if (!_selectTab2.info) return OnSelect.Raise();
    // If the same centre is still selected, _selectTab2 just holds its newer data and no signal
    // goes out. A first selection, or another one because the old centre is gone, is announced.
    if (!before.info || before.info->id != _selectTab2.info->id) Select(_selectTab2);
}

void CentreTree::RenderTabTreeNode(const ui::Tree::Branch& branch, ui::Container& row)
{
    // The type of the data tells the two levels apart: a Centre is a leaf, an area is a folder.
    // Branches must hold one of these, or the any_cast below throws.
    if (const auto* centre = std::any_cast<Centre>(&branch.data)) {
        const bool isSelected = _selectTab2.info && centre->info->id == _selectTab2.info->id;
        SkeinManager::AddComponentScript<PanelAffarisBuildTab2Item>(&row)->SetData(centre->info, centre->isSpecial,
                                                                                   isSelected);
        return;
    }
    const auto& area = std::any_cast<const Shared<CityList>&>(branch.data);
    SkeinManager::AddComponentScript<PanelAffarisBuildTab1Item>(&row)->SetData(area);
    // Each drawing notes whether the folder is open, so that UpdateTab can restore it after Clear.
    _treeExpandedStateDic[area->centers.front()->id] = branch.IsOpen();
}

void CentreTree::OnTabClick(ui::Event& event)
{
    const ui::Tree::Branch* branch = TabTree->GetBranch(event.origin);
    // A folder holds no Centre, so a click on it leaves the selection alone.
    const auto* centre = branch ? std::any_cast<Centre>(&branch->data) : nullptr;
    if (centre) Select(*centre);
}

void CentreTree::Select(const Centre& centre)
{
    // Set before the signals, so that listeners that ask Selected() get the new centre. The
    // argument may lie in the tree's own data or be _selectTab2 itself, so it is read only before
    // OnSelect is raised.
    _selectTab2 = centre;
    CommonInfoManager::Instance()->GetAutoSaveInfo()._centre = centre.info->id;
    // A selected centre loses its mark, which raises OnAffarisBuildPadChange if it had one.
    CommonInfoManager::Instance()->RemoveInternalAffarisBuildPads(centre.info->id);
    OnSelect.Raise();
}
