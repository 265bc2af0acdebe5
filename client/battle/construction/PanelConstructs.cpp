/*
 * Lets the player choose what to build and hands the chosen type to a callback. Init stores the
 * builder and the callback, the server's list is sorted and turned into rows, and the selected row
 * fills the details and costs. A commit answers with the row's type, while any other end of the
 * panel answers NoChoice from OnDestroy. Both take the callback out of `_answer` first, so it runs
 * at most once.
 */
#include "client/battle/construction/PanelConstructs.h"

#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
#include "client/ui/goods/Costs.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/weapon.h"
#include "protocol/messages/ls/build.h"
#include "toolkit/widgets/Button.h"

#include <algorithm>
#include <cmath>
#include <map>

PANEL(PanelConstructs, nodes(TitleResourceCom, ConstructsList, ConsumeList, NameText, DescText, ConditionText),
      clicks(OnCommitClick, OnReturnClick), controllers(Contr_ConstructState));

void PanelConstructs::Init(const MapObjId& centerBuilding, BuildAnswer answer)
{
    _builder = centerBuilding;
    _answer = std::move(answer);
    SkeinPanel::SetData();
}

void PanelConstructs::Start()
{
    Listen<BuildingListRes>(&PanelConstructs::OnBuildingListRes);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetProtocol();
    SetStart();
}

void PanelConstructs::SendProtocol()
{
    AskToShow<BuildBuildingListReq, BuildingListRes>(this, {.id = _builder});
}

// What can be built comes first, what there is enough of last.
void PanelConstructs::OnBuildingListRes(const Shared<BuildingListRes::Data>& reply)
{
    _buildingData = reply;
    std::ranges::stable_sort(_buildingData->createUnitInfoList, {}, [](const Shared<CreateUnitInfo>& building) {
        // Indexed by State: Can sorts as 0, Cannot as 1, Locked as 2, Full as 3. Within a state
        // other than Can, entries whose count equals the maximum come first: a locked 2 of 2
        // stands before a locked 0 of 2. Equal keys keep the server's order.
        constexpr int order[] = {2, 1, 3, 0}; // by the state's page
        const auto state = PanelConstructsItem::StateOf(*building);
        const bool hasAll = building->currnum == building->maxnum;
        return std::pair(order[state], state != PanelConstructsItem::Can && !hasAll);
    });
    UpdateAfterProtocol();
}

void PanelConstructs::UpdateView()
{
    _selected = nullptr;
    ConstructsList->ReturnItems();
    for (const Shared<CreateUnitInfo>& building : _buildingData->createUnitInfoList) {
        const auto item = SkeinManager::GListAddItemFromPool<PanelConstructsItem>(ConstructsList);
        item->SetData(building, [this, item] { SelectItem(item); });
        // The first row after sorting is the default choice. With an empty list `_selected` stays
        // null, and a commit does nothing.
        if (!_selected) _selected = item;
    }
    if (_selected) SelectItem(_selected);
}

void PanelConstructs::SelectItem(const Ref<PanelConstructsItem>& item)
{
    _selected = item;
    const CreateUnitInfo& building = item->Data();
    item->Panel.As<ui::Button>()->SetSelected(true);
    const auto* weapon = Config<TCombatWeaponInfo>().Get(building.type);
    NameText->SetText(ActorKind::GetArmyTypeString(building.type));
    DescText->SetText(ui::Marked{weapon ? weapon->explain() : ""});
    ConditionText->SetText(ui::Marked{PanelConstructsItem::GetConditionDesc(building.conditions)});
    SetPage("Contr_ConstructState", PanelConstructsItem::StateOf(building));
    ShowCost(building);
}

void PanelConstructs::ShowCost(const CreateUnitInfo& building)
{
    std::map<int32_t, int32_t> needs;
    if (building.money > 0) needs[GT_MONEY] = building.money;
    // An entry for money replaces the amount set above and is not added to it: 500 there and 300
    // here show as 300.
    for (const auto& [goods, count] : building.ress)
        needs[goods] = count; // money may stand here too
    std::vector<ConsumeData> costs;
    // Times below 1, infinite or not a number get no entry.
    if (building.time >= 1 && std::isfinite(building.time)) costs.push_back({.ConsumeCount = ToInt(building.time)});
    for (const auto& [goods, count] : needs) {
        // The stock of money has a field of its own in the reply; goods without a stock entry
        // count as 0.
        const int32_t* stock = goods == GT_MONEY ? &_buildingData->money : _buildingData->ress.Get(goods);
        costs.push_back({goods, count, stock ? *stock : 0});
    }
    ShowCosts(ConsumeList, costs);
}

void PanelConstructs::OnCommitClick(ui::Event&)
{
    if (!_selected) return;
    // The callback is taken and the type copied before Close: otherwise OnDestroy would find the
    // callback and answer NoChoice, and the row might be gone.
    const BuildAnswer answer = std::exchange(_answer, nullptr);
    const int32_t weapon = _selected->Data().type;
    Close();
    if (answer) answer(weapon);
}

void PanelConstructs::OnReturnClick(ui::Event&)
{
    Close();
}

void PanelConstructs::OnDestroy()
{
    if (const BuildAnswer answer = std::exchange(_answer, nullptr)) answer(NoChoice);
}
